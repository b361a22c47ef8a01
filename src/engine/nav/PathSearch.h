#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/nav/NavMesh.h"

class dtNavMeshQuery;
class dtQueryFilter;

namespace engine {

// Searches a path in several steps, so that many searches can run at the same time in small parts of each frame.
class PathSearch {
 public:
  enum class State : uint8_t { Running, Found, Failed };

  explicit PathSearch(const NavMesh& mesh);
  ~PathSearch();

  // Starts a new search. Both points have to be for the same agent type; false when one is invalid.
  bool Begin(const NavPoint& from, const NavPoint& to, int32_t areas = kAllNavAreas);
  State Step(int iterations);
  // For a finished search: the polygons from start to end. If the end can't be reached, or there aren't enough nodes,
  // they lead as near as possible. Empty when there is no path at all.
  std::span<const uint32_t> End();
  // The corners of the path along these polygons, with both ends; at most `max`. False when there is no path.
  bool Corners(Vec3 from, Vec3 to, int max, std::vector<Vec3>& corners) const;

 private:
  const NavMesh& _mesh;
  int _agent = -1;
  std::unique_ptr<dtNavMeshQuery> _query;
  std::unique_ptr<dtQueryFilter> _filter;  // used by the query while it runs
  std::vector<uint32_t> _corridor;
};

}  // namespace engine
