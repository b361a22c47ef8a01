#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/nav/NavMesh.h"

// Makes navigation meshes. For tools only: the game loads what they made.
namespace engine {

// A box whose ground is of some area. NotWalkable cuts it out. Of overlapping boxes the last one counts.
struct NavAreaBox {
  Pose pose;
  Vec3 size = Vec3::One();
  NavArea area = NavArea::Walkable;
};

struct NavSource {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;  // three each, clockwise from above
  std::vector<NavAreaBox> areas;
};

struct NavBuildResult {
  std::vector<uint8_t> bytes;  // for NavMesh::Load; empty after an error
  std::string error;
};

// `cellSize`: how finely the ground is sampled, in metres; half or a third of the smallest agent's radius is good.
NavBuildResult BuildNavMesh(const NavSource& source, std::span<const NavAgent> agents, float cellSize = 0.15f);

}  // namespace engine
