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

// Makes a bot for each AISpawnRequest: a player of the session with an equipment. Character and agent follow later.
// Reports the result to the spawn point.
class AiCharacterSpawnSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(AiCharacterSpawnSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // The data for the bot of one request.
  struct NewBot {
    const AISettingsData* Settings = nullptr;
    std::unique_ptr<items::Equipment> Equipment;
    core::UniqueId CharacterTemplateId;
    int32_t AccountLevel = 0;
  };
  // The items that requirements of presets are checked against.
  struct RequirementItems {
    std::vector<items::Item*> All;
    items::ItemPtr SessionInfo, Account;  // owned by this struct
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(engine::Entity entity);

  // False when no bot can be made; the log has the reason.
  bool TryProcessAiSpawnRequest(int32_t aiPlayerId, const battle::AIPlayerSpawnPoint& spawnPoint,
                                const AISpawnRequest& request, NewBot& bot) const;
  // False, with a log entry, when that player doesn't exist. -1 stands for a new account.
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
  BotNameFactory* _botNameFactory = nullptr;
};

}  // namespace ai
