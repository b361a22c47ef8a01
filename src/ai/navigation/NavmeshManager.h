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

// Finds ways and places on the ground of the map. A way takes some ticks: ask for it, look each tick whether it is
// completed, copy what you need of it and release it.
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

  // Takes the mesh of the loaded map. A map without one counts as initialized, too.
  void Initialize() override;
  bool Initialized() const override { return _initialized; }
  bool CanMapPoints() const { return _mesh && _triangles.vertices.size() > 2; }

  // Over all kinds of ground, for the first kind of walker.
  std::shared_ptr<NavmeshPath> RequestNavmeshPath(engine::Vec3 source, engine::Vec3 target);
  // An unknown index is the first kind of walker.
  std::shared_ptr<NavmeshPath> RequestNavmeshPath(engine::Vec3 source, engine::Vec3 target, items::NavmeshLayers layers,
                                                  int32_t navmeshIndex);
  // The same at once, for short ways. The path is released already: read it before you ask for another one.
  std::shared_ptr<const NavmeshPath> CalculateNavmeshPath(engine::Vec3 source, engine::Vec3 target);
  std::shared_ptr<const NavmeshPath> CalculateNavmeshPath(engine::Vec3 source, engine::Vec3 target,
                                                          items::NavmeshLayers layers, int32_t navmeshIndex);

  // Anywhere on the map. False without a mesh.
  bool TryGetRandomPoint(engine::Vec3& point) const;
  // Appends the nearest point of the mesh for each that has one in the box of that half size around it. True when
  // there are any points then.
  bool TryMapPointsOntoNavMesh(const std::vector<engine::Vec3>& points, engine::Vec3 extents,
                               std::vector<engine::Vec3>& outputPoints) const;

 private:
  std::shared_ptr<NavmeshPath> GetOrCreateNavmeshPath();
  NavmeshQuerySystemBase* QuerySystem() const;  // null, and logged, when the world has none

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
