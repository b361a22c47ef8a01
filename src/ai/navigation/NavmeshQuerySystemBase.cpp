/*
 * Runs path searches over several updates, with a fixed number of slots that each hold one search.
 * RequestPath queues a path; OnUpdate moves queued paths into free slots, advances every taken
 * slot, and writes corners and state into the finished paths. A slot index is either in
 * _availableSlots or in _takenSlots. CalculatePath bypasses the queue with a slot of its own. The
 * config variables have to be registered before the system is created.
 */
#include "ai/navigation/NavmeshQuerySystemBase.h"

#include "ai/navigation/MapAuthoring.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::PathSearch;
using RequestState = NavmeshPath::RequestState;

namespace {

const engine::Logger kLog = engine::Logger::Get("NavmeshQuerySystemBase");

constexpr size_t kClientQueries = 1;
constexpr size_t kServerQueries = 6;
constexpr int32_t kMaxSearches = 3;  // for one path

core::ConfigVar* _maxPathSizeVar;
core::ConfigVar* _clientMaxIterations;
core::ConfigVar* _serverMaxIterations;
core::ConfigVar* _locationTolerance;

}  // namespace

void NavmeshQuerySystemBase::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxPathSizeVar, {"navmesh.max_path_size", "32", "Max corners per path"});
  vars.RegisterConfigVar(_clientMaxIterations, {"navmesh.client_max_iterations", "192",
                                                "Max iterations per update of path calculation for client"});
  vars.RegisterConfigVar(_serverMaxIterations, {"navmesh.server_max_iterations", "384",
                                                "Max iterations per update of path calculation for server"});
  vars.RegisterConfigVar(_locationTolerance, {"navmesh.location_tolerance", "4",
                                              "Distance to nearest point on NavMesh to consider path valid"});
}

