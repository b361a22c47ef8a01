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

// Makes an item that represents the account in filters, with its level, counters, quests and attributes. The item is in
// no manager. Null, with an error in the log, when the design data has no template for it.
items::ItemPtr CreateFakeAccountItem(const items::GameplayConstantsData& gameplayConstantsData,
                                     items::IItemsManager& itemsManager, const Account& account,
                                     const AccountQuests& quests, const items::IReadOnlyAttributeHost& attributeHost);

}  // namespace meta
