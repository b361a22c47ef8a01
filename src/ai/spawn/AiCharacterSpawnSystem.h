#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ai/spawn/SpawnRequests.h"
#include "battle/rules/world/SpawnPoints.h"
#include "engine/scope/EntryPoints.h"
#include "items/equipment/Equipment.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {
class BattleSession;
class ServerSessionQuestManager;
}  // namespace battle

namespace ai {

class BotNameFactory;
class BotSpawnPointManager;
struct AISettingsData;
struct BotPresetData;

// Makes a bot for each AISpawnRequest: a player of the session with a loadout, whose character and agent are on their
// way. Tells the place how it went.
class AiCharacterSpawnSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(AiCharacterSpawnSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // What a request leads to.
  struct NewBot {
    const AISettingsData* Settings = nullptr;
    std::unique_ptr<items::Equipment> Equipment;
    core::UniqueId CharacterTemplateId;
    int32_t AccountLevel = 0;
  };
  // What the requirements of presets are asked of.
  struct RequirementItems {
    std::vector<items::Item*> All;
    items::ItemPtr SessionInfo, Account;  // held here alone
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(engine::Entity entity);

  // False when there is no bot to be had; the log says why.
  bool TryProcessAiSpawnRequest(int32_t aiPlayerId, const battle::AIPlayerSpawnPoint& spawnPoint,
                                const AISpawnRequest& request, NewBot& bot) const;
  // False, and logged, when that player isn't there. -1: a beginner's.
  bool TryGatherRequirementItems(int32_t triggeredByPlayerId, const core::UniqueId& spawnPointId,
                                 RequirementItems& items) const;
  const AISettingsData* ChooseSettings(const core::UniqueId& overrideId, const core::UniqueId& presetId) const;
  std::unique_ptr<items::Equipment> GetPlayerEquipment(int32_t playerId, const BotPresetData& preset,
                                                       const std::vector<items::Item*>& items) const;
  static void OverrideEquippedBodyPartsData(const items::Equipment& equipment, const AISettingsData& settings);

  void AddAICharacterIntoBattleSession(const core::UniqueId& accountId, int32_t playerId, NewBot& bot,
                                       const PlayerTagsList& tags, const core::LocalizedReference& firstName,
                                       const core::LocalizedReference& lastName) const;
  void SetNickname(int32_t playerId, const core::LocalizedReference& firstName,
                   const core::LocalizedReference& lastName) const;

  engine::EntityQuery _requests;
  battle::BattleSession* _battleSession = nullptr;
  const BotSpawnPointManager* _botSpawnPointManager = nullptr;  // null in sessions without bots
  const battle::ServerSessionQuestManager* _questManager = nullptr;
  const BotNameFactory* _botNameFactory = nullptr;
};

}  // namespace ai
