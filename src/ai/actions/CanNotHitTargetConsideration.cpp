/*
 * Compares the detected hits with the requested ones, both counted on the agent's controller, at
 * most once in two seconds and only after a shot.
 */
#include "ai/actions/CanNotHitTargetConsideration.h"

#include <utility>

#include "engine/types/TypeBuilder.h"

namespace ai {

void CanNotHitTargetConsideration::Describe(engine::TypeBuilder<CanNotHitTargetConsideration>& t) {
  DescribeNode(t);
}

bool CanNotHitTargetConsideration::Update(AIAgent& agent) {
  constexpr float kCheckInterval = 2;  // seconds
  constexpr float kLowestRatio = 0.75f;
  const uint32_t lastFireTick = agent.WeaponState.LastFireTick;
  if (lastFireTick == 0 || lastFireTick < agent.WeaponInfo.LastFireTick() ||
      agent.DataSource.DurationSinceTick(_lastEnemyHitCheckTick) < kCheckInterval)
    return false;
  _lastEnemyHitCheckTick = agent.DataSource.Tick();
  // Both counters restart at 0, so each check judges only what was counted since the last one.
  // With 8 requested, 5 detected give 6 / 8 = 0.75 and false, 4 give 0.625 and true.
  const int32_t detected = std::exchange(agent.Controller.HitsDetected, 0);
  const int32_t requested = std::exchange(agent.Controller.HitsRequested, 0);
  // One shot may still be on its way, so it counts as a hit.
  return requested != 0 && static_cast<float>(detected + 1) / static_cast<float>(requested) < kLowestRatio;
}

}  // namespace ai
