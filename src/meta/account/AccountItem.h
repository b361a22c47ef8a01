#pragma once

#include "items/model/Item.h"

namespace items {
class IItemsManager;
class IReadOnlyAttributeHost;
struct GameplayConstantsData;
}  // namespace items

namespace meta {

class Account;
struct AccountQuests;

// An item that stands for the account in filters, with its level, counters, quests and attributes. In no manager. Null,
// and an Error in the log, when the design data has no template for it.
items::ItemPtr CreateFakeAccountItem(const items::GameplayConstantsData& gameplayConstantsData,
                                     items::IItemsManager& itemsManager, const Account& account,
                                     const AccountQuests& quests, const items::IReadOnlyAttributeHost& attributeHost);

}  // namespace meta
