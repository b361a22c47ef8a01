/*
 * Rates the usable points of a placed graph against the markers, the bot's view and the cover
 * around them. Each point is reset and then goes through threats, cover and view in turn, and its
 * risk is judged last from the collected values. Most of the work is ray casts, several per point
 * and marker. The results stay in each point's Info, for the normalization and the choice of a
 * path that follow.
 */
#include "ai/navigation/InfluenceMapRatings.h"

#include <cmath>

#include "ai/agents/AIUtils.h"
#include "ai/navigation/InfluenceMapCasts.h"
#include "battle/rules/world/Doors.h"
#include "engine/base/DetMath.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace ai {

using engine::Vec3;
using InfluenceMapCasts::kCovers;
using InfluenceMapCasts::kObstacles;
using InfluenceMapCasts::Ray;
using items::InfluenceMapConfiguration;

namespace {

constexpr float kFocusDistance = 3;  // that points should have from the focus point, in metres
constexpr float kRadians = 0.017453292f;

void Raise(float& rating, float value) {
  // Keeps the largest value over several calls. A NaN value leaves the rating as it is.
  rating = InfluenceMapGraph::GetValidMax(rating, value);
}

}  // namespace

void InfluenceMapUpdateInfoJob::Execute(InfluenceMapGraph& graph) const {
  const InfluenceMapConfiguration& configuration = graph.Configuration;
  const float riskyDistance = configuration.RiskyPointDetectionDistance;
  // Raised to the same power as LineOfSightRating, so that the two can be compared directly. An
  // angle of 60 degrees and a power of 2 give a limit of 0.25.
  const float riskySight = engine::det::Pow(engine::det::Cos(configuration.RiskyPointDetectionAngle * kRadians),
                                            configuration.AngleCosPower);
  for (InfluenceMapNode& node : graph.Nodes) {
    InfluenceMapInfo& info = node.Info;
    // Comes before the test for usable points, so that skipped points don't keep old ratings. They
    // do keep the three fields that Reset spares, so IsUsable has to be checked before those are
    // read.
    info.Reset();
    if (!node.IsUsable()) continue;
    // Has to run before RateView, which adds to ThreatRangeRating.
    RateThreats(configuration, node);
    TestCover(configuration, node);
    RateView(configuration, node);
    info.DistanceRating = engine::DistanceSquared(node.Position, OwnerPosition);
    Raise(info.LineOfSightRating,
          engine::det::Pow(engine::Dot(engine::Normalize(node.Position - OwnerPosition), OwnerLookDirection),
                           configuration.AngleCosPower));
    // The rating is a squared distance, hence the squared limit. Without markers it stays near
    // kUnrated, which is below any limit, so the empty list has to be ruled out first.
    info.IsRisky = !InfluenceMarkers.empty() && info.ThreatRangeRating < riskyDistance * riskyDistance &&
                   info.LineOfSightRating > riskySight;
  }
}

void InfluenceMapUpdateInfoJob::RateThreats(const InfluenceMapConfiguration& configuration,
                                            InfluenceMapNode& node) const {
  InfluenceMapInfo& info = node.Info;
  for (const InfluenceMapMarker& marker : InfluenceMarkers) {
    const Vec3 threat = marker.GroundPosition;
    info.ThreatRangeRating = engine::DistanceSquared(threat, node.Position);  // the last marker counts
    // Markers of other types count for the distance to a threat, but not for shooting or the line
    // of fire.
    if (marker.MarkerType != InfluenceMapMarkerType::EnemyCharacter) continue;
    const float distance = engine::Distance(threat, node.Position);
    if (distance < ShotMaxDistance) {
      // At a preferred distance of 20 m, a threat 14 m away gives 6. Among several threats the
      // largest difference stays, so 0 is the ideal value.
      Raise(info.ShootingRangeRating, std::abs(ShotPreferredDistance - distance));
    } else {
      // Assigned directly, because Raise would ignore NaN.
      info.ShootingRangeRating = std::numeric_limits<float>::quiet_NaN();
    }
    // The angle at the threat between the bot and the point: 1 on the line to the bot, 0 at a
    // right angle to it. The power then makes the value fall faster to the sides.
    const float cosine =
        engine::Dot(engine::Normalize(OwnerPosition - threat), engine::Normalize(node.Position - threat));
    Raise(info.LineOfFireRating, engine::det::Pow(cosine, configuration.AngleCosPower));
  }
}

