/*
 * Hands out pooled path objects and passes them to the query system, and picks points on the mesh.
 * RequestNavmeshPath queues a search, while CalculateNavmeshPath runs one at once; both draw on
 * the same pool. Release merely clears a flag, and the object returns to the pool during a later
 * request. Points come from the triangles and the mesh that Initialize takes, so it has to run
 * after the map is loaded.
 */
#include "ai/navigation/NavmeshManager.h"

#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavmeshQuerySystemBase.h"
#include "core/config/ConfigVarManager.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"

namespace ai {

using engine::Vec3;
using items::NavmeshLayers;

namespace {

const engine::Logger kLog = engine::Logger::Get("NavmeshManager");

core::ConfigVar* _pathPoolCapacity;

}  // namespace

void NavmeshManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_pathPoolCapacity,
                         {"navmesh.path_pool_capacity", "48",
                          "Queue size of paths that waiting for calculation due query system is busy"});
}

// Reads the config variable, so RegisterConfigVars has to run before a manager is created.
NavmeshManager::NavmeshManager(engine::World& world) : _world(world) {
  for (int32_t i = 0; i < _pathPoolCapacity->IntValue(); ++i) _requestPool.push_back(std::make_shared<NavmeshPath>());
}

void NavmeshManager::Initialize() {
  if (const auto* map = _world.Single<MapNavMesh>()) _triangles = map->Mesh->Triangles();
  _initialized = true;
  // Leaves _mesh null, so CanMapPoints stays false, while Initialized already reports true.
  if (_triangles.vertices.empty()) return kLog.Error("NavMesh initialzation error");
  _mesh = _world.Single<MapNavMesh>()->Mesh;
  kLog.Trace("NavMesh initialzied: vertices {VerticesCount} indices {IndicesCount}", _triangles.vertices.size(),
             _triangles.indices.size());
}

// --- Paths

std::shared_ptr<NavmeshPath> NavmeshManager::GetOrCreateNavmeshPath() {
  // Has to come before the paths are recycled. Otherwise the query system could still hold an
  // object that now belongs to a new caller, and write an old result into it.
  if (auto* system = _world.Find<NavmeshQuerySystemBase>()) system->ForgetReleasedPaths();
  // Runs backwards, so that erasing an entry doesn't move those still to be visited.
  for (size_t i = _busyRequests.size(); i-- > 0;) {
    if (_busyRequests[i]->IsBusy) continue;
    // InitializeFrom doesn't reset the corners, so a new request would otherwise start with those
    // of the old one.
    _busyRequests[i]->Corners.clear();
    _requestPool.push_back(std::move(_busyRequests[i]));
    _busyRequests.erase(_busyRequests.begin() + static_cast<ptrdiff_t>(i));
  }
  if (_requestPool.empty()) {
    kLog.Error("Navmesh path pool is empty! Might cause memory leak.");
    // The pool grows for good, since the extra path also returns to it after its release.
    _requestPool.push_back(std::make_shared<NavmeshPath>());
  }
  _busyRequests.push_back(std::move(_requestPool.front()));
  _requestPool.pop_front();
  return _busyRequests.back();
}

NavmeshQuerySystemBase* NavmeshManager::QuerySystem() const {
  auto* system = _world.Find<NavmeshQuerySystemBase>();
  if (!system) kLog.Error("Navmesh query system is not supported");
  return system;
}

std::shared_ptr<NavmeshPath> NavmeshManager::RequestNavmeshPath(Vec3 source, Vec3 target) {
  return RequestNavmeshPath(source, target, NavmeshLayers::AllAreas, 0);
}

std::shared_ptr<NavmeshPath> NavmeshManager::RequestNavmeshPath(Vec3 source, Vec3 target, NavmeshLayers layers,
                                                                int32_t navmeshIndex) {
  std::shared_ptr<NavmeshPath> path = GetOrCreateNavmeshPath();
  path->InitializeFrom(source, target, {layers, navmeshIndex});
  if (NavmeshQuerySystemBase* system = QuerySystem()) {
    system->RequestPath(path);
  } else {
    path->SetState(NavmeshPath::RequestState::Error);
  }
  return path;
}

std::shared_ptr<const NavmeshPath> NavmeshManager::CalculateNavmeshPath(Vec3 source, Vec3 target) {
  return CalculateNavmeshPath(source, target, NavmeshLayers::AllAreas, 0);
}

std::shared_ptr<const NavmeshPath> NavmeshManager::CalculateNavmeshPath(Vec3 source, Vec3 target, NavmeshLayers layers,
                                                                        int32_t navmeshIndex) {
  std::shared_ptr<NavmeshPath> path = GetOrCreateNavmeshPath();
  path->InitializeFrom(source, target, {layers, navmeshIndex});
  if (NavmeshQuerySystemBase* system = QuerySystem()) {
    system->CalculatePath(*path);
  } else {
    path->SetState(NavmeshPath::RequestState::Error);
  }
  // Clears only IsBusy. State and corners stay readable until the next request recycles the path.
  path->Release();
  return path;
}

// --- Points on the mesh

bool NavmeshManager::TryGetRandomPoint(Vec3& point) const {
  point = {};
  const auto& [vertices, indices] = _triangles;
  if (!_initialized || indices.size() < 3) return false;
  // Three indices make a triangle, so the draw is scaled to the start of one: 12 indices are 4
  // triangles, and a draw of 2 gives indices 6, 7 and 8. The size of a triangle has no influence
  // on its chance.
  const auto first = static_cast<size_t>(core::RandomUtils::Next(static_cast<int32_t>(indices.size() / 3))) * 3;
  point = NavmeshUtils::GetRandomPointOnTriangle(vertices[indices[first]], vertices[indices[first + 1]],
                                                 vertices[indices[first + 2]]);
  return true;
}

// Results keep the order of the points but not their indices, as points without a match leave no
// gap.
bool NavmeshManager::TryMapPointsOntoNavMesh(const std::vector<Vec3>& points, Vec3 extents,
                                             std::vector<Vec3>& outputPoints) const {
  if (!CanMapPoints()) return false;
  for (const Vec3 point : points)
    if (const engine::NavPoint mapped = _mesh->Nearest(point, extents)) outputPoints.push_back(mapped.position);
  return !outputPoints.empty();
}

Vec3 NavmeshUtils::GetRandomPointOnTriangle(Vec3 a, Vec3 b, Vec3 c) {
  float s = static_cast<float>(core::RandomUtils::NextDouble());
  float t = static_cast<float>(core::RandomUtils::NextDouble());
  // Points in the other half of the parallelogram are mirrored into the triangle.
  if (s + t > 1) {
    // Example: 0.8 and 0.6 add up to 1.4 and become 0.2 and 0.4. This avoids a second draw.
    s = 1 - s;
    t = 1 - t;
  }
  return a + (b - a) * s + (c - a) * t;
}

}  // namespace ai
