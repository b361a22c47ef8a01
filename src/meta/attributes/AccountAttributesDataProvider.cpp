/*
 * Rebuilds the attributes of an account from its equipment, skills, shelter modules and a
 * temporary item that stands for the account, and keeps the resulting load for the getters. Each
 * refresh reads the account and the quests anew and replaces the sources in the host.
 */
#include "meta/attributes/AccountAttributesDataProvider.h"

#include <utility>

#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "meta/account/Account.h"
#include "meta/account/AccountItem.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("AccountAttributesDataProvider");

AccountAttributesDataProvider::AccountAttributesDataProvider(
    items::IItemsManager& itemsManager, const AttributeModificationsUtils::Repositories& repositories,
    items::IAttributeHost& attributeHost, const Account& account,
    items::AttributeModificationSourcePtr shelterModulesSource, std::function<const AccountQuests&()> accountQuests)
    : _itemsManager(itemsManager),
      _repositories(repositories),
      _attributeHost(attributeHost),
      _account(account),
      _shelterModulesSource(std::move(shelterModulesSource)),
      _accountQuests(std::move(accountQuests)) {
  // Calls accountQuests at once, so the function must be callable and its quests must exist before
  // the provider is built.
  RefreshAttributes();
}

void AccountAttributesDataProvider::RefreshAttributes() {
  std::vector<items::Item*> items;
  // Has to live until the end of the method, because items holds only a raw pointer to it.
  const items::ItemPtr accountItem = CreateFakeAccountItem(_repositories.GameplayConstants.GetData(), _itemsManager,
                                                           _account, _accountQuests(), _attributeHost);
  if (accountItem) {
    items.push_back(accountItem.get());
  } else {
    kLog.Error("Can't create fake account item");
  }
  const items::Equipment* equipment = _account.GetEquipment();
  if (equipment) equipment->GatherItems(items, false);
  // The shelter source is copied, not given away, so that the next refresh can use it again.
  _load = AttributeModificationsUtils::RefreshAttributes(_attributeHost, _repositories, items, equipment,
                                                         _account.GetSkills(), _shelterModulesSource);
}

}  // namespace meta
