#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "ai/navigation/INavmeshState.h"
#include "ai/navigation/NavmeshPath.h"
#include "engine/nav/NavMesh.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class World;
}

namespace ai {

class NavmeshQuerySystemBase;

// Finds paths and points on the ground of the map. A path takes some ticks: request it, check in each tick whether it
// is completed, copy the needed data and release it.
//
//   _path = navmeshManager.RequestNavmeshPath(position, target, layers, settings.NavMeshAgentIndex);
//   ...
//   if (!_path->IsCompleted()) return NodeState::Running;
//   agent.NavmeshPath = _path->Corners;
//   _path->Release();
class NavmeshManager final : public INavmeshState {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit NavmeshManager(engine::World& world);

  // Takes the mesh of the loaded map. Initialized is also true for a map without a mesh.
  void Initialize() override;
  bool Initialized() const override { return _initialized; }
  bool CanMapPoints() const { return _mesh && _triangles.vertices.size() > 2; }

  // Uses all navmesh layers, and the first agent type.
  std::shared_ptr<NavmeshPath> RequestNavmeshPath(engine::Vec3 source, engine::Vec3 target);
  // An unknown index means the first agent type.
  std::shared_ptr<NavmeshPath> RequestNavmeshPath(engine::Vec3 source, engine::Vec3 target, items::NavmeshLayers layers,
                                                  int32_t navmeshIndex);
  // Finds a short path at once. The path is already released: read it before you request another one.
  std::shared_ptr<const NavmeshPath> CalculateNavmeshPath(engine::Vec3 source, engine::Vec3 target);
  std::shared_ptr<const NavmeshPath> CalculateNavmeshPath(engine::Vec3 source, engine::Vec3 target,
                                                          items::NavmeshLayers layers, int32_t navmeshIndex);

  // A random point of the whole map. False without a mesh.
  bool TryGetRandomPoint(engine::Vec3& point) const;
  // For each point, appends the nearest point of the mesh in a box of that half size. Skips points without a result.
  // Returns whether `outputPoints` has any points then.
  bool TryMapPointsOntoNavMesh(const std::vector<engine::Vec3>& points, engine::Vec3 extents,
                               std::vector<engine::Vec3>& outputPoints) const;

 private:
  std::shared_ptr<NavmeshPath> GetOrCreateNavmeshPath();
  NavmeshQuerySystemBase* QuerySystem() const;  // null, with a log entry, when the world has no such system

  engine::World& _world;
  std::deque<std::shared_ptr<NavmeshPath>> _requestPool;
  std::vector<std::shared_ptr<NavmeshPath>> _busyRequests;
  std::shared_ptr<const engine::NavMesh> _mesh;
  engine::NavTriangles _triangles;
  bool _initialized = false;
};

namespace NavmeshUtils {

engine::Vec3 GetRandomPointOnTriangle(engine::Vec3 a, engine::Vec3 b, engine::Vec3 c);

}
}  // namespace ai
