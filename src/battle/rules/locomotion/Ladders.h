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

// Ladders as characters climb them. Who stands at an end is put to its points, and then goes from rung to rung.
namespace battle {

enum class LadderZone : uint8_t { Bottom = 0, Upper = 1 };
void Describe(engine::TypeBuilder<LadderZone>& t);
enum class LadderHand : uint8_t { Left = 0, Right = 1 };

// On the ladder. Everything is in the world's space.
struct Ladder {
  struct End {
    engine::Pose AnimStartPoint;  // where an animation takes the character over
    engine::Pose AttachPoint;     // where he is without one
    engine::Pose DetachPoint;
    float FinishZoneHeight = 0;  // who gets there has arrived
    engine::Entity AttachPermissionZone;
  };
  End Bottom;
  End Upper;

  const End& GetEnd(LadderZone zone) const { return zone == LadderZone::Upper ? Upper : Bottom; }
  const engine::Pose& GetPointData(LadderZone zone, bool isStartClimbing, bool withAnimation) const;
};

// On every character.
struct LadderLocomotionData {
  engine::Entity LadderEntity;                  // this one and LadderYaw aren't sent
  LadderZone CurrentZone = LadderZone::Bottom;  // where he has come from; from the finish on, where he goes
  float StartPositionY = 0;                     // the first rung
  float LadderYaw = 0;                          // degrees
  int32_t LadderDirection = 0;                  // -1 down, 1 up
  LadderHand Hand = LadderHand::Left;           // the upper one
};

namespace LadderUtils {

struct Segment {
  float Lower = 0;  // the rung at or below the character
  float Upper = 0;  // the next one
  int32_t NextIndex = 0;
};
Segment CalculateSegmentsHeight(float ladderPositionY, float climbingPointsHeightDelta, float characterPositionY);

// The end at which the character stands, the lower one if it is both; none when he has to come nearer.
std::optional<LadderZone> CheckInteractionWithLadder(const engine::World& world,
                                                     const engine::CollisionWorld& collisionWorld,
                                                     engine::Entity characterEntity, const Ladder& ladder);

constexpr LadderHand GetSwapHand(LadderHand hand) {
  return hand == LadderHand::Left ? LadderHand::Right : LadderHand::Left;
}

}  // namespace LadderUtils
}  // namespace battle
