#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "ai/navigation/NavmeshPath.h"
#include "engine/entity/System.h"
#include "engine/nav/PathSearch.h"

namespace core {
class ConfigVarManager;
}

namespace ai {

// Finds the paths that NavmeshManager requests. Searches are spread over many ticks: each gets a few steps per tick,
// and only some run at the same time.
class NavmeshQuerySystemBase final : public engine::System {
 public:
  ENGINE_TYPE(NavmeshQuerySystemBase)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // The path gets its result in one of the next ticks, unless it is released before.
  void RequestPath(std::shared_ptr<NavmeshPath> path);
  // Finds the path at once. A path that is too long stays unchanged: Queued and without corners.
  void CalculatePath(NavmeshPath& path);
  // Removes the requests for released paths.
  void ForgetReleasedPaths();

 private:
  static constexpr int32_t kMaxInstantSearchUpdates = 16;

  struct QuerySlot {
    std::shared_ptr<const engine::NavMesh> Mesh;  // the mesh of the query
    std::unique_ptr<engine::PathSearch> Query;
    engine::Vec3 From, To;                 // points on the mesh
    std::shared_ptr<NavmeshPath> Request;  // null: the slot is free
  };
  enum class SearchingResult { Searching, Found, NotProduced, Failed };

  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void ProcessRequests();
  void ProcessQueries();
  bool Begin(QuerySlot& slot, const NavmeshPath& path);
  SearchingResult Step(QuerySlot& slot);

  std::vector<QuerySlot> _querySlots;
  std::vector<size_t> _takenSlots;
  std::deque<size_t> _availableSlots;
  std::deque<std::shared_ptr<NavmeshPath>> _queryQueue;
  QuerySlot _instantSlot;
  std::vector<engine::Vec3> _results;
  int32_t _maxPathSize = 0;
  int32_t _maxIterations = 0;
  engine::Vec3 _locationExtents;
};

}  // namespace ai
