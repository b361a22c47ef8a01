/*
 * Computes in each late update, while enabled, how far the target lies above the aim reference's
 * forward direction, and writes that angle to a float parameter of the animator. SetAimTarget only
 * stores the points, so a caller has to refresh them as they move.
 */
#include "battle/stage/animation/ArmsAimingAnimator.h"

#include "battle/stage/animation/AnimatorLink.h"
#include "engine/anim/Animator.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Dot;
using engine::NormalizeOrZero;
using engine::Vec3;

void ArmsAimingAnimator::Describe(engine::TypeBuilder<ArmsAimingAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_animator", &ArmsAimingAnimator::_animator);
  t.Field("_aimingAnglePropertyName", &ArmsAimingAnimator::_aimingAnglePropertyName);
  t.Field("_aimReference", &ArmsAimingAnimator::_aimReference);
}

void ArmsAimingAnimator::OnCreate() {
  static const engine::Logger kLog = engine::Logger::Get("ArmsAimingAnimator");
  // Comes before the check, so the component is also off when setup ends early.
  SetEnabled(false);
  if (!_animator || !_aimReference)
    return kLog.Error("ArmsAimingController is missing animator or aim reference. ({Object})", Object().Path());
  _rootTransform = &_animator->GetTransform();
  _aimingAngleProperty = Utils::StringToHash(_aimingAnglePropertyName);
}

void ArmsAimingAnimator::SetAimTarget(Vec3 aimTarget, Vec3 cameraPoint, Vec3 barrelPoint) {
  _aimTarget = aimTarget;
  _cameraPoint = cameraPoint;
  _barrelPoint = barrelPoint;
}

void ArmsAimingAnimator::OnLateUpdate() {
  if (_animator && _aimReference) _animator->SetFloat(_aimingAngleProperty, AimingAngle());
}

float ArmsAimingAnimator::AimingAngle() const {
  const Vec3 forward = _aimReference->Forward();
  // Tested from the barrel, not from the reference: a long barrel can already be past a near
  // target, and aiming at a point behind the target keeps the arms from turning back.
  const bool isPastTarget = Dot(forward, NormalizeOrZero(_aimTarget - _barrelPoint)) < 0;
  const Vec3 target = isPastTarget ? BeyondTarget(_aimTarget, _cameraPoint) : _aimTarget;
  return AngleAbove(forward, NormalizeOrZero(target - _aimReference->Position()), _rootTransform->Right());
}

Vec3 ArmsAimingAnimator::BeyondTarget(Vec3 aimTarget, Vec3 cameraPoint) {
  constexpr float kDistance = 10;
  // If camera and target coincide, the direction is zero and the target itself is returned.
  return aimTarget + NormalizeOrZero(aimTarget - cameraPoint) * kDistance;
}

float ArmsAimingAnimator::AngleAbove(Vec3 from, Vec3 direction, Vec3 right) {
  const Vec3 side = NormalizeOrZero(Cross(Vec3::Up(), from));
  // Removes the sideways part. With up (0, 1, 0), `from` (0, 0, 1) and `direction` (0.6, 0.48,
  // 0.64), `side` is (1, 0, 0) and `aim` becomes (0, 0.6, 0.8), about 37 degrees up.
  const Vec3 aim = NormalizeOrZero(direction - side * Dot(direction, side));
  const float angle = engine::Angle(from, aim);
  // The angle has no sign of its own. In the example the cross product is (-0.6, 0, 0), opposite
  // to `right`, so the result is positive.
  return Dot(Cross(from, aim), right) <= 0 ? angle : -angle;
}

}  // namespace battle
