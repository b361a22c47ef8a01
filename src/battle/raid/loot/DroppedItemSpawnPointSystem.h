#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "battle/raid/loot/DroppedItemSpawnPointGroupManager.h"
#include "battle/raid/loot/DroppedItemSpawnPointManager.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

class BattleSession;

// Places the loot of a raid. Loot for everybody spawns at once; then each player who joins gets the loot that the
// player's account and quests allow.
class DroppedItemSpawnPointSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemSpawnPointSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  static constexpr int32_t kNobody = -1;
  static constexpr float kTimeToRespawn = 0.2f;  // seconds after the loot was taken

  // Tags for spawn points.
  struct SpawnedTag {};              // the loot has spawned
  struct WaitingForNewPlayerTag {};  // there may be loot for the next player
  // On loot that respawns: its spawn point. Stays when the loot is removed.
  struct SpawnPointLink {
    static constexpr bool kIsCleanup = true;
    engine::Entity Link;
    float TimePassedAfterDestroy = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  // False when no player was waiting.
  bool UpdatePerPlayerSpawn();
  void UpdateAutoRespawn();
  void UpdateAutoRespawnCleanup();
  items::GenerateContext ContextFor(std::span<items::Item* const> playerItems) const;
  void SpawnAtPoint(engine::Entity point, int32_t playerId, const items::GenerateContext& context);
  void SpawnDroppedItem(engine::Entity point, const SpawnedItemInfo& loot, int32_t playerId, bool autoRespawn);

  engine::EntityQuery _spawnPoints, _readyPoints, _pointsForAutoRespawn, _goneLoot;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  std::optional<DroppedItemSpawnPointManager> _spawnPointManager;
  DroppedItemSpawnPointGroupManager _groupManager;
  std::unordered_map<core::UniqueId, float> _weightModifiers;
  std::vector<int32_t> _readyForBattlePlayerIds;  // players whose loot spawns next
  std::vector<int32_t> _processedPlayerIds;
};

}  // namespace battle
