#include "meta/attributes/AttributeHostRefresher.h"

#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

void AttributeHostRefresher::RefreshAttributeHost(AccountContext& accountContext) const {
  const AccountContext::UnlockItems unlockItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  const Account& account = accountContext.Account();
  AttributeModificationsUtils::RefreshAttributes(accountContext.GetAttributeHost(), _repositories, unlockItems.Items,
                                                 account.GetEquipment(), account.GetSkills(), nullptr);
}

}  // namespace meta
