/*
 * Stores each player's quests under the player's id and answers every question about them from
 * that stored set. The getters of ids go through GetPlayerActiveQuestsToSendToClient, which hands
 * out a copy, and QuestDataIds then reduces one of its lists to ids, in the same order and with
 * any duplicates kept.
 */
#include "battle/session/ServerSessionQuestManager.h"

namespace battle {

std::vector<core::UniqueId> QuestDataIds(const std::vector<meta::QuestStateCompressed>& quests) {
  std::vector<core::UniqueId> ids;
  for (const meta::QuestStateCompressed& quest : quests) ids.push_back(quest.DataId);
  return ids;
}

std::vector<core::UniqueId> QuestDataIds(const std::vector<meta::ReadyToGiveRewardQuestInfo>& quests) {
  std::vector<core::UniqueId> ids;
  for (const meta::ReadyToGiveRewardQuestInfo& quest : quests) ids.push_back(quest.QuestDataId);
  return ids;
}

void UnchangedSessionQuests::SetPlayerQuests(int32_t playerId, meta::AccountQuests quests) {
  _quests.Set(playerId, std::move(quests));
}

meta::AccountQuests UnchangedSessionQuests::GetPlayerActiveQuestsToSendToClient(int32_t playerId) const {
  const meta::AccountQuests* quests = _quests.Find(playerId);
  // A player whose quests were never set gets an empty set, so the getters of ids return empty
  // lists. Only HasPlayerActiveQuests tells that apart from a player who brought no quests.
  return quests ? *quests : meta::AccountQuests();
}

std::vector<core::UniqueId> UnchangedSessionQuests::GetPlayerActiveQuests(int32_t playerId) const {
  return QuestDataIds(GetPlayerActiveQuestsToSendToClient(playerId).ActiveQuests);
}

std::vector<core::UniqueId> UnchangedSessionQuests::GetPlayerCompletedQuestDataIds(int32_t playerId) const {
  return QuestDataIds(GetPlayerActiveQuestsToSendToClient(playerId).CompletedQuests);
}

std::vector<core::UniqueId> UnchangedSessionQuests::GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const {
  return QuestDataIds(GetPlayerActiveQuestsToSendToClient(playerId).ReadyToGiveRewardQuests);
}

}  // namespace battle
