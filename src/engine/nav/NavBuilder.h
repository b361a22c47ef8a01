#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/nav/NavMesh.h"

// Makes navigation meshes. Only for tools: the game loads the finished meshes.
namespace engine {

// A box that sets the area of the ground inside. NotWalkable removes the ground. Of overlapping boxes the last counts.
struct NavAreaBox {
  Pose pose;
  Vec3 size = Vec3::One();
  NavArea area = NavArea::Walkable;
};

struct NavSource {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;  // three per triangle, clockwise from above
  std::vector<NavAreaBox> areas;
};

struct NavBuildResult {
  std::vector<uint8_t> bytes;  // the data for NavMesh::Load; empty after an error
  std::string error;
};

// `cellSize` is the sampling distance of the ground in metres: about half or a third of the smallest agent's radius.
NavBuildResult BuildNavMesh(const NavSource& source, std::span<const NavAgent> agents, float cellSize = 0.15f);

}  // namespace engine
