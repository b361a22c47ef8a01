#pragma once

#include <span>
#include <string>

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "engine/scene/Component.h"

// The components of ragdoll templates, beside the bodies (engine/bridge/SceneBodies.h).
namespace battle {

// On the root of a ragdoll template: its RagdollSettings.
class RagdollAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(RagdollAuthoring)
  void Convert(engine::ConvertContext& context) override;
  // Logs an error for each body without a bone: it would stay out of the ragdoll.
  static void Validate(const std::string& file, std::span<engine::SceneObject* const> roots);

 private:
  RagdollSettings _settings;
};

// On each bone of a ragdoll template. The bone has the name of the figure's bone.
class RagdollBoneLinkAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(RagdollBoneLinkAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _triggerRagdollActivation = false;
  bool _isBaseBone = false;
};

// On each bone that hangs on another one: its RagdollJointLink.
class RagdollJointLinkAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(RagdollJointLinkAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _bodyPartId = 0;
  BodyPartJointType _jointType = BodyPartJointType::None;
  float _dismemberImpactFactor = 0;
  engine::Vec3 _dismemberLinearVelocity;
  engine::Vec3 _dismemberAngularVelocity;
  engine::Vec3 _dissectLinearVelocity;
  engine::Vec3 _dissectAngularVelocity;
};

}  // namespace battle
