#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {
class Animator;
}

namespace battle {

// On the figure of a character: tells its animator how far the arms have to rise for the weapon to point at a target,
// in degrees. It is off until SetAimingEnabled.
class ArmsAimingAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(ArmsAimingAnimator)

  // How far a direction points above another one that isn't vertical, as seen from the left: what is beside it doesn't
  // count. `right` tells which way is up.
  static float AngleAbove(engine::Vec3 from, engine::Vec3 direction, engine::Vec3 right);
  // For weapons that reach past their target: what lies behind it for the player.
  static engine::Vec3 BeyondTarget(engine::Vec3 aimTarget, engine::Vec3 cameraPoint);

  // From where the arms aim, and where they do so without any help. May be null.
  engine::Transform* AimReference() const { return _aimReference.Get(); }

  void SetAimingEnabled(bool isEnabled) { SetEnabled(isEnabled); }
  // Points in the world.
  void SetAimTarget(engine::Vec3 aimTarget, engine::Vec3 cameraPoint, engine::Vec3 barrelPoint);

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  float AimingAngle() const;

  engine::Ref<engine::Animator> _animator;
  std::string _aimingAnglePropertyName;
  engine::Ref<engine::Transform> _aimReference;
  int32_t _aimingAngleProperty = 0;
  engine::Vec3 _aimTarget;
  engine::Vec3 _cameraPoint;
  engine::Vec3 _barrelPoint;
  engine::Ref<engine::Transform> _rootTransform;
};

}  // namespace battle
