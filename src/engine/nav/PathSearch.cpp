/*
 * Runs one path search at a time, spread over many calls: Begin, then Step until it no longer
 * returns Running, then End, and then Corners as often as needed. The query keeps the state of the
 * search between the calls, and `_corridor` carries the polygons from End to Corners. The NavMesh
 * must outlive this object, as the query works on its mesh.
 */
#include "engine/nav/PathSearch.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

namespace engine {

static constexpr int kMaxNodes = 2048;  // more would allow longer paths

PathSearch::PathSearch(const NavMesh& mesh)
    : _mesh(mesh), _query(std::make_unique<dtNavMeshQuery>()), _filter(std::make_unique<dtQueryFilter>()) {}

PathSearch::~PathSearch() = default;

bool PathSearch::Begin(const NavPoint& from, const NavPoint& to, int32_t areas) {
  _corridor.clear();
  if (!from || !to || from.agent != to.agent) return false;
  // Another init is only needed when the agent type changes. Until the first one succeeds `_agent`
  // is -1, which keeps Step and End from using a query without a mesh.
  if (from.agent != _agent) {
    if (dtStatusFailed(_query->init(&_mesh.MeshOf(from.agent), kMaxNodes))) return false;
    _agent = from.agent;
  }
  _filter->setIncludeFlags(static_cast<uint16_t>(areas));
  return !dtStatusFailed(
      _query->initSlicedFindPath(from.polygon, to.polygon, &from.position.x, &to.position.x, _filter.get()));
}

PathSearch::State PathSearch::Step(int iterations) {
  if (_agent < 0) return State::Failed;
  const dtStatus status = _query->updateSlicedFindPath(iterations, nullptr);
  // Found also covers a search that ran out of ground or nodes before the end; End then returns
  // the partial way.
  return dtStatusInProgress(status) ? State::Running : dtStatusSucceed(status) ? State::Found : State::Failed;
}

std::span<const uint32_t> PathSearch::End() {
  if (_agent < 0) return {};
  int count = 0;
  _corridor.resize(kMaxNodes);
  if (dtStatusFailed(_query->finalizeSlicedFindPath(_corridor.data(), &count, kMaxNodes))) count = 0;
  _corridor.resize(static_cast<size_t>(count));
  return _corridor;
}

bool PathSearch::Corners(Vec3 from, Vec3 to, int max, std::vector<Vec3>& corners) const {
  corners.clear();
  if (_corridor.empty() || max < 1) return false;
  corners.resize(static_cast<size_t>(max));
  int count = 0;
  const dtStatus status = _query->findStraightPath(&from.x, &to.x, _corridor.data(), static_cast<int>(_corridor.size()),
                                                   &corners[0].x, nullptr, nullptr, &count, max);
  // If there are more than `max` corners, Detour still succeeds and the first `max` remain.
  corners.resize(dtStatusFailed(status) ? 0 : static_cast<size_t>(count));
  return !corners.empty();
}

}  // namespace engine
