/*
 * Blends the position and rotation weights of IK goals over time and keeps the current values for
 * the getters. SetIKWeight starts or redirects a blend and enables the component; OnUpdate
 * advances unfinished blends and disables it once none is left. For this, _ikToProcess has to
 * equal the number of unfinished entries.
 */
#include "battle/stage/animation/IKWeightAnimator.h"

#include <algorithm>
#include <cmath>

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void IKWeightAnimator::Describe(engine::TypeBuilder<IKWeightAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
}

void IKWeightAnimator::SetIKWeight(engine::IkGoal ikGoal, float positionWeight, float rotationWeight, float duration) {
  const auto [place, isNew] = _ikData.try_emplace(ikGoal);
  Data& data = place->second;
  // A running blend is already counted; counting it twice would keep the updates from ever
  // stopping.
  if (isNew || data.Finished) ++_ikToProcess;
  // Starting from the current weights avoids a jump when a blend is interrupted.
  data.FromPositionWeight = data.CurrentPositionWeight;
  data.FromRotationWeight = data.CurrentRotationWeight;
  data.TargetPositionWeight = positionWeight;
  data.TargetRotationWeight = rotationWeight;
  data.CurrentTime = 0;
  data.Duration = std::max(duration, 0.0f);
  data.Finished = false;
  SetEnabled(true);
}

float IKWeightAnimator::GetIKPositionWeight(engine::IkGoal ikGoal) const {
  const auto data = _ikData.find(ikGoal);
  return data != _ikData.end() ? data->second.CurrentPositionWeight : 0;
}
float IKWeightAnimator::GetIKRotationWeight(engine::IkGoal ikGoal) const {
  const auto data = _ikData.find(ikGoal);
  return data != _ikData.end() ? data->second.CurrentRotationWeight : 0;
}

void IKWeightAnimator::OnUpdate() {
  if (_ikToProcess == 0) return SetEnabled(false);
  for (auto& [ikGoal, data] : _ikData) {
    if (data.Finished) continue;
    data.CurrentTime += engine::FrameClock::Get().Delta();
    data.Finished = data.CurrentTime >= data.Duration;
    if (data.Finished) --_ikToProcess;
    // A duration of 0 is finished at once and so never divides. At 0.2 s of 0.5 s, t is 0.4.
    const float t = data.Finished ? 1 : data.CurrentTime / data.Duration;
    data.CurrentPositionWeight = std::lerp(data.FromPositionWeight, data.TargetPositionWeight, t);
    data.CurrentRotationWeight = std::lerp(data.FromRotationWeight, data.TargetRotationWeight, t);
  }
}

}  // namespace battle
