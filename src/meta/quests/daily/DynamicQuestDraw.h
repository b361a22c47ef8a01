#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Time.h"
#include "items/model/Item.h"

namespace meta {

class IDynamicQuestsPoolDataRepository;
class IDynamicQuestsSettingsDataRepository;
class Quest;
struct AccountQuests;
struct QuestDescription;
struct QuestSlot;

// Selects quests for an account's slots. First selects a type of quests, if possible one that no slot has or had; then
// one of the slot's types; then one of the quests with the highest rating in that collection.
class DynamicQuestDraw {
 public:
  // All arguments have to outlive this object.
  DynamicQuestDraw(const IDynamicQuestsSettingsDataRepository& settings, const IDynamicQuestsPoolDataRepository& pool,
                   AccountQuests& accountQuests)
      : _settings(settings), _pool(pool), _accountQuests(accountQuests) {}

  // Updates the slots by the settings, and by the requirements that the account meets.
  void ActualizeDynamicQuestSlots(std::span<items::Item* const> accountItems, engine::UtcTime now);
  // Gives a quest and a new period to each slot whose period is over. A slot without a possible quest is tried again
  // later; without any type of quests it becomes invalid.
  void ChooseNewQuestsForDynamicQuestSlots(engine::UtcTime now);
  // Both are about another quest within the slot's period: one that no slot has now. False when there is none.
  bool CanRefreshQuest(const QuestSlot& slot) const { return !GetQuestTypeIdsToRefresh(slot).empty(); }
  bool RefreshQuest(QuestSlot& slot);

 private:
  // The types of quests and of slots with which the slot can get another quest.
  std::vector<int32_t> GetQuestTypeIdsToRefresh(const QuestSlot& slot) const;
  std::vector<int32_t> GetSlotTypeIdsToRefresh(const QuestSlot& slot, int32_t questTypeId) const;
  // The quests in that collection, which has to exist, and those of them that no slot has now.
  std::vector<core::UniqueId> GetQuestDataIds(int32_t questTypeId, int32_t slotTypeId) const;
  std::vector<core::UniqueId> GetUnusedQuestDataIds(int32_t questTypeId, int32_t slotTypeId) const;
  std::vector<int32_t> DrawQuestTypeIds(engine::UtcTime now) const;
  void ActualizeDynamicQuestDataId(QuestSlot& slot, const std::vector<core::UniqueId>& questDataIds);
  engine::UtcTime GetNextRenewTime(const QuestSlot& slot, engine::UtcTime now) const;

  const IDynamicQuestsSettingsDataRepository& _settings;
  const IDynamicQuestsPoolDataRepository& _pool;
  AccountQuests& _accountQuests;
};

// Sets the targets and rewards of an accepted quest by its description, if there is one. The time limit is always that
// of the slot.
void PrepareAcceptedDynamicQuest(const QuestSlot& slot, const QuestDescription* description, Quest& quest);

}  // namespace meta
