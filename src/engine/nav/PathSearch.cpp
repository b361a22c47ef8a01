#include "engine/nav/PathSearch.h"

#include <algorithm>
#include <cmath>

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

#include "engine/math/Vector.h"

namespace engine {
namespace {

constexpr size_t kMaxFans = 1 << 14;  // the Yard's searches need up to 5300

// Seen from above: positive when `to` lies left of `direction`, negative when it lies right.
float Side(Vec3 direction, Vec3 to) {
  return direction.x * to.z - direction.z * to.x;
}

// How much of the line from `a` to `b` lies left of a ray from the origin, as a share. If the line crosses the ray, it
// has to do so from left to right. Close to an end of the line, the share is 0 or 1: paths may bend only at the ends.
float ShareLeftOf(Vec3 ray, Vec3 a, Vec3 b) {
  constexpr float kTolerance = 1e-3f, kNearEnd = 2e-3f;
  const float atStart = Side(ray, a), atEnd = Side(ray, b);
  if (atStart <= kTolerance && atEnd <= kTolerance) return 0;
  if (atEnd >= -kTolerance) return 1;
  const float share = atStart / (atStart - atEnd);
  return share < kNearEnd ? 0 : share > 1 - kNearEnd ? 1 : share;
}

// The length of the shortest way between two points that touches the line from `a` to `b`.
float LengthAcross(Vec3 from, Vec3 a, Vec3 b, Vec3 to) {
  constexpr float kTiny = 1e-6f;  // against divisions by zero
  const Vec3 line = b - a;
  const float before = std::abs(Side(line, from - a)) + kTiny, behind = std::abs(Side(line, to - a)) + kTiny;
  const float share = (Dot(line, from - a) * behind + Dot(line, to - a) * before) / (before + behind);
  const Vec3 crossing = a + line * std::clamp(share / (Dot(line, line) + kTiny), 0.f, 1.f);
  return Distance(from, crossing) + Distance(crossing, to);
}

}  // namespace

PathSearch::PathSearch(const NavMesh& mesh) : _mesh(mesh), _query(std::make_unique<dtNavMeshQuery>()) {}

PathSearch::~PathSearch() = default;

bool PathSearch::Begin(const NavPoint& from, const NavPoint& to, int32_t areas) {
  _fans.clear();
  _open = {};
  _lengths.clear();
  _nearest = kNone;
  _distance = INFINITY;
  _corridor.clear();
  if (!from || !to || from.agent != to.agent) return false;
  if (from.agent != _agent) {
    if (dtStatusFailed(_query->init(&_mesh.MeshOf(from.agent), 1))) return false;
    _agent = from.agent;
  }
  _areas = areas;
  _to = to;
  Add({.polygon = from.polygon, .corner = from.position, .left = from.position, .right = from.position});
  return true;
}

PathSearch::State PathSearch::Step(int iterations) {
  if (_agent < 0) return State::Failed;
  for (; iterations > 0 && !_open.empty(); --iterations) {
    const size_t index = _open.top().second;
    _open.pop();
    const uint32_t polygon = _fans[index].polygon;
    Vec3 point;
    _query->closestPointOnPoly(polygon, &_to.position.x, &point.x, nullptr);
    if (const float distance = Distance(point, _to.position); distance < _distance) {
      _distance = distance;
      _nearest = index;
    }
    if (polygon == _to.polygon) {
      _nearest = index;
      _open = {};
    } else {
      Continue(index);
    }
  }
  return _open.empty() ? State::Found : State::Running;
}

// Adds the fans that lead from a fan's polygon into its neighbours: straight on, and round both ends of the edge.
void PathSearch::Continue(size_t index) {
  const Fan fan = _fans[index];
  const dtNavMesh& mesh = _mesh.MeshOf(_agent);
  const dtMeshTile *tile = nullptr, *nextTile = nullptr;
  const dtPoly *polygon = nullptr, *next = nullptr;
  mesh.getTileAndPolyByRefUnsafe(fan.polygon, &tile, &polygon);
  const auto vertex = [&](int number) {
    const float* v = &tile->verts[3 * polygon->verts[number % polygon->vertCount]];
    return Vec3{v[0], v[1], v[2]};
  };
  for (uint32_t i = polygon->firstLink; i != DT_NULL_LINK; i = tile->links[i].next) {
    const dtLink& link = tile->links[i];
    mesh.getTileAndPolyByRefUnsafe(link.ref, &nextTile, &next);
    if (!(next->flags & _areas)) continue;
    const Vec3 start = vertex(link.edge), end = vertex(link.edge + 1);
    const bool isWholeEdge = link.side == 0xff;  // or else on the tile's border, where an edge has several neighbours
    const Vec3 a = isWholeEdge ? start : Lerp(start, end, static_cast<float>(link.bmin) / 255);
    const Vec3 b = isWholeEdge ? end : Lerp(start, end, static_cast<float>(link.bmax) / 255);
    const auto at = [&](float share) { return share == 1 ? b : Lerp(a, b, share); };
    const float left = ShareLeftOf(fan.left - fan.corner, a - fan.corner, b - fan.corner);
    const float right =
        fan.right == fan.corner ? 1 : ShareLeftOf(fan.right - fan.corner, a - fan.corner, b - fan.corner);
    if (left > 0 && fan.canTurnLeft) Add({link.ref, index, fan.left, a, at(left), true, left == 1});
    if (left < right) Add({link.ref, index, fan.corner, at(left), at(right), left == 0, right == 1});
    if (right < 1 && fan.canTurnRight) Add({link.ref, index, fan.right, at(right), b, right == 0, true});
  }
}

void PathSearch::Add(Fan fan) {
  if (_fans.size() == kMaxFans) return;
  for (size_t i = fan.from; i != kNone; i = _fans[i].from)
    if (_fans[i].polygon == fan.polygon) return;  // the shortest path enters no polygon twice
  if (fan.from != kNone) {
    const Fan& before = _fans[fan.from];
    fan.length = before.length + Distance(before.corner, fan.corner);
    if (fan.corner != before.corner) {
      float& shortest = _lengths.try_emplace({fan.corner.x, fan.corner.y, fan.corner.z}, fan.length).first->second;
      if (fan.length > shortest + 1e-3f) return;
      shortest = std::min(shortest, fan.length);
    }
  }
  _open.emplace(fan.length + LengthAcross(fan.corner, fan.left, fan.right, _to.position), _fans.size());
  _fans.push_back(fan);
}

std::span<const uint32_t> PathSearch::End() {
  _corridor.clear();
  for (size_t i = _nearest; i != kNone; i = _fans[i].from) _corridor.push_back(_fans[i].polygon);
  std::ranges::reverse(_corridor);
  return _corridor;
}

bool PathSearch::Corners(Vec3 from, Vec3 to, int max, std::vector<Vec3>& corners) const {
  corners.clear();
  if (_corridor.empty() || max < 1) return false;
  corners.resize(static_cast<size_t>(max));
  int count = 0;
  const dtStatus status = _query->findStraightPath(&from.x, &to.x, _corridor.data(), static_cast<int>(_corridor.size()),
                                                   &corners[0].x, nullptr, nullptr, &count, max);
  corners.resize(dtStatusFailed(status) ? 0 : static_cast<size_t>(count));
  return !corners.empty();
}

}  // namespace engine
