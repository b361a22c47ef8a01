#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <queue>
#include <span>
#include <tuple>
#include <vector>

#include "engine/nav/NavMesh.h"

class dtNavMeshQuery;

namespace engine {

// Searches the shortest path in several steps, so that many searches can run at the same time in small parts of each
// frame. The library's own search measures ways along the middles of polygons' edges, and so often takes the longer
// side of a crate.
class PathSearch {
 public:
  enum class State : uint8_t { Running, Found, Failed };

  explicit PathSearch(const NavMesh& mesh);
  ~PathSearch();

  // Starts a new search. Both points have to be for the same agent type; false when one is invalid.
  bool Begin(const NavPoint& from, const NavPoint& to, int32_t areas = kAllNavAreas);
  State Step(int iterations);
  // For a finished search: the polygons from start to end. If the end can't be reached, or the search grew too large,
  // they lead as near as possible. Empty when there is no path at all.
  std::span<const uint32_t> End();
  // The corners of the path along these polygons, with both ends; at most `max`. False when there is no path.
  bool Corners(Vec3 from, Vec3 to, int max, std::vector<Vec3>& corners) const;

 private:
  static constexpr size_t kNone = SIZE_MAX;

  // All straight ways from a corner of the path through a part of a polygon's edge into that polygon.
  struct Fan {
    uint32_t polygon = 0;
    size_t from = kNone;  // the fan that led to the edge
    Vec3 corner;
    Vec3 left, right;                                // the part of the edge
    bool canTurnLeft = false, canTurnRight = false;  // whether the path may bend there: at the ends of the whole edge
    float length = 0;                                // of the path up to the corner
  };

  void Add(Fan fan);
  void Continue(size_t index);

  const NavMesh& _mesh;
  int _agent = -1;
  std::unique_ptr<dtNavMeshQuery> _query;
  int32_t _areas = 0;
  NavPoint _to;
  std::vector<Fan> _fans;
  // The fans to continue, those with the shortest possible path first.
  std::priority_queue<std::pair<float, size_t>, std::vector<std::pair<float, size_t>>, std::greater<>> _open;
  std::map<std::tuple<float, float, float>, float> _lengths;  // of the shortest known ways to corners
  size_t _nearest = kNone;                                    // the fan whose polygon is nearest to the end
  float _distance = 0;                                        // from there to the end
  std::vector<uint32_t> _corridor;
};

}  // namespace engine
