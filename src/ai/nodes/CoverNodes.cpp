/*
 * Tests places against known threats and finds ways to retreat, both by casting rays into the
 * collision world. The cover check goes through the live influence markers and tries to prove the
 * point exposed, ending at the first marker that does so. The retreat node looks straight away
 * from the enemy first and along the blocking wall second, and remembers the side that worked for
 * its next update.
 */
#include "ai/nodes/CoverNodes.h"

#include <cmath>
#include <optional>

#include "ai/navigation/InfluenceMapCasts.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::CollisionHit;
using engine::CollisionWorld;
using engine::Vec3;

// Drops the height and scales to length 1. A vector without a horizontal part gives zero instead
// of a division by zero.
static Vec3 Level(Vec3 v) {
  return engine::NormalizeOrZero(Vec3{v.x, 0, v.z});
}

// --- CheckPositionIsCoverNode

void CheckPositionIsCoverNodeData::Describe(engine::TypeBuilder<CheckPositionIsCoverNodeData>& t) {
  t.Field("PositionParam", &CheckPositionIsCoverNodeData::PositionParam);
  t.Field("CoverHeightParam", &CheckPositionIsCoverNodeData::CoverHeightParam);
}

void CheckPositionIsCoverNode::Describe(engine::TypeBuilder<CheckPositionIsCoverNode>& t) {
  DescribeNode(t);
}

bool CheckPositionIsCoverNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_position, Data().PositionParam) &&
         Resolve(_coverHeight, Data().CoverHeightParam);
}

// Returns whether the threat doesn't even see a bot that leans out to either side behind the cover.
static bool IsHiddenOnBothSides(const CollisionWorld& collisions, Vec3 behind, Vec3 height, Vec3 threat, float offset) {
  const Vec3 forward = Level(threat - behind);
  // Half the square root of 2, so that equal steps back and to the side make a diagonal as long as
  // the offset. An offset of 1 gives a step of about 0.707 each way.
  const float step = offset * 1.4142135f * 0.5f;
  // The forward direction turned by 90 degrees in the horizontal plane.
  const Vec3 side{-forward.z * step, 0, forward.x * step};
  const Vec3 back = behind - forward * step + height;
  CollisionHit hit;
  // A hit means that something blocks the view. Both rays have to hit, so one open side is enough
  // to return false.
  return InfluenceMapCasts::Ray(collisions, back + side, threat, InfluenceMapCasts::kObstacles, hit) &&
         InfluenceMapCasts::Ray(collisions, back - side, threat, InfluenceMapCasts::kObstacles, hit);
}

NodeState CheckPositionIsCoverNode::OnUpdate() {
  const items::InfluenceMapConfiguration& settings = Agent().GlobalSettings.InfluenceMapSettings;
  const CollisionWorld& collisions = Agent().DataSource.CollisionWorld();
  const Vec3 point = core::ToVector3(_position->Value);
  const Vec3 height{0, _coverHeight->Value, 0};
  // Stays false if no live marker is found, so a point without threats isn't reported as cover.
  bool isCover = false;
  for (const auto& [entity, marker] : Agent().InfluenceMapMarkers) {
    if (!marker.MarkerEntity) continue;
    CollisionHit wall;
    // A ray that reaches the threat without hitting a cover object means that the threat sees the
    // point, which settles the result for all threats.
    if (!InfluenceMapCasts::Ray(collisions, point + height, marker.UpperPosition, InfluenceMapCasts::kCovers, wall))
      return NodeState::Failure;
    // The normal's y is 0 for an upright wall and 1 for a floor, so this refuses slopes. The
    // distance is squared on both sides to save a root, and it runs from the point itself to the
    // hit, so the hit's height counts too.
    isCover = std::abs(wall.normal.y) < settings.MaxSlopeOfCoverObstacle &&
              engine::DistanceSquared(point, wall.position) <
                  settings.MaxDistanceToCoverObstacle * settings.MaxDistanceToCoverObstacle;
    Vec3 behind = wall.position + wall.normal * settings.BehindCoverDistanceOffset;
    // The height of the hit is replaced with that of the point, because the eye height is added
    // again in IsHiddenOnBothSides.
    behind.y = point.y + wall.normal.y * settings.BehindCoverDistanceOffset;
    if (!IsHiddenOnBothSides(collisions, behind, height, marker.UpperPosition, settings.BehindCoverLeftRightOffset))
      return NodeState::Failure;
  }
  return SuccessIf(isCover);
}

