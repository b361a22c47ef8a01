#include "battle/rules/locomotion/Ladders.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/state/TriggerZone.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/physics/CollisionWorld.h"

namespace battle {

static bool IsCharacterInsidePermissionZone(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                            engine::Entity characterEntity, engine::Entity permissionZone) {
  const auto* triggerZone = world.Get<TriggerZone>(permissionZone);
  if (!triggerZone) return false;
  std::vector<int> bodies;
  TriggerZoneUtils::FindOverlapBodies(*triggerZone, PoseOf(world, permissionZone), collisionWorld, bodies);
  return std::ranges::any_of(bodies, [&](int body) { return collisionWorld.Body(body).entity == characterEntity; });
}

std::optional<LadderZone> LadderUtils::CheckInteractionWithLadder(const engine::World& world,
                                                                  const engine::CollisionWorld& collisionWorld,
                                                                  engine::Entity characterEntity,
                                                                  const Ladder& ladder) {
  for (const LadderZone zone : {LadderZone::Bottom, LadderZone::Upper})
    if (IsCharacterInsidePermissionZone(world, collisionWorld, characterEntity,
                                        ladder.GetEnd(zone).AttachPermissionZone))
      return zone;
  return {};
}

const engine::Pose& Ladder::GetPointData(LadderZone zone, bool isStartClimbing, bool withAnimation) const {
  const End& end = GetEnd(zone);
  if (!isStartClimbing) return end.DetachPoint;
  return withAnimation ? end.AnimStartPoint : end.AttachPoint;
}

LadderUtils::Segment LadderUtils::CalculateSegmentsHeight(float ladderPositionY, float climbingPointsHeightDelta,
                                                          float characterPositionY) {
  const float rung = std::floor((characterPositionY - ladderPositionY) / climbingPointsHeightDelta);
  return {ladderPositionY + rung * climbingPointsHeightDelta, ladderPositionY + (rung + 1) * climbingPointsHeightDelta,
          static_cast<int32_t>(rung) + 1};
}

}  // namespace battle
