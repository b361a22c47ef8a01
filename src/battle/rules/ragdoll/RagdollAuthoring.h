#pragma once

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "engine/scene/Component.h"

// What templates of ragdolls are made of, beside the bodies (engine/bridge/SceneBodies.h).
namespace battle {

// On the root.
class RagdollAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(RagdollAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  RagdollSettings _settings;
};

// On each bone, which is named as the figure's is.
class RagdollBoneLinkAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(RagdollBoneLinkAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _triggerRagdollActivation = false;
  bool _isBaseBone = false;
};

// On each bone that hangs on another one; see RagdollJointLink.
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
