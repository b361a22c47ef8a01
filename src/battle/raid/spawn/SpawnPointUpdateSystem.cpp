/*
 * Gives a spawn point to each connection that carries a SpawnPointRequest. An update first records
 * where the living characters stand, then handles the requests one by one: it finds the player,
 * looks for a map preset that the player's items unlock, scores all known points and picks at
 * random among those with the lowest weight. The result goes to the connection through the command
 * buffer. The usage counts in _weights outlive the update, so later requests are steered to points
 * that were used less.
 */
#include "battle/raid/spawn/SpawnPointUpdateSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/client/loading/SceneManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "core/config/ConfigVarManager.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using engine::Vec3;
using OverrideData = meta::MapSettingsData::SpawnPointPresetData;

namespace {

const engine::Logger kLog = engine::Logger::Get("SpawnPointUpdateSystem");

// RegisterConfigVars must run before the first request is scored, because CalculateWeight
// dereferences these without a check.
core::ConfigVar* _safetyRange;
core::ConfigVar* _safetyHeight;
core::ConfigVar* _usageWeight;

constexpr float kWeightTolerance = 0.001f;
// Finite on purpose of the arithmetic: the difference of two excluded weights is 0, where infinity
// would give NaN. So if every point is excluded, they all tie in GetRandomSpawnPoint and one of
// them is still chosen.
constexpr float kExcluded = std::numeric_limits<float>::max();

}  // namespace

void SpawnPointUpdateSystem::Describe(engine::TypeBuilder<SpawnPointUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void SpawnPointUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Server).NeedsServices();
  p.After("ExitZoneInitializationServerSystem");
}

void SpawnPointUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_safetyRange, {"battle.spawn_system.spawn_safety_range", "40",
                                        "Defines the distance between spawn point and threat that safe to spawn"});
  vars.RegisterConfigVar(_safetyHeight, {"battle.spawn_system.spawn_safety_height", "4",
                                         "Defines the height between spawn point and threat that safe to spawn"});
  vars.RegisterConfigVar(_usageWeight, {"battle.spawn_system.spawn_point_usage_weight", "100000",
                                        "Defines the weight multiplier of one usage of spawn point"});
}

void SpawnPointUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _mapSettings);
  // Optional, unlike the two services above. Without it the map name stays empty in
  // TryGetSpawnPointOverrideData.
  _sceneManager = scope.TryGet<SceneManager>();
}

void SpawnPointUpdateSystem::OnCreate() {
  _requests = NewQuery().All<SpawnPointRequest>();
  _spawnPoints = NewQuery().All<SpawnPoint>();
  _livingCharacters = NewQuery().All<CharacterBase>().None<IsDeadState>();
}

void SpawnPointUpdateSystem::OnUpdate() {
  if (_requests.IsEmpty()) return;
  // The threats are gathered once, before any assignment, so a point given out in this update
  // doesn't show up as a threat to the next request. Its raised UsageCount keeps the players apart
  // instead.
  _threats.clear();
  Each(_livingCharacters, [this](Entity character) { _threats.push_back(PoseOf(GetWorld(), character).position); });
  Each(_requests, [this](Entity connection) { AssignSpawnPoint(connection); });
}

void SpawnPointUpdateSystem::AssignSpawnPoint(Entity connection) {
  const int32_t playerId = _battleSession->FindPlayerIdByConnection(connection);
  const BattleSession::Player* player = _battleSession->FindPlayer(playerId);
  // Both error paths return before the request is removed, so a request that stays on the
  // connection is tried again in the next update.
  if (!player) return kLog.Error("No account for player (playerId={playerId})", playerId);
  if (!player->AccountItem) return kLog.Error("Can't create account item (playerId={playerId})", playerId);
  const SpawnPointLink link =
      GetRandomSpawnPoint(player->Account.GetLevel(), TryGetSpawnPointOverrideData(player->GatherItems()));
  // Without this removal the connection would match _requests again and get another point. The
  // changes are recorded in the command buffer because the query is still being iterated.
  Commands().Remove<SpawnPointRequest>(connection);
  Commands().Add(connection, link);
  Commands().Add(connection, SpawnPointAssignedTag());
  kLog.Info("Assigned spawn point for player (playerId={playerId}; position={position}; entity={connectionEntity})",
            playerId, link.Position, connection);
}

