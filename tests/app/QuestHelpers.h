/*
 * Puts quests straight into an account's active list and tells whether they have reached the list
 * of those that wait for their reward.
 */
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "meta/account/AccountContext.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/QuestFactory.h"

namespace app {

// The number needs three digits, which fill the last group of the id up to twelve: "030" makes it
// 000000000030.
inline core::UniqueId QuestDataId(std::string_view number) {
  return *core::UniqueId::Parse("9de50000-0000-4000-8000-000000000" + std::string(number));
}

// Gives the account a quest, even if it isn't available. For a daily quest the account gets another slot.
inline meta::QuestStateCompressed& AddQuest(meta::AccountContext& account, const core::UniqueId& questDataId) {
  const meta::QuestDataPtr data = account.GetRepositories().Quests.FindData(questDataId);
  meta::AccountQuests& quests = account.GetAccountQuests();
  quests.ActiveQuests.push_back(meta::QuestFactory::CreateQuestCompressedInInitialState(*data));
  meta::QuestStateCompressed& quest = quests.ActiveQuests.back();
  if (data->DisplayInfo.IsDynamicQuest()) {
    // Copies the first slot and replaces only the two ids; at throws if the account has no slot.
    meta::QuestSlot slot = quests.DynamicQuestSlots.at(0);
    slot.CurrentQuestDataId = questDataId;
    slot.CurrentQuestId = quest.Id;
    quests.DynamicQuestSlots.push_back(std::move(slot));
  }
  // The reference points into ActiveQuests, so use it before another quest is added.
  return quest;
}

inline bool IsQuestFinished(const meta::AccountContext& account, const core::UniqueId& questId) {
  const auto& finished = account.GetAccountQuests().ReadyToGiveRewardQuests;
  return std::ranges::find(finished, questId, &meta::ReadyToGiveRewardQuestInfo::QuestId) != finished.end();
}

}  // namespace app
