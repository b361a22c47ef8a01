/*
 * Leads the local player along a drawn route to one enabled waypoint and publishes an event when
 * that target appears, moves or ends. Each update either carries on the current route or chooses a
 * target. A path is requested in one update and collected in a later one, then refined and handed
 * to the drawer. _navmeshPath holds the single request under way, and _active carries the player,
 * the target, the raw corners and the tick of the last rebuild between updates. RegisterConfigVars
 * and InjectFrom have to run before the first update, because the config variables and injected
 * pointers are used unchecked.
 */
#include "ui/guidance/HighlightWaypointUpdateSystem.h"

#include <cmath>
#include <numbers>

#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavmeshManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/zones/Highlights.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"
#include "ui/guidance/HighlightAttentionMarkerUpdateSystem.h"
#include "ui/guidance/NavMeshPathRefiner.h"
#include "ui/guidance/WaypointDrawer.h"

namespace ui {

using battle::HighlightWaypoint;
using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("HighlightWaypointUpdateSystem");

constexpr std::string_view kDrawerAddress = "Gameplay/WaypointDrawer";
// Despite the name this is an interval in seconds: the shortest wait between two rebuilds of the
// route.
constexpr float kMinRebuildFrequency = 0.1f;

core::ConfigVar* _refineDistance;
core::ConfigVar* _samplingStep;
core::ConfigVar* _endPointTolerance;
core::ConfigVar* _endPointToleranceRange;

// Keeps zero and negative settings away from the refiner, which divides by its sampling step.
float PositiveOr(const core::ConfigVar& configVar, float fallback) {
  return configVar.FloatValue() > 0 ? configVar.FloatValue() : fallback;
}

// Returns where a player's way enters the navigation mesh: at the player's place if the mesh is there, or else at the
// next ground that no wall parts from the player. Players fit into gaps of the mesh, as behind machines, and the
// nearest ground may lie on the other side of a wall then.
std::optional<Vec3> FindStart(engine::World& world, Vec3 place) {
  // Twelve rings of sixteen directions make at most 192 probes. The step of 0.5 is exact in
  // binary, so the ring at 6 metres is included.
  constexpr float kReach = 6, kStep = 0.5f;
  constexpr int kDirections = 16;
  constexpr Vec3 kTolerance{0.4f, 2, 0.4f}, kKnee{0, 0.5f, 0};
  const auto* map = world.Single<ai::MapNavMesh>();
  if (!map) return {};
  // Returns the player's own place, not the mesh point near it, so that UpdatePathRequest can tell
  // by comparison whether the player stands on the mesh.
  if (map->Mesh->Nearest(place, kTolerance)) return place;
  // The rings grow outward, so ground close to the player is found before ground farther away.
  for (float distance = kStep; distance <= kReach; distance += kStep) {
    for (int i = 0; i < kDirections; ++i) {
      const float angle = 2 * std::numbers::pi_v<float> / kDirections * static_cast<float>(i);
      const engine::NavPoint ground =
          map->Mesh->Nearest(place + Vec3{std::sin(angle), 0, std::cos(angle)} * distance, kTolerance);
      // The ground point is raised or lowered to the player's height, which keeps the ray level at
      // 0.5 metres above the player's place. Otherwise lower ground would tilt the ray into the
      // floor.
      const Vec3 above{ground.position.x, place.y, ground.position.z};
      engine::CollisionHit hit;
      if (ground && !world.Physics().Collisions().CastRay(place + kKnee, above + kKnee, kGroundRay, hit))
        return ground.position;
    }
  }
  return {};
}

}  // namespace

