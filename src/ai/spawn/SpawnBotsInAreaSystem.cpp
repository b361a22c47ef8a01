/*
 * Turns queued requests for bots in an area into one spawn event per bot. The handler set up in
 * InjectFrom only stores a request; OnUpdate drains the queue, and Spawn resolves the spawn point,
 * its guard area and, if asked for, the player. FindPlaces supplies candidate positions once per
 * request, and Spawn deals them out so that bots keep apart while room lasts. The config variables
 * must be registered before a request is handled, since FindPlaces reads them through static
 * pointers.
 */
#include "ai/spawn/SpawnBotsInAreaSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "ai/navigation/AreaManager.h"
#include "ai/navigation/NavmeshManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"
#include "net/world/TransformUtils.h"

namespace ai {

using engine::Entity;
using engine::Vec3;

static const engine::Logger kLog = engine::Logger::Get("SpawnBotsInAreaSystem");
static core::ConfigVar* _maxPointsInArea;
static core::ConfigVar* _extents;
static core::ConfigVar* _extentsHeight;

void SpawnBotsInAreaSystem::Describe(engine::TypeBuilder<SpawnBotsInAreaSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
// Placed ahead of AiCharacterSpawnSystem, so that the events are out before that system updates.
void SpawnBotsInAreaSystem::Place(engine::SystemPlace& p) {
  p.In("AiInitializationSystemGroup")
      .After("AiSpawnPointUpdateSystem")
      .Before("AiCharacterSpawnSystem")
      .On(engine::WorldKind::Server)
      .NeedsServices();
}

void SpawnBotsInAreaSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  constexpr const char* kExtents = "Specify how far we should check to map random point onto the nave mesh";
  vars.RegisterConfigVar(_maxPointsInArea,
                         {"battle.spawn_system.max_points_in_area", "100",
                          "Specify how many points generate inside area for spawn position randomization"});
  vars.RegisterConfigVar(_extents, {"battle.spawn_system.extents_for_nav_mesh_mapping", "5.0", kExtents});
  vars.RegisterConfigVar(_extentsHeight, {"battle.spawn_system.extents_for_nav_mesh_mapping_height", "2.5", kExtents});
}

// Services fetched with TryGet may be null, and Spawn then drops requests without a log entry.
// Unsubscribing first keeps a repeated injection from leaving two handlers, which would queue each
// request twice.
void SpawnBotsInAreaSystem::InjectFrom(engine::Scope& scope) {
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
  _areaManager = scope.TryGet<AreaManager>();
  _navmeshManager = scope.TryGet<NavmeshManager>();
  _battleSession = scope.TryGet<battle::BattleSession>();
  _sceneObjectManager = scope.TryGet<battle::ISceneObjectManager>();
  scope.Get(_eventManager);
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<SpawnBotsInAreaEventArgs>(
      [this](const SpawnBotsInAreaEventArgs& event) { _requests.push_back(event.Request); }, this);
}

// The handler captures this, so it must not outlive the system.
void SpawnBotsInAreaSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void SpawnBotsInAreaSystem::OnUpdate() {
  // The queue is emptied before the loop, so a request raised while events are published waits for
  // the next update and cannot disturb the iteration.
  for (const SpawnBotsInAreaRequest& request : std::exchange(_requests, {})) Spawn(request);
}

void SpawnBotsInAreaSystem::Spawn(const SpawnBotsInAreaRequest& request) {
  if (!_areaManager || !_navmeshManager || !_battleSession || !_sceneObjectManager) return;
  const engine::World& world = GetWorld();
  const core::UniqueId& pointId = request.BotSpawnPointSceneObjectId;
  const auto* spawnPoint = world.Get<battle::AIPlayerSpawnPoint>(_sceneObjectManager->FindBotSpawnPoint(pointId));
  if (!spawnPoint) return kLog.Error("Can't find spawn point (SpawnPointId={SpawnPointId})", pointId);
  if (!spawnPoint->GuardAreaEntity)
    return kLog.Error("Can't find guard area for spawn point (SpawnPointId={SpawnPointId})", pointId);

  Entity player;
  // Without NearPlayer or a player id the entity stays empty, which later means no distance limits
  // and a random yaw. The place check comes before PoseOf is used here and in FindPlaces.
  if (request.NearPlayer && request.PlayerId != -1) {
    player = _battleSession->GetPlayerEntity(request.PlayerId);
    if (!net::TransformUtils::HasPlace(world, player))
      return kLog.Error("Can't find Entity for player (PlayerId={PlayerId})", request.PlayerId);
  }
  const std::vector<Vec3> places = FindPlaces(request, spawnPoint->GuardAreaEntity, player);
  if (places.empty()) return;
  std::vector<Vec3> freePlaces;
  // A count of 0 or less still gives one bot.
  for (int32_t i = 0; i < std::max(request.Count, 1); ++i) {
    constexpr float kDegrees = 57.29578f;
    if (freePlaces.empty()) freePlaces = places;
    const Vec3 place = freePlaces[_random.NextIndex(static_cast<uint32_t>(freePlaces.size()))];
    constexpr float kRoomForOne = 1;
    // Drops the chosen point itself (distance 0) and its close neighbours. With points at 0, 0.6
    // and 1.5 on a line, choosing 0 leaves only 1.5 for the second bot; the third finds the list
    // empty and starts again from all three.
    std::erase_if(freePlaces, [&](Vec3 other) { return engine::Distance(other, place) < kRoomForOne; });
    float yaw = _random.NextFloat() * 360;
    if (player) {
      // Turns the bot towards the player, with yaw 0 along +z: a player 3 units away along +x
      // gives atan2(3, 0), or 90 degrees.
      const Vec3 way = engine::PoseOf(world, player).position - place;
      yaw = std::atan2(way.x, way.z) * kDegrees;
    }
    SpawnBotEventArgs event;
    event.BotSpawnPointId = pointId;
    event.BotPresetId = request.BotPresetId;
    event.OverrideAiSettingsId = request.OverrideAiSettingsId;
    event.OverrideBotAccountLevel = -1;
    event.OverridePosition = core::ToVector3Data(place);
    event.OverrideRotation = core::Vector3Data{0, yaw, 0};
    event.IgnoreGuardAreaFromSpawnPoint = request.IgnoreGuardAreaFromSpawnPoint;
    _eventManager->Publish(std::move(event));
  }
}

std::vector<Vec3> SpawnBotsInAreaSystem::FindPlaces(const SpawnBotsInAreaRequest& request, Entity area,
                                                    Entity player) const {
  const core::UniqueId& pointId = request.BotSpawnPointSceneObjectId;
  const int32_t count = _maxPointsInArea->IntValue();
  std::vector<Vec3> places;
  if (player) {
    if (!_areaManager->TryGetRandomPointsInsideAreaWithRestrictions(
            area, places, count, engine::PoseOf(GetWorld(), player).position,
            {request.MinDistanceToPlayer, request.MaxDistanceToPlayer}, true)) {
      kLog.Error("Can't genereate points inside guard area of spawn point (SpawnPointId={SpawnPointId})", pointId);
      return {};
    }
  } else if (!_areaManager->TryGetRandomPointsInsideArea(area, places, count, true)) {
    kLog.Error("Can't get random point inside guard area for spawn point (SpawnPointId={SpawnPointId})", pointId);
    return {};
  }
  // Points stay as the area gave them when ground is not asked for or the navmesh cannot map.
  if (places.empty() || !request.SpawnOnGround || !_navmeshManager->CanMapPoints()) return places;
  // The first variable serves both horizontal axes; the defaults give {5, 2.5, 5}.
  const Vec3 extents{_extents->FloatValue(), _extentsHeight->FloatValue(), _extents->FloatValue()};
  std::vector<Vec3> onGround;
  // A failed mapping only warns: whatever was mapped is still returned, and if that is nothing,
  // Spawn publishes no event.
  if (!_navmeshManager->TryMapPointsOntoNavMesh(places, extents, onGround))
    kLog.Warn("Can't map generated points onto the nav mesh.");
  return onGround;
}

}  // namespace ai
