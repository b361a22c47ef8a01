#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/account/AccountCounters.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/Item.h"

namespace items {

class IItemsManager;
class IReadOnlyAttributeHost;
struct GameplayConstantsData;

// The state of an account that requirements in design data can check: its level, its counters, its quests.
struct AccountInfo {
  int32_t AccountLevel = 0;
  const AccountCounters* Counters = nullptr;  // may be null
  // Quests are listed by the ids of their design data.
  std::vector<core::UniqueId> ActiveQuestIds;
  std::vector<core::UniqueId> CompletedQuestDataIds;
  std::vector<core::UniqueId> ReadyToGiveRewardQuestDataIds;
  const IReadOnlyAttributeHost* AttributeHost = nullptr;  // has to outlive the item
};

// Makes an item stand for an account, so that filters can check the account. A cloned item has no account data.
class AccountComponent final : public MarkerComponent<AccountComponent> {
 public:
  ENGINE_TYPE(AccountComponent)
  int32_t AccountLevel = 0;
  AccountCounters Counters;
  std::vector<core::UniqueId> ActiveQuestIds;
  std::vector<core::UniqueId> CompletedQuestDataIds;
  std::vector<core::UniqueId> ReadyToGiveRewardQuestDataIds;
};

namespace ItemUtils {

// Makes a new item that stands for the account and belongs to no manager. Null, with an error in the log, when the
// item's template is missing or wrong.
ItemPtr CreateFakeAccountItem(const AccountInfo& account, const GameplayConstantsData* gameplayConstantsData,
                              IItemsManager& itemsManager);
// Updates an item that stands for an account.
bool UpdateFakeAccountItem(Item& fakeAccountItem, const AccountInfo& account);

}  // namespace ItemUtils
}  // namespace items