void WaypointHighlightChangedEventArgs::Describe(engine::TypeBuilder<WaypointHighlightChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void HighlightWaypointUpdateSystem::Describe(engine::TypeBuilder<HighlightWaypointUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void HighlightWaypointUpdateSystem::Place(engine::SystemPlace& p) {
  // UpdateRouteHighlight reads the GlobalGameTime singleton without a null check and relies on
  // this requirement.
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void HighlightWaypointUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_refineDistance, {"tutorial.route_hint_refine_distance", "12.0",
                                           "Define maximum distance at which route will be refined"});
  vars.RegisterConfigVar(_samplingStep, {"tutorial.route_hint_sampling_step", "1.0",
                                         "Define distance step with which route refine is sampling"});
  vars.RegisterConfigVar(_endPointTolerance, {"tutorial.route_end_point_tolerance", "3",
                                              "Define maximum distance between target point and end point of path"});
  vars.RegisterConfigVar(_endPointToleranceRange, {"tutorial.route_end_point_tolerance_range", "15",
                                                   "Define maximum distance of end point of path to check tolerance"});
}

void HighlightWaypointUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager, _navmeshManager);
  const auto& constants = scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  const float frequency = constants.TutorialSettings.WaypointHighlightRebuildFrequency;
  // A setting of 0.05 becomes 0.1. Without the lower bound, a setting of 0 would start a new
  // request as soon as the last one was collected.
  _routeHintRebuildFrequency = frequency >= kMinRebuildFrequency ? frequency : kMinRebuildFrequency;
}

void HighlightWaypointUpdateSystem::OnCreate() {
  // This query also matches the player's own points, so ChooseTarget has to ask _ownWaypoints
  // first.
  _waypoints = NewQuery().All<HighlightWaypoint, engine::Position>();
  _ownWaypoints = NewQuery().All<HighlightWaypoint, engine::Position, UserSelectedHighlightPosition>();
}

void HighlightWaypointUpdateSystem::OnDestroy() {
  ForgetPathRequest();
  engine::ReleaseInstance(_drawerObject);
}

void HighlightWaypointUpdateSystem::OnUpdate() {
  if (!GetWorld().Exists(_active.OriginEntity)) {
    // The former player entity is gone, so its route and any request made from its place are
    // dropped before a new entity is looked up. While none is found, the lookup is repeated in
    // each update.
    if (_active.OriginEntity) ClearRoute();
    _active.OriginEntity = _battleSession->GetPlayerEntity(_battleSession->GetLocalPlayerId());
    return;
  }
  // A lost target is replaced within the same update, before TellOfTarget compares places. A
  // switch from one target to another thus gives one event with the new place, not an end followed
  // by a start.
  if (!UpdateRouteHighlight()) ChooseTarget();
  TellOfTarget();
}

Entity HighlightWaypointUpdateSystem::FindFirst(const engine::EntityQuery& waypoints) const {
  Entity target;
  Each(waypoints, [&](Entity entity) {
    if (!target && GetWorld().Get<HighlightWaypoint>(entity)->Enabled) target = entity;
  });
  return target;
}

// Runs in each update until the drawer is loaded, since UpdateRouteHighlight returns false without
// it. These repeated calls are also what polls the load in LoadDrawer.
void HighlightWaypointUpdateSystem::ChooseTarget() {
  Entity target = FindFirst(_ownWaypoints);
  if (!target) target = FindFirst(_waypoints);
  if (!target) return;
  _active.DestinationEntity = target;
  _active.DestinationLocalOffset = GetWorld().Get<HighlightWaypoint>(target)->LocalOffset;
  _active.RebuildLastTick = 0;
  LoadDrawer();
}

void HighlightWaypointUpdateSystem::TellOfTarget() {
  const std::optional<Vec3> place = IsHighlighted() ? std::optional(GetDestination()) : std::nullopt;
  const std::optional<Vec3> former = std::exchange(_toldPlace, place);
  // If place is empty here, former must hold a value, since the two differ. The closing event
  // therefore carries the last place that was told.
  if (place != former)
    _eventManager->Publish(WaypointHighlightChangedEventArgs(place.has_value(), place ? *place : *former));
}

// --- Route

bool HighlightWaypointUpdateSystem::UpdateRouteHighlight() {
  if (!_waypointDrawer) return false;
  if (!IsHighlighted()) {
    _active.DestinationEntity = {};
    ClearRoute();
    return false;
  }
  const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
  // Covers both a request that is still running and one collected just now, so a second request
  // never starts beside the first.
  if (UpdatePathRequest(time.Tick)) return true;
  const uint32_t last = _active.RebuildLastTick;
  // The wait counts from the tick at which the last path was collected, not from its request. Tick
  // 0 skips the wait.
  if (last != 0 && time.DurationSinceTick(last) < _routeHintRebuildFrequency) return true;
  if (const auto start = FindStart(GetWorld(), engine::PoseOf(GetWorld(), _active.OriginEntity).position)) {
    _navmeshPath = _navmeshManager->RequestNavmeshPath(*start, GetDestination());
  } else {
    // Recording the tick delays the next search by the full interval, so the many probes of
    // FindStart don't run in each update. The empty corners make ShowRoute hide the old route.
    _active.RebuildLastTick = time.Tick;
    _active.Corners.clear();
    ShowRoute();
  }
  return true;
}

