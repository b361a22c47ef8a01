/*
 * Picks the pose for getting on or off a ladder, and finds the rungs around a character.
 */
#include "battle/locomotion/Ladders.h"

#include <cmath>

namespace battle {

const engine::Pose& Ladder::GetPointData(LadderZone zone, bool isStartClimbing, bool withAnimation) const {
  const End& end = GetEnd(zone);
  if (!isStartClimbing) return end.DetachPoint;
  return withAnimation ? end.AnimStartPoint : end.AttachPoint;
}

LadderUtils::Segment LadderUtils::CalculateSegmentsHeight(float ladderPositionY, float climbingPointsHeightDelta,
                                                          float characterPositionY) {
  // With the ladder at 1, rungs 0.5 apart and the character at 2.2, this is 2: the segment runs
  // from 2 to 2.5 and has index 3.
  const float rung = std::floor((characterPositionY - ladderPositionY) / climbingPointsHeightDelta);
  return {ladderPositionY + rung * climbingPointsHeightDelta, ladderPositionY + (rung + 1) * climbingPointsHeightDelta,
          static_cast<int32_t>(rung) + 1};
}

}  // namespace battle
