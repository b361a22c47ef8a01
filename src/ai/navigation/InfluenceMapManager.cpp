/*
 * Queues requests for influence maps and works off at most one per Update, in the order in which
 * they came. A request is shared by the caller, the queue and _requestsMapping, which finds the
 * latest one by the address of its path. Serving runs in fixed steps on the bot's own graph: place
 * the points, test the edges, rate the points, take the maxima, then choose the path. Each step
 * reads what the one before it wrote into the graph.
 */
#include "ai/navigation/InfluenceMapManager.h"

#include "ai/agents/AIAgent.h"
#include "ai/agents/AIUtils.h"
#include "ai/navigation/InfluenceMapChoice.h"
#include "ai/navigation/InfluenceMapPlacement.h"
#include "ai/navigation/InfluenceMapRatings.h"
#include "ai/navigation/MapAuthoring.h"
#include "core/config/ConfigVar.h"
#include "core/utils/PerformanceCounter.h"
#include "engine/base/Numeric.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"

namespace ai {

using engine::Entity;
using RequestState = InfluenceMapRequest::RequestState;

static const engine::Logger kLog = engine::Logger::Get("InfluenceMapManager");

// --- Requests

std::shared_ptr<InfluenceMapRequest> InfluenceMapManager::CalculateInfluenceMap(
    AIAgent& aiAgent, InfluenceMapPath& influenceMapPath, std::vector<InfluenceMapMarker> additionalMarkers,
    InfluenceMapPointType pointType, engine::Vec3 position, engine::Vec3 lookDirection, float coverMinHeight,
    bool allowDoorOpening, bool ignoreGuardArea, engine::Vec3 focusPoint) {
  // The address of the path is the key, so a caller has to keep using the same path object to find
  // its earlier request again.
  std::shared_ptr<InfluenceMapRequest>& latest = _requestsMapping[&influenceMapPath];
  // While a request is unfinished, the caller gets it back unchanged, and the arguments of the new
  // call are dropped.
  if (latest && !latest->IsCompleted()) return latest;
  latest = std::make_shared<InfluenceMapRequest>();
  // The agent and the path are kept as plain pointers. Both have to outlive the request until it
  // is served, because Serve reads the agent and has the path written.
  latest->AiAgent = &aiAgent;
  latest->InfluenceMapPath = &influenceMapPath;
  latest->AdditionalMarkers = std::move(additionalMarkers);
  latest->PointType = pointType;
  latest->Position = position;
  latest->LookDirection = lookDirection;
  latest->CoverMinHeight = coverMinHeight;
  latest->AllowDoorOpening = allowDoorOpening;
  latest->IgnoreGuardArea = ignoreGuardArea;
  latest->FocusPoint = focusPoint;
  latest->TickRequested = aiAgent.DataSource.Tick();
  _requestQueue.push_back(latest);
  return latest;
}

void InfluenceMapManager::AbortCalculation(const InfluenceMapPath& influenceMapPath) {
  const auto found = _requestsMapping.find(&influenceMapPath);
  // This only marks the request. It stays in the queue until Update takes it out.
  if (found != _requestsMapping.end()) found->second->SetState(RequestState::Aborted);
}

void InfluenceMapManager::Update() {
  if (_requestQueue.empty()) return;
  // The local pointer keeps the request alive while it is served, even if the caller has let go of
  // it.
  const std::shared_ptr<InfluenceMapRequest> request = std::move(_requestQueue.front());
  _requestQueue.pop_front();
  // An aborted request uses up this call without any calculation. A served one stays in
  // _requestsMapping until a new request for the same path replaces it.
  if (request->State != RequestState::Aborted) return Serve(*request);
  // A newer request may have been made for the path by now, which AbortCalculation has to find.
  const auto latest = _requestsMapping.find(request->InfluenceMapPath);
  if (latest != _requestsMapping.end() && latest->second == request) _requestsMapping.erase(latest);
}

// --- Graphs

void InfluenceMapManager::AddInfluenceMapForEntity(Entity entity,
                                                   const items::InfluenceMapConfiguration& configuration) {
  // The graph copies the configuration when it is built. A changed configuration takes effect only
  // after the entity's map has been removed and added again.
  _influenceMaps.try_emplace(entity, configuration);
}

void InfluenceMapManager::RemoveInfluenceMapForEntity(Entity entity) {
  // Requests of this entity that are still queued aren't removed. They end with the state Error
  // when their turn comes.
  _influenceMaps.erase(entity);
}

void InfluenceMapManager::Serve(InfluenceMapRequest& request) {
  const AIAgent& agent = *request.AiAgent;
  const auto found = _influenceMaps.find(agent.Entity);
  // Without a graph the path is left as it was, so the state is the only sign of the failure.
  if (found == _influenceMaps.end()) {
    kLog.Error("Can't find influence map for AI {Entity}", agent.Entity.index);
    return request.SetState(RequestState::Error);
  }
  const engine::Stopwatch stopwatch;
  InfluenceMapGraph& graph = found->second;
  engine::World& world = agent.DataSource.World();
  const engine::CollisionWorld& collisionWorld = agent.DataSource.CollisionWorld();
  const auto* map = world.Single<MapNavMesh>();
  const engine::NavMesh* navmesh = map ? map->Mesh.get() : nullptr;
  // Has to run before the edge test, which needs the new positions and the ground of both ends.
  InfluenceMapUpdatePositionJob{
      .CollisionWorld = collisionWorld,
      .AreasBuffer = request.IgnoreGuardArea ? nullptr : world.Get<AreaBoxesList>(agent.GuardAreaEntity),
      .Navmesh = navmesh,
      .Position = request.Position}
      .Execute(graph);
  // Has to run before the rating, which skips points that aren't connected to the centre.
  InfluenceMapUpdateEdgesJob{.World = world,
                             .CollisionWorld = collisionWorld,
                             .Navmesh = navmesh,
                             .AllowDoorsOpening = request.AllowDoorOpening}
      .Execute(graph);
  Rate(request, graph);
  if (auto* controller = world.Get<AIControllerComponent>(agent.Entity))
    controller->LastInfluenceMapTick = agent.DataSource.Tick();
  // With the type Undefined the graph is placed and rated, but the path stays untouched.
  if (request.PointType != InfluenceMapPointType::Undefined)
    FindInfluenceMapPath(graph, request.PointType, *request.InfluenceMapPath);
  _influenceMapPerformance.push_back(static_cast<float>(stopwatch.Milliseconds()));
  // The state changes last, so that the path is already written when the request becomes Ready.
  request.SetState(RequestState::Ready);
}

void InfluenceMapManager::Rate(const InfluenceMapRequest& request, InfluenceMapGraph& graph) {
  const AIAgent& agent = *request.AiAgent;
  std::vector<InfluenceMapMarker> markers;
  // A marker is left out from its expiry tick on: with TickExpired 100 it still counts in tick 99,
  // but not in tick 100.
  for (const auto& [entity, marker] : agent.InfluenceMapMarkers)
    if (marker.TickExpired > agent.DataSource.Tick()) markers.push_back(marker);
  // The request's own markers are taken without an expiry test. They come last, which matters
  // because the last marker sets ThreatRangeRating.
  markers.insert(markers.end(), request.AdditionalMarkers.begin(), request.AdditionalMarkers.end());
  const AICharacterInfo& character = agent.CharacterInfo;
  // The owner's values come from the character as it is now, not from request.Position. Distances
  // are therefore measured from the bot even when the graph is placed somewhere else.
  InfluenceMapUpdateInfoJob{.World = agent.DataSource.World(),
                            .CollisionWorld = agent.DataSource.CollisionWorld(),
                            .CasterEntity = agent.CharacterEntity,
                            .InfluenceMarkers = std::move(markers),
                            .OwnerPosition = character.Position,
                            .OwnerRotation = character.Rotation,
                            .OwnerLookDirection = request.LookDirection,
                            .OwnerEyePosition = character.EyePosition,
                            .OwnerBarrelPoint = character.BarrelPoint,
                            .IsOwnerCrouching = character.IsCrouching(),
                            .FocusPoint = request.FocusPoint,
                            .PiercingPower = character.WeaponPiercingPower,
                            .VisionDistance = engine::MinFirst(agent.CurrentStateSettings().VisionSettings.Distance,
                                                               agent.VisionMaxDistance()),
                            .ShotPreferredDistance = agent.WeaponInfo.PreferredAttackDistance(),
                            .ShotMaxDistance = agent.WeaponInfo.MaxRangeAttackDistance(),
                            .GunPointsCount = AIUtils::GunPointsAmount->IntValue(),
                            .GunPointsRadius = AIUtils::GunPointsRange->FloatValue(),
                            .CoverMinHeight = request.CoverMinHeight,
                            .AllowDoorsOpening = agent.Settings.AllowDoorsOpening}
      .Execute(graph);
  // Needs the finished ratings of this request, as it collects their maxima over the usable
  // points.
  graph.CalculateNormalizationInfo();
}

void InfluenceMapManager::RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) {
  counter.RecordValues(_influenceMapPerformance, deltaTime);
  // Clearing makes each duration count in one report only. Requests that were aborted or had no
  // graph add no duration.
  _influenceMapPerformance.clear();
}

}  // namespace ai
