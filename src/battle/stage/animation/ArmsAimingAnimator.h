#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {
class Animator;
}

namespace battle {

// On a character's figure: tells its animator how far to raise the arms, in degrees, so that the weapon points at the
// target. Disabled until SetAimingEnabled is called.
class ArmsAimingAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(ArmsAimingAnimator)

  // The angle by which `direction` points above `from`, which must not be vertical. Ignores how far both differ to the
  // side. `right` points to the character's right.
  static float AngleAbove(engine::Vec3 from, engine::Vec3 direction, engine::Vec3 right);
  // For weapons that reach past their target: a point behind the target, on the line from the camera.
  static engine::Vec3 BeyondTarget(engine::Vec3 aimTarget, engine::Vec3 cameraPoint);

  // The point from which the arms aim, turned as they aim without help. May be null.
  engine::Transform* AimReference() const { return _aimReference.Get(); }

  void SetAimingEnabled(bool isEnabled) { SetEnabled(isEnabled); }
  // All points are in world space.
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
