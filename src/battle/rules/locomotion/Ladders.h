#pragma once

#include <cstdint>
#include <optional>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

namespace engine {
class CollisionWorld;
class World;
}  // namespace engine

// Ladders that characters climb: a character is moved to the points of one end, and then climbs from rung to rung.
namespace battle {

enum class LadderZone : uint8_t { Bottom = 0, Upper = 1 };
void Describe(engine::TypeBuilder<LadderZone>& t);
enum class LadderHand : uint8_t { Left = 0, Right = 1 };

// On the ladder's entity. All points are in world space.
struct Ladder {
  struct End {
    engine::Pose AnimStartPoint;  // where an animation begins to move the character
    engine::Pose AttachPoint;     // where the character is put without an animation
    engine::Pose DetachPoint;
    float FinishZoneHeight = 0;  // a character that gets there has arrived
    engine::Entity AttachPermissionZone;
  };
  End Bottom;
  End Upper;

  const End& GetEnd(LadderZone zone) const { return zone == LadderZone::Upper ? Upper : Bottom; }
  const engine::Pose& GetPointData(LadderZone zone, bool isStartClimbing, bool withAnimation) const;
};

// On every character: its state on a ladder.
struct LadderLocomotionData {
  engine::Entity LadderEntity;                  // this field and LadderYaw aren't sent
  LadderZone CurrentZone = LadderZone::Bottom;  // the end where it got on; at the finish the end that it reached
  float StartPositionY = 0;                     // height of the first rung
  float LadderYaw = 0;                          // degrees
  int32_t LadderDirection = 0;                  // -1 down, 1 up
  LadderHand Hand = LadderHand::Left;           // the upper hand
};

namespace LadderUtils {

struct Segment {
  float Lower = 0;  // the rung at or below the character
  float Upper = 0;  // the next one
  int32_t NextIndex = 0;
};
Segment CalculateSegmentsHeight(float ladderPositionY, float climbingPointsHeightDelta, float characterPositionY);

// The end at which the character stands, the lower one if it is at both; none when it is too far away.
std::optional<LadderZone> CheckInteractionWithLadder(const engine::World& world,
                                                     const engine::CollisionWorld& collisionWorld,
                                                     engine::Entity characterEntity, const Ladder& ladder);

// Whether nobody is in the character's way there. Somebody on the ground isn't: who comes down to him gets off, and
// both step aside.
bool IsFree(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity characterEntity,
            float radius, engine::Vec3 from, engine::Vec3 way);
// Whether the character could get on at this end: nobody is on the ladder's first rungs.
bool CanStart(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity characterEntity,
              const Ladder& ladder, LadderZone zone);

constexpr LadderHand GetSwapHand(LadderHand hand) {
  return hand == LadderHand::Left ? LadderHand::Right : LadderHand::Left;
}
// The value of the animator's parameter "LadderHand".
constexpr int32_t GetLadderHandAnimationProperty(LadderHand hand) {
  return hand == LadderHand::Left ? -1 : 1;
}

}  // namespace LadderUtils
}  // namespace battle
