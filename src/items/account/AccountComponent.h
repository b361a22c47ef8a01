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

// The state of an account that requirements in design data can ask for: its level, what it has counted, its quests.
struct AccountInfo {
  int32_t AccountLevel = 0;
  const AccountCounters* Counters = nullptr;  // may be null
  // By the ids of their design data.
  std::vector<core::UniqueId> ActiveQuestIds;
  std::vector<core::UniqueId> CompletedQuestDataIds;
  std::vector<core::UniqueId> ReadyToGiveRewardQuestDataIds;
  const IReadOnlyAttributeHost* AttributeHost = nullptr;  // has to outlive the item
};

// Makes an item stand for an account, so that filters can look at it. A clone starts empty.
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

// A new item that stands for the account, in no manager. Null, and an Error in the log, when the template for it isn't
// right.
ItemPtr CreateFakeAccountItem(const AccountInfo& account, const GameplayConstantsData* gameplayConstantsData,
                              IItemsManager& itemsManager);
// Brings one up to date.
bool UpdateFakeAccountItem(Item& fakeAccountItem, const AccountInfo& account);

}  // namespace ItemUtils
}  // namespace items