bool HighlightWaypointUpdateSystem::IsHighlighted() const {
  const auto* waypoint = GetWorld().Get<HighlightWaypoint>(_active.DestinationEntity);
  if (!waypoint || !waypoint->Enabled) return false;
  // When the player sets a point while a quest's waypoint is the target, own differs from it. The
  // target then counts as ended, and ChooseTarget takes the player's point.
  const Entity own = FindFirst(_ownWaypoints);
  return !own || own == _active.DestinationEntity;
}

bool HighlightWaypointUpdateSystem::UpdatePathRequest(uint32_t tick) {
  if (!_navmeshPath) return false;
  if (!_navmeshPath->IsCompleted()) return true;
  // The member is emptied first, so that ForgetPathRequest can't release the same path again.
  const auto path = std::exchange(_navmeshPath, nullptr);
  _active.RebuildLastTick = tick;
  _active.Corners.clear();
  if (path->State == ai::NavmeshPath::RequestState::Ready && path->IsValid()) {
    _active.Corners = path->Corners;
    const Vec3 place = engine::PoseOf(GetWorld(), _active.OriginEntity).position;
    // The player may have walked on since the request, so the start is looked up anew. With
    // corners A, B and the player at P, the result is P, B on the mesh, but P, A, B off it, which
    // keeps the way around the wall through A.
    if (FindStart(GetWorld(), place) != place) _active.Corners.insert(_active.Corners.begin(), place);
    _active.Corners.front() = place;
  }
  path->Release();
  ShowRoute();
  return true;
}

// Draws the route. Hides a route that ends near the player but far from the target, which would only mislead.
void HighlightWaypointUpdateSystem::ShowRoute() {
  if (_active.Corners.empty()) return _waypointDrawer->SetPoints({});
  const Vec3 end = _active.Corners.back();
  // With the defaults of 15 and 3, a route that ends 10 metres from the player and 5 from the
  // target is hidden. One that ends 20 metres from the player is shown, as it still leads a good
  // part of the way.
  if (engine::Distance(end, _active.Corners.front()) < _endPointToleranceRange->FloatValue() &&
      engine::Distance(end, GetDestination()) > _endPointTolerance->FloatValue())
    return _waypointDrawer->SetPoints({});
  const NavMeshPathRefiner refiner{.CollisionWorld = GetWorld().Physics().Collisions(),
                                   .RefineMaxDistance = PositiveOr(*_refineDistance, 12),
                                   .SamplingStep = PositiveOr(*_samplingStep, 1)};
  // Only the drawer gets the refined points; _active.Corners keeps the coarse path.
  _waypointDrawer->SetPoints(refiner.Execute(_active.Corners));
}

void HighlightWaypointUpdateSystem::ClearRoute() {
  // The drawer may still be loading when the player entity vanishes, hence the check.
  if (WaypointDrawer* drawer = _waypointDrawer.Get()) drawer->Clear();
  _active.RebuildLastTick = 0;
  ForgetPathRequest();  // the requested path leads to the former target
}

void HighlightWaypointUpdateSystem::ForgetPathRequest() {
  if (const auto path = std::exchange(_navmeshPath, nullptr)) path->Release();
}

void HighlightWaypointUpdateSystem::LoadDrawer() {
  if (!_drawerLoad) _drawerLoad = engine::InstantiateAsync(kDrawerAddress);
  if (_waypointDrawer || !_drawerLoad->IsDone()) return;
  _drawerObject = _drawerLoad->Result().object;
  if (_drawerObject) _waypointDrawer = _drawerObject->Find<WaypointDrawer>();
  if (_waypointDrawer) return;
  kLog.Error("Failed to load {Path}", kDrawerAddress);
  // Without this, the next update would come here again and log the same error.
  SetEnabled(false);
}

Vec3 HighlightWaypointUpdateSystem::GetDestination() const {
  // The offset is added along the world's axes; the target's rotation doesn't turn it.
  return engine::PoseOf(GetWorld(), _active.DestinationEntity).position + _active.DestinationLocalOffset;
}

}  // namespace ui
