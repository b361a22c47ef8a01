/*
 * Turns the component's object by a small step on each update, scaled by the frame's length so
 * that the speed doesn't depend on the frame rate.
 */
#include "battle/stage/animation/RotationAnimator.h"

#include "engine/process/FrameClock.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<RotationAnimator::Space>& t) {
  t.Value("World", RotationAnimator::Space::World).Value("Self", RotationAnimator::Space::Self);
}

void RotationAnimator::Describe(engine::TypeBuilder<RotationAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_xForceDirection", &RotationAnimator::_xForceDirection);
  t.Field("_yForceDirection", &RotationAnimator::_yForceDirection);
  t.Field("_zForceDirection", &RotationAnimator::_zForceDirection);
  t.Field("_speedMultiplier", &RotationAnimator::_speedMultiplier);
  t.Field("_spacePivot", &RotationAnimator::_spacePivot);
}

void RotationAnimator::OnUpdate() {
  const engine::Vec3 force{_xForceDirection, _yForceDirection, _zForceDirection};
  // With directions (0, 90, 0), a multiplier of 2 and a frame of 0.02 s, this step is 90 * 2 *
  // 0.02 = 3.6 degrees about y.
  GetTransform().Turn(force * (_speedMultiplier * engine::FrameClock::Get().Delta()),
                      _spacePivot == Space::Self ? engine::Space::Self : engine::Space::World);
}

}  // namespace battle
