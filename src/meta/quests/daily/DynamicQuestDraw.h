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

// Finds quests for an account's slots. First a type of quests is drawn, as far as possible one that no slot has or had;
// then one of the types that the slot can be of; then a quest among the best-rated of that collection.
class DynamicQuestDraw {
 public:
  // All of them have to outlive it.
  DynamicQuestDraw(const IDynamicQuestsSettingsDataRepository& settings, const IDynamicQuestsPoolDataRepository& pool,
                   AccountQuests& accountQuests)
      : _settings(settings), _pool(pool), _accountQuests(accountQuests) {}

  // Brings the slots in line with the settings and with what the account has unlocked.
  void ActualizeDynamicQuestSlots(std::span<items::Item* const> accountItems, engine::UtcTime now);
  // Gives each slot whose period is over a quest and a new period. One for which there is none stays due; without any
  // type of quests it becomes invalid.
  void ChooseNewQuestsForDynamicQuestSlots(engine::UtcTime now);
  // Gives the slot another quest within its period. False when there is none.
  bool CanRefreshQuest(const QuestSlot& slot) const { return !GetQuestTypeIdsToRefresh(slot).empty(); }
  bool RefreshQuest(QuestSlot& slot);

 private:
  // Those with a quest that the slot could have and hasn't now.
  std::vector<int32_t> GetQuestTypeIdsToRefresh(const QuestSlot& slot) const;
  std::vector<int32_t> DrawQuestTypeIds(engine::UtcTime now) const;
  void ActualizeDynamicQuestDataId(QuestSlot& slot);
  engine::UtcTime GetNextRenewTime(const QuestSlot& slot, engine::UtcTime now) const;

  const IDynamicQuestsSettingsDataRepository& _settings;
  const IDynamicQuestsPoolDataRepository& _pool;
  AccountQuests& _accountQuests;
};

// Gives a quest that was accepted for the slot its own targets and rewards. Without a description those of its data
// hold; its time is always that of the slot.
void PrepareAcceptedDynamicQuest(const QuestSlot& slot, const QuestDescription* description, Quest& quest);

}  // namespace meta