// --- GetPointForRetreatNode

void GetPointForRetreatNodeData::Describe(engine::TypeBuilder<GetPointForRetreatNodeData>& t) {
  t.Field("PointPropertyId", &GetPointForRetreatNodeData::PointPropertyId);
  t.Field("AngleParam", &GetPointForRetreatNodeData::AngleParam);
  t.Field("DistanceParam", &GetPointForRetreatNodeData::DistanceParam);
  t.Field("DeadEndCheckDistanceParam", &GetPointForRetreatNodeData::DeadEndCheckDistanceParam);
}

void GetPointForRetreatNode::Describe(engine::TypeBuilder<GetPointForRetreatNode>& t) {
  DescribeNode(t);
}

bool GetPointForRetreatNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_point, Data().PointPropertyId) &&
         Resolve(_angle, Data().AngleParam) && Resolve(_distance, Data().DistanceParam) &&
         Resolve(_deadEndCheckDistance, Data().DeadEndCheckDistanceParam);
}

namespace {

struct Retreat {
  Vec3 Position;
  float Side = 0;  // 1 or -1 along the wall
};

// Returns a place to retreat to: in the direction, or along a wall that is too near. Returns nothing in a dead end.
std::optional<Retreat> FindRetreatPosition(const CollisionWorld& collisions, Vec3 position, Vec3 direction,
                                           float preferredSide, float minDistance, float maxDistance) {
  constexpr engine::CollisionFilter kWalker{.belongsTo = battle::CollisionCategory::kQueries,
                                            .collidesWith = InfluenceMapCasts::kObstacles};
  constexpr float kBodyHeight = 2, kBodyRadius = 0.4f;
  // The ray starts at half the body height, so that it doesn't run along the floor.
  const Vec3 start = position + Vec3{0, kBodyHeight * 0.5f, 0};
  CollisionHit wall;
  if (!collisions.CastRay(start, start + direction * maxDistance, kWalker, wall))
    return Retreat{position + direction * maxDistance, preferredSide};
  const float distance = engine::Distance(start, wall.position);
  // The wall is far enough away to retreat up to it. With a minimum of 1 and a maximum of 5, a
  // wall at 3 gives a point 3 away, while a wall at 0.5 leads to the search along the wall.
  if (distance > minDistance) return Retreat{position + direction * distance, preferredSide};

  // Moved off the surface by the body radius, so that the sideways rays don't start in the wall.
  const Vec3 beforeWall = wall.position + wall.normal * kBodyRadius;
  const Vec3 along{wall.normal.z, 0, -wall.normal.x};
  const float first = preferredSide > 0 ? 1.0f : -1.0f;
  // Tries the preferred side first, which keeps the bot from switching sides while both are open.
  for (const float side : {first, -first}) {
    CollisionHit hit;
    if (!collisions.CastRay(beforeWall, beforeWall + along * (side * maxDistance), kWalker, hit) ||
        engine::Distance(beforeWall, hit.position) >= minDistance)
      return Retreat{position + along * (side * minDistance), side};
  }
  return {};
}

}  // namespace

NodeState GetPointForRetreatNode::OnUpdate() {
  const AIEnemyInfo* enemy = Agent().EnemyInfo.get();
  if (!enemy) return NodeState::Failure;
  const Vec3 position = Agent().CharacterInfo.Position;
  const auto retreat =
      FindRetreatPosition(Agent().DataSource.CollisionWorld(), position, Level(position - enemy->Position()), _lastSide,
                          _deadEndCheckDistance->Value, _distance->Value);
  // Also refuses a point that is nearer to the enemy than the current distance: with the enemy at
  // 5, a point 4 away from it fails. The variable and the remembered side then stay as they were.
  if (!retreat || enemy->Distance > engine::Distance(enemy->Position(), retreat->Position)) return NodeState::Failure;
  _point->Value = core::ToVector3Data(retreat->Position);
  _lastSide = retreat->Side;
  return NodeState::Success;
}

}  // namespace ai
