/*
 * Spawns raid loot on the server by working through a queue of player ids, at most one per update,
 * with a "nobody" entry first for shared loot. For each entry the group manager picks the loot of
 * grouped points, and the remaining ready points go through the single-point manager. Tags on the
 * point entities carry the state between updates: SpawnedTag takes a point out of all spawning,
 * while WaitingForNewPlayerTag only keeps it from the automatic refill. Loot that may respawn
 * links back to its point, and the cleanup step frees that point shortly after the loot is gone.
 */
#include "battle/raid/loot/DroppedItemSpawnPointSystem.h"

#include <algorithm>

#include "battle/client/loading/SceneManager.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/OriginComponents.h"
#include "items/components/SessionInfoComponent.h"
#include "items/spawn/RandomByCriteriaSettings.h"
#include "meta/session/SessionEvents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("DroppedItemSpawnPointSystem");

core::ConfigVar* _autoRespawn;

}  // namespace

void DroppedItemSpawnPointSystem::Describe(engine::TypeBuilder<DroppedItemSpawnPointSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DroppedItemSpawnPointSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Server).NeedsServices();
  p.After("DroppedItemSpawnHandlerSystem");
}

// Fills the file-wide `_autoRespawn` pointer, which SpawnAtPoint dereferences once it has loot, so
// this has to run before the first spawn.
void DroppedItemSpawnPointSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_autoRespawn,
                         {"items.auto_respawn", "false", "Allow to auto-respawn items on specific spawn points"});
}

void DroppedItemSpawnPointSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
  const core::ILoadableRepositoryManager& repositories = _battleSession->GetLoadableRepositoryManager();
  const auto* sceneManager = scope.TryGet<SceneManager>();
  const Scene* scene = sceneManager ? sceneManager->CurrentScene() : nullptr;
  // The manager holds references to repositories and so can't be reassigned; emplace builds a new
  // one at each injection.
  _spawnPointManager.emplace(repositories);
  _groupManager.InitializeFrom(repositories, scene ? scene->Name : std::string());
  _weightModifiers = GetWeightModifiers(*repositories.GetRepository<items::IRandomByCriteriaSettingsDataRepository>());
  _processedPlayerIds.clear();
  // The queue starts with nobody, so shared loot takes its points before the first player's
  // personal loot is made.
  _readyForBattlePlayerIds = {kNobody};

  // Drops the subscription at the event manager of an earlier injection, while the pointer to it
  // is still held.
  OnDestroy();
  scope.Get(_eventManager);
  _eventManager->Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const meta::ReadyForBattleEventArgs& eventArgs) {
        // Looking in both lists keeps a player who reports ready twice from getting personal loot
        // twice, whether the first report is still queued or already handled.
        if (std::ranges::count(_readyForBattlePlayerIds, eventArgs.PlayerId) == 0 &&
            std::ranges::count(_processedPlayerIds, eventArgs.PlayerId) == 0)
          _readyForBattlePlayerIds.push_back(eventArgs.PlayerId);
      },
      this);
}

void DroppedItemSpawnPointSystem::OnCreate() {
  _spawnPoints = NewQuery().All<DroppedItemSpawnPoint>();
  // Still contains points that wait for a new player, unlike the next query, so each joining
  // player gets a try at them.
  _readyPoints = NewQuery().All<DroppedItemSpawnPoint>().None<SpawnedTag>();
  _pointsForAutoRespawn = NewQuery().All<DroppedItemSpawnPoint>().None<SpawnedTag, WaitingForNewPlayerTag>();
  _goneLoot = NewQuery().All<SpawnPointLink>().None<DroppedItem>();
}

void DroppedItemSpawnPointSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void DroppedItemSpawnPointSystem::OnUpdate() {
  // The refill is skipped in an update that served a queue entry. It does run when the entry's
  // player or account item was missing, since that returns false too.
  if (!UpdatePerPlayerSpawn()) UpdateAutoRespawn();
  UpdateAutoRespawnCleanup();
}

