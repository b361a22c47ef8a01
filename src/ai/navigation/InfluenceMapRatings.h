#pragma once

#include <cstdint>
#include <vector>

#include "ai/navigation/InfluenceMapGraph.h"
#include "ai/navigation/InfluenceMaps.h"

namespace engine {
class CollisionWorld;
class World;
}  // namespace engine

namespace ai {

// Rates the usable points of a graph, according to the threats that the bot knows.
struct InfluenceMapUpdateInfoJob {
  const engine::World& World;
  const engine::CollisionWorld& CollisionWorld;
  engine::Entity CasterEntity;  // the bot's character
  std::vector<InfluenceMapMarker> InfluenceMarkers;
  engine::Vec3 OwnerPosition;
  engine::Quat OwnerRotation;
  engine::Vec3 OwnerLookDirection;
  engine::Vec3 OwnerEyePosition;
  engine::Vec3 OwnerBarrelPoint;
  bool IsOwnerCrouching = false;
  engine::Vec3 FocusPoint;  // zero: none
  float PiercingPower = 0;
  float VisionDistance = 0;
  // Values of the bot's weapon.
  float ShotPreferredDistance = 0;
  float ShotMaxDistance = 0;
  int32_t GunPointsCount = 0;  // see AIUtils::AtGunPoint
  float GunPointsRadius = 0;
  float CoverMinHeight = 0;  // height above a point that a cover has to hide
  bool AllowDoorsOpening = false;

  void Execute(InfluenceMapGraph& graph) const;

 private:
  void RateThreats(const items::InfluenceMapConfiguration& configuration, InfluenceMapNode& node) const;
  void RateView(const items::InfluenceMapConfiguration& configuration, InfluenceMapNode& node) const;
  void TestCover(const items::InfluenceMapConfiguration& configuration, InfluenceMapNode& node) const;
  bool IsAtGunPoint(engine::Vec3 position, const InfluenceMapMarker& marker) const;
};

}  // namespace ai