void InfluenceMapUpdateInfoJob::RateView(const InfluenceMapConfiguration& configuration, InfluenceMapNode& node) const {
  InfluenceMapInfo& info = node.Info;
  const float eyeHeight = IsOwnerCrouching ? configuration.CrouchEyeHeight : configuration.StandEyeHeight;
  const Vec3 eye = node.Position + Vec3{0, eyeHeight, 0};
  engine::CollisionHit hit;
  info.IsHideoutPoint = Ray(CollisionWorld, OwnerEyePosition, eye, kObstacles, hit);
  // Uses the hit of the ray above, so it has to stay ahead of the next cast, which reuses the
  // variable. The hit is read only if there was one.
  info.IsBehindTheDoor = AllowDoorsOpening && info.IsHideoutPoint && World.Has<battle::Door>(hit.entity);
  info.IsFocusPointVisible = !Ray(CollisionWorld, FocusPoint, eye, kObstacles, hit);
  // A default vector stands for no focus point. Otherwise a point 5 m from it adds 2 to the
  // rating, and one at exactly 3 m adds nothing.
  if (FocusPoint != Vec3())
    info.ThreatRangeRating += std::abs(kFocusDistance - engine::Distance(FocusPoint, node.Position));
}

void InfluenceMapUpdateInfoJob::TestCover(const InfluenceMapConfiguration& configuration,
                                          InfluenceMapNode& node) const {
  InfluenceMapInfo& info = node.Info;
  // Reset keeps this field and CoverPosition, so the values of the last request have to be cleared
  // here.
  info.AtGunPoint = false;
  info.CoverPosition = {};
  const Vec3 position = node.Position;
  const Vec3 height{0, CoverMinHeight, 0};
  const float wallDistance = configuration.BehindCoverDistanceOffset;
  const float sideDistance = configuration.BehindCoverLeftRightOffset;
  for (const InfluenceMapMarker& marker : InfluenceMarkers) {
    const Vec3 threat = marker.UpperPosition;
    engine::CollisionHit wall;
    // The ray starts at the minimum height of a cover, so lower obstacles don't count. A single
    // threat with a free line to the point settles the matter: the point is no cover, whatever
    // earlier markers gave, and the rest are skipped.
    if (!Ray(CollisionWorld, position + height, threat, kCovers, wall)) {
      info.IsCoverPoint = false;
      info.AtGunPoint = IsAtGunPoint(position, marker);
      info.IsVisible = true;
      return;
    }
    const float wallRating = engine::DistanceSquared(position, wall.position);
    const float maxDistance = configuration.MaxDistanceToCoverObstacle;
    // The y of the normal is 0 for an upright wall and 1 for level ground, so the first test
    // excludes slopes and floors.
    info.IsCoverPoint =
        std::abs(wall.normal.y) < configuration.MaxSlopeOfCoverObstacle && wallRating < maxDistance * maxDistance;

    // A bot behind the wall has to be hidden a step to either side, too.
    const Vec3 behind = Vec3{wall.position.x, position.y, wall.position.z} + wall.normal * wallDistance;
    const Vec3 way = engine::Normalize(threat - behind);
    // Flattened, so that the steps to the side stay level even if the threat is higher or lower. A
    // forward of (0, 0, 1) gives a right of (1, 0, 0).
    const Vec3 forward = engine::Normalize(Vec3{way.x, 0, way.z});
    const Vec3 right{forward.z, 0, -forward.x};
    engine::CollisionHit hit;
    // Each ray starts a step to the side and the same step back from the threat. One free line is
    // enough to reject the cover.
    if (!Ray(CollisionWorld, behind + (-right - forward) * sideDistance + height, threat, kObstacles, hit) ||
        !Ray(CollisionWorld, behind + (right - forward) * sideDistance + height, threat, kObstacles, hit)) {
      info.IsCoverPoint = false;
      return;
    }
    // If something stands between the point and the place behind the wall, the bot stops in front
    // of that instead. With an obstacle 4 m away and a wall distance of 0.5 m, the cover position
    // is 3.5 m from the point and the rating is 16.
    if (Ray(CollisionWorld, position, behind, kCovers, hit)) {
      info.CoverPosition = hit.position + engine::Normalize(position - hit.position) * wallDistance;
      Raise(info.CoverRangeRating, engine::DistanceSquared(position, hit.position));
    } else {
      info.CoverPosition = behind;
      Raise(info.CoverRangeRating, wallRating);
    }
  }
}

// Returns whether the bot could hit the marker from the position. The barrel is taken to be where it would be if the
// bot stood there, facing away from where it is now.
bool InfluenceMapUpdateInfoJob::IsAtGunPoint(Vec3 position, const InfluenceMapMarker& marker) const {
  // The inverse rotation turns the barrel's offset into the bot's own frame, so that it can be
  // turned again to the new facing below.
  const Vec3 barrelOffset = engine::Rotate(engine::Inverse(OwnerRotation), OwnerBarrelPoint - OwnerPosition);
  const engine::Quat rotation = engine::Quat::LookRotation(engine::Normalize(position - OwnerPosition));
  return AIUtils::AtGunPoint(World, CollisionWorld, CasterEntity, marker.MarkerEntity,
                             position + engine::Rotate(rotation, barrelOffset), marker.UpperPosition, PiercingPower,
                             VisionDistance, GunPointsCount, GunPointsRadius);
}

}  // namespace ai