bool DroppedItemSpawnPointSystem::UpdatePerPlayerSpawn() {
  // While no spawn point exists the queue is left untouched, so nobody loses a turn before the
  // points are there.
  if (_readyForBattlePlayerIds.empty() || _spawnPoints.IsEmpty()) return false;
  const int32_t playerId = _readyForBattlePlayerIds.front();
  _readyForBattlePlayerIds.erase(_readyForBattlePlayerIds.begin());
  // The id counts as processed before the player is looked up, so a failed lookup is logged once
  // and not tried again.
  _processedPlayerIds.push_back(playerId);

  const items::ItemPtr sessionInfo =
      items::ItemUtils::CreateSessionInfoItem(_battleSession->GetPlayersCountConfiguration());
  // Holds raw pointers; `sessionInfo` owns the first item and has to outlive the spawning below.
  std::vector<items::Item*> playerItems = {sessionInfo.get()};
  if (playerId != kNobody) {
    const BattleSession::Player* player = _battleSession->FindPlayer(playerId);
    if (!player) {
      kLog.Error("Can't get account by player id (playerId={playerId})", playerId);
      return false;
    }
    // The conditions of personal loot need the account item.
    if (!player->AccountItem) {
      kLog.Error(
          "Can't create account item for SpawnGroups after new player (playerId={playerId};accountId={accountId})",
          playerId, player->Account.GetId());
      return false;
    }
    const std::vector<items::Item*> items = player->GatherItems();
    playerItems.insert(playerItems.end(), items.begin(), items.end());
  }
  const items::GenerateContext context = ContextFor(playerItems);

  const auto groupLoot = _groupManager.SpawnGroups(context, playerId != kNobody);
  for (const auto& [spawnPointId, loot] : groupLoot) {
    const Entity point = _battleSession->SceneObjectManager().FindItemSpawnPoint(spawnPointId);
    // The test also fails for a point with SpawnedTag, so a group can't put a second item where
    // shared loot was placed.
    if (_readyPoints.Contains(point))
      SpawnDroppedItem(point, loot, playerId, false);
    else
      kLog.Warn(
          "No entity for spawn point from group, maybe due to configuration conflict (spawnPointId={spawnPointId})",
          spawnPointId);
  }
  // Shared group loot has already left `_readyPoints` through its tag, but personal group loot
  // leaves its point ready. Without the Has check such a point would get an additional item of its
  // own.
  Each(_readyPoints, [&](Entity point) {
    if (!groupLoot.Has(GetWorld().Get<DroppedItemSpawnPoint>(point)->ItemSpawnPointId))
      SpawnAtPoint(point, playerId, context);
  });
  return true;
}

// Fills empty points that don't wait for a new player, such as those that were added late.
void DroppedItemSpawnPointSystem::UpdateAutoRespawn() {
  Each(_pointsForAutoRespawn, [this](Entity point) { SpawnAtPoint(point, kNobody, ContextFor({})); });
}

void DroppedItemSpawnPointSystem::UpdateAutoRespawnCleanup() {
  Each(_goneLoot, [this](Entity loot) {
    auto& link = *GetWorld().Get<SpawnPointLink>(loot);
    // Time counts only after the loot lost its DroppedItem. With updates of 0.1 s, the first
    // brings 0.1 and returns, the second reaches 0.2 and frees the point.
    link.TimePassedAfterDestroy += GetWorld().Time().delta;
    if (link.TimePassedAfterDestroy < kTimeToRespawn) return;
    // Makes the point ready again. As the cleanup runs last, a new item comes in a later update at
    // the earliest.
    GetWorld().Remove<SpawnedTag>(link.Link);
    GetWorld().Remove<SpawnPointLink>(loot);
  });
}

items::GenerateContext DroppedItemSpawnPointSystem::ContextFor(std::span<items::Item* const> playerItems) const {
  const core::ILoadableRepositoryManager& repositories = _battleSession->GetLoadableRepositoryManager();
  return {*repositories.GetRepository<items::IItemPresetDataRepository>(),
          *repositories.GetRepository<items::IItemTemplatesRepository>(), _weightModifiers,
          _battleSession->ItemsManager(), playerItems};
}

// A point that yields nothing is tagged as waiting, which stops UpdateAutoRespawn from rolling it
// again in each update until something appears.
void DroppedItemSpawnPointSystem::SpawnAtPoint(Entity point, int32_t playerId, const items::GenerateContext& context) {
  const DroppedItemSpawnPoint& spawnPoint = *GetWorld().Get<DroppedItemSpawnPoint>(point);
  const SpawnedItemInfo loot = _spawnPointManager->TrySpawnItems(spawnPoint, context, playerId != kNobody);
  if (loot.Item)
    SpawnDroppedItem(point, loot, playerId, _autoRespawn->BoolValue() && spawnPoint.AutoRespawn);
  else
    GetWorld().Add<WaitingForNewPlayerTag>(point);
}

void DroppedItemSpawnPointSystem::SpawnDroppedItem(Entity point, const SpawnedItemInfo& loot, int32_t playerId,
                                                   bool autoRespawn) {
  engine::World& world = GetWorld();
  const items::Item& item = *loot.Item;
  if (auto* origin = loot.Item->GetComponent<items::FromSpawnPointComponent>())
    origin->SetFromSpawnPointId(world.Get<DroppedItemSpawnPoint>(point)->ItemSpawnPointId);
  DroppedItem dropped{item.Id(), item.TemplateId()};
  // Personal loot leaves the point without SpawnedTag, so the next player can find an own item at
  // the same place. Shared loot closes the point for everyone.
  if (loot.IsPersonal) {
    dropped.PersonalForPlayerId = playerId;
    dropped.SpawnOptions = items::ItemSpawnOptions::Personal;
    world.Add<WaitingForNewPlayerTag>(point);
  } else {
    world.Add<SpawnedTag>(point);
  }

  const Entity entity = world.Net().GetReplicas().Instantiate(FindDroppedItemTemplate(world, item));
  const engine::Pose pose = PoseOf(world, point);
  DroppedItemUtils::CreateDroppedItem(world, entity, dropped, pose.position, pose.rotation, true);
  // Without this link the point keeps its SpawnedTag after the loot is taken. Group loot is always
  // passed with `autoRespawn` false and so never comes back this way.
  if (autoRespawn) world.Add(entity, SpawnPointLink{point});
  if (const auto* box = world.Get<OverrideInteractionCollider>(point))
    world.Add(entity, OverrideInteractionCollider(*box));
}

}  // namespace battle
