#include "meta/operations/ItemsOperationContextDataProvider.h"

#include "engine/base/Error.h"
#include "items/attributes/IAttributeHost.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

float ItemsOperationContextDataProvider::AttributesDataProvider::GetCarryingWeightLimit() const {
  throw engine::NotImplemented();
}

float ItemsOperationContextDataProvider::AttributesDataProvider::GetCarryingWeight() const {
  throw engine::NotImplemented();
}

int32_t ItemsOperationContextDataProvider::AttributesDataProvider::GetOverweightLevel() const {
  throw engine::NotImplemented();
}

ItemsOperationContextDataProvider::ItemsOperationContextDataProvider(
    AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager)
    : _accountContext(accountContext),
      _loadableRepositoryManager(loadableRepositoryManager),
      _attributesDataProvider(accountContext.GetAttributeHost()),
      _healthDataProvider(accountContext.Account().GetItemsProvider()),
      _repairScheduler(accountContext.GetRepairSettingsData(), accountContext.Account().GetItemsProvider(),
                       _healthDataProvider, accountContext.GetAttributeHost(), accountContext.ItemsManager()) {}

items::IAccount* ItemsOperationContextDataProvider::GetAccount(const core::ConnectionIdPtr&) const {
  return &_accountContext.Account();
}

items::Mailbox* ItemsOperationContextDataProvider::GetMailbox() const {
  return &_accountContext.Mailbox();
}

core::ConnectionIdPtr ItemsOperationContextDataProvider::GetLocalConnectionIdHackReplaceWithAccountContext() const {
  throw engine::NotImplemented();
}

items::Equipment* ItemsOperationContextDataProvider::FindEquipment(const core::UniqueId& id) const {
  items::Equipment* equipment = _accountContext.Account().GetEquipment();
  return equipment && equipment->Id() == id ? equipment : nullptr;
}

items::Equipment* ItemsOperationContextDataProvider::FindEquipmentContainingItem(const core::UniqueId& itemId) const {
  items::Equipment* equipment = _accountContext.Account().GetEquipment();
  items::Item* item = _accountContext.ItemsManager().Find(itemId);
  // What is in a slot has no parent, so this needs no search through everything that the character carries.
  return equipment && item && equipment->IsEquipped(items::ItemUtils::GetRoot(*item)) ? equipment : nullptr;
}

items::Equipment* ItemsOperationContextDataProvider::FindEquipmentByPlayerId(int32_t) const {
  throw engine::NotSupported();
}

}  // namespace meta
