/*
 * Answers the questions that come up before and during a climb: at which end a character stands,
 * whether the way there is free, to which point it is moved, and between which rungs it is. The
 * functions keep no state and only read the world and the collision world they are given. The
 * zones decide whether a character is near enough, while casts with the radius of the climbing
 * pose find others in the way.
 */
#include "battle/rules/locomotion/Ladders.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/physics/CollisionWorld.h"

namespace battle {

static bool IsCharacterInsidePermissionZone(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                            engine::Entity characterEntity, engine::Entity permissionZone) {
  const auto* triggerZone = world.Get<TriggerZone>(permissionZone);
  // An end whose entity has no trigger zone can't be used to get on.
  if (!triggerZone) return false;
  std::vector<int> bodies;
  TriggerZoneUtils::FindOverlapBodies(*triggerZone, PoseOf(world, permissionZone), collisionWorld, bodies);
  // Zones report bodies, so each index is traced back to its entity to find this character among
  // all that are inside.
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

bool LadderUtils::IsFree(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                         engine::Entity characterEntity, float radius, engine::Vec3 from, engine::Vec3 way) {
  // Characters alone aren't enough: walker blockers close the way too.
  constexpr uint32_t kOnLadders = CollisionCategory::kCharacters | CollisionCategory::kWalkerBlockers;
  engine::CollisionHit hit;
  if (!CollisionCasts::CollisionCastWithRadiusIgnoreCaster(collisionWorld, characterEntity, radius, from, from + way,
                                                           hit, engine::kAllCategories, kOnLadders))
    return true;
  // What was hit may have no LocomotionState, as a mere blocker does; it then counts as in the
  // way. So does a character that isn't on the ground, such as one on the ladder.
  const auto* other = world.Get<LocomotionState>(hit.entity);
  return other && other->IsOnGround();
}

bool LadderUtils::CanStart(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                           engine::Entity characterEntity, const Ladder& ladder, LadderZone zone) {
  const auto& pose = world.Get<LocomotionPoseSettings>(characterEntity)->Get(LocomotionPose::ClimbLadder);
  const float step = world.Get<LocomotionSettings>(characterEntity)->LadderClimbingPointsHeightDelta;
  // Measures from the attach point even if an animation will move the character there, since that
  // is where climbing begins.
  const engine::Vec3 start = ladder.GetPointData(zone, true, false).position;
  // From the top the character climbs down, so the step below the attach point has to be free.
  if (zone == LadderZone::Upper)
    return IsFree(world, collisionWorld, characterEntity, pose.ColliderRadius, start, {0, -step, 0});
  // From the bottom the space above the head matters: the cast starts one collider height above
  // the attach point and goes up by one step.
  const engine::Vec3 head = start + engine::Vec3{0, pose.ColliderHeight, 0};
  return IsFree(world, collisionWorld, characterEntity, pose.ColliderRadius, head, {0, step, 0});
}

const engine::Pose& Ladder::GetPointData(LadderZone zone, bool isStartClimbing, bool withAnimation) const {
  const End& end = GetEnd(zone);
  // Getting off has a single point, so withAnimation makes no difference there.
  if (!isStartClimbing) return end.DetachPoint;
  return withAnimation ? end.AnimStartPoint : end.AttachPoint;
}

LadderUtils::Segment LadderUtils::CalculateSegmentsHeight(float ladderPositionY, float climbingPointsHeightDelta,
                                                          float characterPositionY) {
  // Rungs are counted from ladderPositionY, and the distance between them must not be 0. With the
  // ladder at 10, a distance of 0.5 and the character at 11.2, the quotient 2.4 gives rung 2:
  // Lower is 11, Upper 11.5 and NextIndex 3. Rounding down instead of cutting off matters below
  // the first rung: at 9.8 the quotient -0.4 gives rung -1, hence 9.5, 10 and 0.
  const float rung = std::floor((characterPositionY - ladderPositionY) / climbingPointsHeightDelta);
  return {ladderPositionY + rung * climbingPointsHeightDelta, ladderPositionY + (rung + 1) * climbingPointsHeightDelta,
          static_cast<int32_t>(rung) + 1};
}

}  // namespace battle
