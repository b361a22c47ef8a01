/*
 * Lowers a replica's importance by its distance from the viewer in tiles, using the axis with the
 * largest distance.
 */
#include "engine/replication/Relevancy.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Returns the number of tiles between two places along one axis.
float Tiles(float replica, float viewer, float tile, float border) {
  if (tile <= 0) return 0;
  const float there = std::floor(viewer / tile);
  // With tile 10, border 2, replica 21 and viewer 15, the replica may count as in tile 1 or 2; the
  // viewer's is 1, so the result is 0.
  const float nearest = std::clamp(there, std::floor((replica - border) / tile), std::floor((replica + border) / tile));
  return std::abs(nearest - there);
}

}  // namespace

float DistanceImportance::Factor(Vec3 replica, Vec3 viewer) const {
  const Vec3 from = replica - center, to = viewer - center;
  const float distance = std::max({Tiles(from.x, to.x, tile.x, border.x), Tiles(from.y, to.y, tile.y, border.y),
                                   Tiles(from.z, to.z, tile.z, border.z)});
  return 1 / std::max(1.0f, distance);
}

}  // namespace engine
