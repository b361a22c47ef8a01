#pragma once

#include <functional>

#include "items/attributes/IAttributesDataProvider.h"
#include "meta/attributes/AttributeModificationsUtils.h"

namespace items {
class IItemsManager;
}

namespace meta {

class Account;
struct AccountQuests;

// The attributes of an account between raids, on the client. Only RefreshAttributes updates them.
class AccountAttributesDataProvider final : public items::IAttributesDataProvider {
 public:
  // All arguments have to outlive the provider. The constructor fills `attributeHost`.
  AccountAttributesDataProvider(items::IItemsManager& itemsManager,
                                const AttributeModificationsUtils::Repositories& repositories,
                                items::IAttributeHost& attributeHost, const Account& account,
                                items::AttributeModificationSourcePtr shelterModulesSource,
                                std::function<const AccountQuests&()> accountQuests);

  // Call it after changes to the equipment, the shelter, skills or quests.
  void RefreshAttributes();

  const items::IReadOnlyAttributeHost& GetAttributeHost() const override { return _attributeHost; }
  float GetCarryingWeightLimit() const override { return _load.CarryingWeightLimit; }
  float GetCarryingWeight() const override { return _load.CarryingWeight; }
  int32_t GetOverweightLevel() const override { return _load.OverweightLevel; }

 private:
  items::IItemsManager& _itemsManager;
  const AttributeModificationsUtils::Repositories _repositories;
  items::IAttributeHost& _attributeHost;
  const Account& _account;
  const items::AttributeModificationSourcePtr _shelterModulesSource;
  const std::function<const AccountQuests&()> _accountQuests;
  AttributeModificationsUtils::Load _load;
};

}  // namespace meta