void NavmeshQuerySystemBase::Describe(engine::TypeBuilder<NavmeshQuerySystemBase>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter).Mark(net::kPerformanceMeter);
}
void NavmeshQuerySystemBase::Place(engine::SystemPlace& p) {
  p.In("BroadphaseBusySystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
}

// Reads the variables once, so later changes of them don't reach a running system.
void NavmeshQuerySystemBase::OnCreate() {
  _maxPathSize = _maxPathSizeVar->IntValue();
  _maxIterations = (GetWorld().HasPresentation() ? _clientMaxIterations : _serverMaxIterations)->IntValue();
  const float tolerance = _locationTolerance->FloatValue();
  // Half sizes of the search box around a requested point. The tolerance applies only sideways:
  // the default of 4 gives a box of 8 by 8 that is 4 high.
  _locationExtents = {tolerance, 2, tolerance};
}

void NavmeshQuerySystemBase::OnStart() {
  // Another start must not list the slots as available twice, or two paths could share one.
  if (!_querySlots.empty()) return;
  _querySlots.resize(GetWorld().HasPresentation() ? kClientQueries : kServerQueries);
  for (size_t i = 0; i < _querySlots.size(); ++i) _availableSlots.push_back(i);
  kLog.Info("Navmesh query system started (SlotsCount={SlotsCount})", _availableSlots.size());
}

void NavmeshQuerySystemBase::RequestPath(std::shared_ptr<NavmeshPath> path) {
  _queryQueue.push_back(std::move(path));
}

// Drops paths whose callers no longer want them, whether waiting or half searched. The manager
// calls this before it reuses path objects.
void NavmeshQuerySystemBase::ForgetReleasedPaths() {
  std::erase_if(_queryQueue, [](const auto& path) { return !path->IsBusy; });
  std::erase_if(_takenSlots, [this](size_t index) {
    QuerySlot& slot = _querySlots[index];
    if (slot.Request->IsBusy) return false;
    slot.Request = nullptr;
    _availableSlots.push_back(index);
    return true;
  });
}

void NavmeshQuerySystemBase::OnUpdate() {
  // Goes first, so that a new search gets its first step in the same update.
  ProcessRequests();
  ProcessQueries();
}

void NavmeshQuerySystemBase::ProcessRequests() {
  // A request that can't begin uses up no slot, so the count also limits how many failing requests
  // one update handles.
  for (size_t i = 0; i < kServerQueries && !_availableSlots.empty() && !_queryQueue.empty(); ++i) {
    const std::shared_ptr<NavmeshPath> path = std::move(_queryQueue.front());
    _queryQueue.pop_front();
    const size_t index = _availableSlots.front();
    // The slot stays at the front of the available ones until a search has begun, so after a
    // failure the next request tries the same slot.
    if (!Begin(_querySlots[index], *path)) {
      path->SetState(RequestState::Error);
      continue;
    }
    _querySlots[index].Request = path;
    _availableSlots.pop_front();
    _takenSlots.push_back(index);
  }
}

void NavmeshQuerySystemBase::ProcessQueries() {
  std::erase_if(_takenSlots, [this](size_t index) {
    QuerySlot& slot = _querySlots[index];
    NavmeshPath& path = *slot.Request;
    switch (Step(slot)) {
      case SearchingResult::Searching:
        return false;
      case SearchingResult::Found:
        path.Corners = _results;
        // The path begins exactly at the requested position, even if that is off the mesh.
        if (path.Corners.size() == 1) path.Corners.insert(path.Corners.begin(), path.SourcePosition);
        // A lone corner has just been moved to second place, so it survives as the end, and the
        // path has the two corners that IsValid asks for.
        path.Corners.front() = path.SourcePosition;
        path.SetState(RequestState::Ready);
        break;
      case SearchingResult::NotProduced:
        path.SetState(RequestState::Error);
        break;
      case SearchingResult::Failed:
        // The first and second failure put the path at the back of the queue, and the third ends
        // it. Until then its state stays Queued, so the caller just keeps waiting.
        if (++path.FailedSearches < kMaxSearches) {
          _queryQueue.push_back(slot.Request);  // searches again from the start
        } else {
          path.SetState(RequestState::Error);
        }
        break;
    }
    slot.Request = nullptr;
    _availableSlots.push_back(index);
    return true;
  });
}

bool NavmeshQuerySystemBase::Begin(QuerySlot& slot, const NavmeshPath& path) {
  const auto* map = GetWorld().Single<MapNavMesh>();
  if (!map) return false;
  // A search is tied to the mesh it was made for. It is reused for later paths and replaced only
  // when the world has another mesh.
  if (slot.Mesh != map->Mesh) {
    slot.Query = std::make_unique<PathSearch>(*map->Mesh);
    slot.Mesh = map->Mesh;
  }
  const int agent = path.NavmeshFilter.AgentTypeId;
  const auto areas = static_cast<int32_t>(path.NavmeshFilter.AreaMask);
  const engine::NavPoint from = slot.Mesh->Nearest(path.SourcePosition, _locationExtents, agent, areas);
  const engine::NavPoint to = slot.Mesh->Nearest(path.TargetPosition, _locationExtents, agent, areas);
  slot.From = from.position;
  slot.To = to.position;
  // If this returns false, the path ends in Error at once, without the repeats that a failed
  // search gets.
  return slot.Query->Begin(from, to, areas);
}

// Each slot gets the full number of iterations: by default, six busy server slots may use 6 * 384
// = 2304 in one update. Corners go into _results, which all slots share, so the caller has to copy
// them before the next step.
NavmeshQuerySystemBase::SearchingResult NavmeshQuerySystemBase::Step(QuerySlot& slot) {
  const PathSearch::State state = slot.Query->Step(_maxIterations);
  if (state == PathSearch::State::Running) return SearchingResult::Searching;
  if (state == PathSearch::State::Failed) return SearchingResult::Failed;
  const bool isProduced = !slot.Query->End().empty() && slot.Query->Corners(slot.From, slot.To, _maxPathSize, _results);
  return isProduced ? SearchingResult::Found : SearchingResult::NotProduced;
}

// Takes one step and then up to kMaxInstantSearchUpdates more within the call. Unlike queued
// paths, a failed search isn't repeated, and the corners are kept as found, without the requested
// position in front. A search that is still running at the end leaves the state at Queued.
void NavmeshQuerySystemBase::CalculatePath(NavmeshPath& path) {
  if (!Begin(_instantSlot, path)) return path.SetState(RequestState::Error);
  SearchingResult result = Step(_instantSlot);
  for (int32_t i = 0; i < kMaxInstantSearchUpdates && result == SearchingResult::Searching; ++i)
    result = Step(_instantSlot);
  if (result == SearchingResult::Searching) return;
  if (result == SearchingResult::Found) path.Corners = _results;
  path.SetState(result == SearchingResult::Found ? RequestState::Ready : RequestState::Error);
}

}  // namespace ai
