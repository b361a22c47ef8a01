#pragma once

#include "battle/rules/locomotion/CharacterMovement.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

// The body of a MovablePhysicalBody, without what it collides with.
class MovablePhysicalBodyAssets final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(MovablePhysicalBodyAssets)

  engine::Vec3 Gravity;
  float Mass = 0;
  float GroundDescentFactor = 0;
  float SkinWidth = 0;
  float ContactTolerance = 0;
  float MaxSlope = 0;  // degrees
  float MaxMovementSpeed = 0;
  int32_t MaxIterations = 0;
  bool AffectPhysicsBodies = false;
};

// On the template of an entity that moves by MovementRequests.
class MovablePhysicalBodyAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(MovablePhysicalBodyAuthoring)
  void Convert(engine::ConvertContext& context) override;

  static MovablePhysicalBody CreateMovablePhysicalBody(const MovablePhysicalBodyAssets& settings,
                                                       const engine::ShapeSettingsAsset& physicsMaterial);

 private:
  engine::AssetRef<MovablePhysicalBodyAssets> _settings;
  engine::AssetRef<engine::ShapeSettingsAsset> _physicsMaterial;
};

}  // namespace battle
