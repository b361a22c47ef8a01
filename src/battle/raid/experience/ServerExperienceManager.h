/*
 * Keeps one statistics entry for each player in a raid and calculates the earned experience from
 * it. The entry lives from PlayerJoined to GetFinalEarnedExperience; in between, item events and
 * the Handle calls fill it. Start has to run before item events can be counted, and Dispose ends
 * the subscriptions.
 */
#pragma once

#include "battle/raid/experience/PlayerSessionStatistics.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/skills/SkillData.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace items {
class ItemInspectedEventArgs;
class ItemTakenServerOnlyEventArgs;
}  // namespace items

namespace battle {

class BattleSession;
class ServerSessionQuestManager;

// The experience of the players in a raid, on a battle server.
class ServerExperienceManager final : public IServerExperienceManager,
                                      public engine::IStartable,
                                      public engine::IDisposable {
 public:
  // Static, because the variable is shared by all managers. Call it before any item usage is
  // handled.
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  ServerExperienceManager(BattleSession& battleSession, core::EventManager& eventManager,
                          const ServerSessionQuestManager& sessionQuestManager,
                          const meta::ILevelProgressSettingsDataRepository& levelProgressSettingsDataRepository,
                          const meta::ISkillDataRepository& skillDataRepository,
                          const items::IItemTemplatesRepository& itemTemplatesRepository);

  void Start() override;
  void Dispose() override;

  // Has to get the equipment as it is at the start: what is in it now earns nothing later.
  void PlayerJoined(int32_t playerId, const items::Equipment& equipment) override;
  // Erases the player's entry when it succeeds, so it works once for each join. The equipment may
  // be null; then no item counts as taken out.
  meta::PlayerExperienceEarned GetFinalEarnedExperience(meta::FinishedBattleResult finishedBattleResult,
                                                        const items::Equipment* equipment, int32_t playerId) override;
  // Has to be called before GetFinalEarnedExperience. Empty for a player without an entry.
  std::optional<std::vector<meta::SkillExperienceEarned>> GetSkillsExperience(int32_t playerId) const override;

  // Both kill methods return the experience of this kill with its multiplier, or 0 for a killer
  // without an entry.
  int32_t HandleHumanPlayerKilled(int32_t killerPlayerId, int32_t victimLevel) override;
  int32_t HandleAIPlayerKilled(int32_t killerPlayerId, int32_t experienceForKill) override;
  void HandlePlayerSprinted(int32_t playerId, float seconds) override;
  void HandleHealthRestore(int32_t playerId, float health) override;
  void HandleStatusRestore(int32_t playerId, items::BodyPartStatus status) override;
  void HandleStatusCause(int32_t playerId, items::BodyPartStatus status) override;
  // The item's id is used only when its template id is empty.
  void HandleItemUsage(int32_t playerId, const core::UniqueId& itemId, const core::UniqueId& itemTemplateId,
                       const core::UniqueId& subItemTemplateId, int32_t count) override;

 private:
  void HandleItemTaken(const items::ItemTakenServerOnlyEventArgs& eventArgs);
  // Units move between stacks: a stack with units of an item that is already counted gives no experience of its own.
  void CountWith(const core::UniqueId& countedItemId, const core::UniqueId& itemId);
  void HandleItemInspected(const items::ItemInspectedEventArgs& eventArgs);
  // Gets the player's equipped items and account item. False, with an error in the log, for players without equipment.
  bool TryGatherPlayerEquippedItems(int32_t playerId, std::vector<items::Item*>& equippedItems,
                                    items::ItemPtr& accountItem) const;
  // Takes the list from TryGatherPlayerEquippedItems, with the account item in it.
  bool IsEarlyReturn(std::span<items::Item* const> equippedItems, int32_t totalExperience, float survivedSeconds) const;

  BattleSession& _battleSession;
  core::EventManager& _eventManager;
  const ServerSessionQuestManager& _sessionQuestManager;
  // A reference to the repository's data, which has to outlive the manager.
  const meta::LevelProgressSettingsData& _settings;
  const meta::ISkillDataRepository& _skillDataRepository;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  engine::OrderedMap<int32_t, PlayerSessionStatistics> _statistics;  // by player id
};

}  // namespace battle
