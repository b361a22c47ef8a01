/*
 * Answers an operation's questions about players from one AccountContext. InitializeFrom stores
 * that context and builds the helpers for attributes, health and repairs; the lookups then go
 * straight to the account, whichever connection is named. Questions that make no sense for a lone
 * account throw.
 */
#include "meta/operations/ItemsOperationContextDataProvider.h"

#include "engine/base/Error.h"
#include "items/attributes/IAttributeHost.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

// Reached only if InitializeFrom was given no provider of its own; the same holds for the other
// two weight functions.
float ItemsOperationContextDataProvider::AttributesDataProvider::GetCarryingWeightLimit() const {
  throw engine::NotImplemented();
}

float ItemsOperationContextDataProvider::AttributesDataProvider::GetCarryingWeight() const {
  throw engine::NotImplemented();
}

int32_t ItemsOperationContextDataProvider::AttributesDataProvider::GetOverweightLevel() const {
  throw engine::NotImplemented();
}

// Repairs is built from Health, so Health has to be initialized first. The order of the fields in
// the struct decides this, not the order of this list.
ItemsOperationContextDataProvider::Player::Player(AccountContext& accountContext)
    : Attributes(accountContext.GetAttributeHost()),
      Health(accountContext.Account().GetItemsProvider()),
      Repairs(accountContext.GetRepairSettingsData(), accountContext.Account().GetItemsProvider(), Health,
              accountContext.GetAttributeHost(), accountContext.ItemsManager()) {}

void ItemsOperationContextDataProvider::InitializeFrom(AccountContext& accountContext,
                                                       items::IAttributesDataProvider* attributesDataProvider) {
  _accountContext = &accountContext;
  _player = std::make_unique<Player>(accountContext);
  // Set after the new Player exists, since it may point into it. A second call would otherwise
  // leave it pointing into the destroyed one.
  _attributesDataProvider = attributesDataProvider ? attributesDataProvider : &_player->Attributes;
}

items::IAccount* ItemsOperationContextDataProvider::GetAccount(const core::ConnectionIdPtr&) const {
  return &_accountContext->Account();
}

items::Mailbox* ItemsOperationContextDataProvider::GetMailbox() const {
  return &_accountContext->Mailbox();
}

core::ConnectionIdPtr ItemsOperationContextDataProvider::GetLocalConnectionIdHackReplaceWithAccountContext() const {
  // Only the local side may ask. Null suffices as the id there, as the lookups of this class
  // ignore it.
  if (_accountContext->IsAuthoritative()) throw engine::NotImplemented();
  return nullptr;
}

items::Equipment* ItemsOperationContextDataProvider::FindEquipment(const core::UniqueId& id) const {
  items::Equipment* equipment = _accountContext->Account().GetEquipment();
  // Null when the account has no equipment as well as when the id belongs to something else.
  return equipment && equipment->Id() == id ? equipment : nullptr;
}

items::Equipment* ItemsOperationContextDataProvider::FindEquipmentContainingItem(const core::UniqueId& itemId) const {
  items::Equipment* equipment = _accountContext->Account().GetEquipment();
  // Null for an unknown id, which the condition below treats like an item that isn't equipped.
  items::Item* item = _accountContext->ItemsManager().Find(itemId);
  // An item in a slot has no parent, so checking the root is enough and saves a search through everything carried.
  return equipment && item && equipment->IsEquipped(items::ItemUtils::GetRoot(*item)) ? equipment : nullptr;
}

items::Equipment* ItemsOperationContextDataProvider::FindEquipmentByPlayerId(int32_t) const {
  throw engine::NotSupported();
}

}  // namespace meta
