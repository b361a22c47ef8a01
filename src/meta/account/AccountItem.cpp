/*
 * Gathers the account's level, counters, quest IDs and attributes into one AccountInfo, from which
 * the items code builds the item.
 */
#include "meta/account/AccountItem.h"

#include <span>

#include "items/account/AccountComponent.h"
#include "meta/account/Account.h"
#include "meta/state/AccountQuests.h"

namespace meta {

static std::vector<core::UniqueId> DataIdsOf(std::span<const ReadyToGiveRewardQuestInfo> quests) {
  std::vector<core::UniqueId> ids;
  for (const ReadyToGiveRewardQuestInfo& quest : quests) ids.push_back(quest.QuestDataId);
  return ids;
}

items::ItemPtr CreateFakeAccountItem(const items::GameplayConstantsData& gameplayConstantsData,
                                     items::IItemsManager& itemsManager, const Account& account,
                                     const AccountQuests& quests, const items::IReadOnlyAttributeHost& attributeHost) {
  // Counters and AttributeHost are pointers to the caller's objects, not copies, so both have to
  // live at least until the call below returns. The level and the quest IDs are copied.
  items::AccountInfo info{.AccountLevel = account.GetLevel(),
                          .Counters = &account.GetCounters(),
                          .CompletedQuestDataIds = DataIdsOf(quests.CompletedQuests),
                          .ReadyToGiveRewardQuestDataIds = DataIdsOf(quests.ReadyToGiveRewardQuests),
                          .AttributeHost = &attributeHost};
  // Active quests have another type, with the ID in DataId, so DataIdsOf can't be used for them.
  for (const QuestStateCompressed& quest : quests.ActiveQuests) info.ActiveQuestIds.push_back(quest.DataId);
  return items::ItemUtils::CreateFakeAccountItem(info, &gameplayConstantsData, itemsManager);
}

}  // namespace meta
