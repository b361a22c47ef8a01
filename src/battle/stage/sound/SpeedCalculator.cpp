/*
 * Derives speed from the distance between the positions at successive late updates, divided by the
 * frame time.
 */
#include "battle/stage/sound/SpeedCalculator.h"

#include <algorithm>

#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void SpeedCalculator::Describe(engine::TypeBuilder<SpeedCalculator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_maxSpeed", &SpeedCalculator::_maxSpeed);
}

float SpeedCalculator::GetNormalizedSpeed() const {
  // With a maximum of 5, a speed of 2 gives 0.4 and 8 gives 1. A maximum of zero or less counts as
  // 1.
  return std::clamp(_currentSpeed / (_maxSpeed > 0 ? _maxSpeed : 1), 0.0f, 1.0f);
}

void SpeedCalculator::OnEnable() {
  // Keeps movement made while disabled from counting as speed.
  _previousPosition = GetTransform().Position();
}

void SpeedCalculator::OnLateUpdate() {
  const engine::Vec3 position = GetTransform().Position();
  const float time = engine::FrameClock::Get().Delta();
  // A frame without duration keeps the last speed.
  if (time > 0) _currentSpeed = engine::Distance(position, _previousPosition) / time;
  _previousPosition = position;
}

}  // namespace battle
