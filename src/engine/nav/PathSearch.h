#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/nav/NavMesh.h"

class dtNavMeshQuery;
class dtQueryFilter;

namespace engine {

// Looks for one way at a time, in slices, so that many searches can share a frame. Any number may run side by side.
class PathSearch {
 public:
  enum class State : uint8_t { Running, Found, Failed };

  // More nodes find longer ways.
  explicit PathSearch(const NavMesh& mesh, int nodes = 2048);
  ~PathSearch();

  // Starts anew. Both points are of the same agent; false when one isn't valid.
  bool Begin(const NavPoint& from, const NavPoint& to, int32_t areas = kAllNavAreas);
  State Step(int iterations);
  // After the search was found: the polygons from start to end. When the end can't be reached, or the nodes didn't
  // suffice, they lead as near as possible. Empty when there is no way at all.
  std::span<const uint32_t> End();
  // The bends of the way along these polygons, with both ends; at most `max`. False when there are none.
  bool Corners(Vec3 from, Vec3 to, int max, std::vector<Vec3>& corners) const;

 private:
  const NavMesh& _mesh;
  int _nodes;
  int _agent = -1;
  std::unique_ptr<dtNavMeshQuery> _query;
  std::unique_ptr<dtQueryFilter> _filter;  // the query reads it while it runs
  std::vector<uint32_t> _corridor;
};

}  // namespace engine
