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

// Looks for the ways that NavmeshManager is asked for. Searches are spread over many ticks: each has a few steps a
// tick, and only some run at a time.
class NavmeshQuerySystemBase final : public engine::System {
 public:
  ENGINE_TYPE(NavmeshQuerySystemBase)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // The path gets its answer in one of the next ticks, unless it is released before.
  void RequestPath(std::shared_ptr<NavmeshPath> path);
  // At once. A way that is too long for that leaves the path as it is, Queued and without corners.
  void CalculatePath(NavmeshPath& path);
  // Drops what was asked for and is no longer wanted.
  void ForgetReleasedPaths();

 private:
  static constexpr int32_t kMaxInstantSearchUpdates = 16;

  struct QuerySlot {
    std::shared_ptr<const engine::NavMesh> Mesh;  // that the query searches
    std::unique_ptr<engine::PathSearch> Query;
    engine::Vec3 From, To;                 // on the mesh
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