const OverrideData* SpawnPointUpdateSystem::TryGetSpawnPointOverrideData(
    std::span<items::Item* const> playerItems) const {
  const Scene* scene = _sceneManager ? _sceneManager->CurrentScene() : nullptr;
  const std::string mapName = scene ? scene->Name : std::string();
  const meta::MapSettingsData* settings = _mapSettings->TryGetDataByMapName(mapName);
  if (!settings) {
    kLog.Warn("No settings for map (battleSessionMapName={battleSessionMapName})", mapName);
    return nullptr;
  }
  // The order of the presets matters: the first one whose requirement fits the items wins, and a
  // preset without a requirement is skipped. The returned pointer refers into the map settings, so
  // the caller doesn't own it.
  for (const OverrideData& data : settings->SpawnPointOverrides)
    if (data.UnlockRequirement && data.UnlockRequirement->IsCompatible(playerItems, items::FilterPolicy::WithAny))
      return &data;
  return nullptr;
}

SpawnPointLink SpawnPointUpdateSystem::GetRandomSpawnPoint(int32_t accountLevel, const OverrideData* overrideData) {
  // Built once and then kept, since the entries hold the usage counts; clearing the list would
  // forget them.
  if (_weights.empty()) Each(_spawnPoints, [this](Entity point) { _weights.push_back({point}); });
  if (_weights.empty()) return {{}, {}, engine::Quat::Euler(0, 0, 0)};

  float lowest = kExcluded;
  // Weights can't be reused between requests: level, preset and usage counts may differ for each.
  for (SpawnPointWeight& point : _weights) {
    point.Weight = CalculateWeight(point, accountLevel, overrideData);
    lowest = std::min(lowest, point.Weight);
    kLog.Debug("GetLowestWeight: Current spawn point weight (spawn={Spawn}; weight={Weight})", point.SpawnPoint,
               point.Weight);
  }
  kLog.Debug("Safest spawn point weight: {Weight}", lowest);
  std::vector<SpawnPointWeight*> candidates;
  // The lowest weight belongs to one of the points, so at least that point becomes a candidate and
  // the index below has something to pick from.
  for (SpawnPointWeight& point : _weights)
    if (std::abs(point.Weight - lowest) <= kWeightTolerance) candidates.push_back(&point);
  SpawnPointWeight& chosen = *candidates[core::RandomUtils::Next(static_cast<int32_t>(candidates.size()))];
  ++chosen.UsageCount;
  const engine::Pose pose = PoseOf(GetWorld(), chosen.SpawnPoint);
  return {chosen.SpawnPoint, pose.position, pose.rotation};
}

// Returns how bad the point is for the player: other players who are near, above all at the same height, and earlier
// uses of the point add to it.
float SpawnPointUpdateSystem::CalculateWeight(const SpawnPointWeight& point, int32_t accountLevel,
                                              const OverrideData* overrideData) const {
  const SpawnPoint& data = *GetWorld().Get<SpawnPoint>(point.SpawnPoint);
  // A preset replaces the level limits altogether: only its listed ids count. Without one the
  // limits are inclusive, so 5 to 10 admits levels 5 and 10, and a negative limit is ignored.
  if (overrideData) {
    if (std::ranges::count(overrideData->SpawnPointIds, data.SpawnPointId) == 0) return kExcluded;
  } else if ((data.MinLevelRequirements >= 0 && data.MinLevelRequirements > accountLevel) ||
             (data.MaxLevelRequirements >= 0 && data.MaxLevelRequirements < accountLevel)) {
    return kExcluded;
  }
  const Vec3 position = PoseOf(GetWorld(), point.SpawnPoint).position;
  const float heightThreshold = _safetyHeight->FloatValue();
  const float distanceThresholdSq = _safetyRange->FloatValue() * _safetyRange->FloatValue();
  // At the default settings one use costs 100000, while a single threat adds at most 4 / 1 * 1600
  // / 1 = 6400. An unused point thus beats a used one unless about 16 threats stand right on it.
  float weight = static_cast<float>(point.UsageCount) * _usageWeight->FloatValue();
  for (const Vec3& threat : _threats) {
    // The lower bound of 1 here and below prevents a division by zero and caps what one threat can
    // add.
    const float height = std::max(std::abs(position.y - threat.y), 1.0f);
    const float distanceSq = std::max(LengthSquared(position - threat), 1.0f);
    // A threat beyond either threshold adds nothing. With the defaults, range 40 and height 4, a
    // threat at the same height and 20 away adds 4 / 1 * (1600 / 400) = 16; at the same distance
    // but 2 higher it adds 8.
    if (height <= heightThreshold && distanceSq <= distanceThresholdSq)
      weight += heightThreshold / height * (distanceThresholdSq / distanceSq);
  }
  return weight;
}

}  // namespace battle
