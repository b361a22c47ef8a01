/*
 * Rebuilds the attributes of an account context from its unlock items, equipment, skills and
 * shelter modules. The modules' modifiers are collected into one new source, which goes to
 * AttributeModificationsUtils::RefreshAttributes together with the rest.
 */
#include "meta/attributes/AttributeHostRefresher.h"

#include "core/data/LoadableRepositoryManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/shelter/ShelterModuleUtils.h"

namespace meta {

void AttributeHostRefresher::RefreshAttributeHost(AccountContext& accountContext) const {
  const AccountContext::UnlockItems unlockItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  const Account& account = accountContext.Account();
  const auto& foundations = *accountContext.GetRepositories()
                                 .LoadableRepositoryManager.GetRepository<IShelterModuleFoundationDataRepository>();
  // A new source per call keeps the modifiers of earlier refreshes out. It is passed on even if
  // there are no modules.
  auto shelterModulesSource = std::make_shared<items::AttributeModificationsSource>();
  for (const items::Item& module : accountContext.GetShelterModules())
    ShelterModuleUtils::AddAttributeModifiers(module, foundations, shelterModulesSource->AttributeModifiers);
  AttributeModificationsUtils::RefreshAttributes(accountContext.GetAttributeHost(), _repositories, unlockItems.Items,
                                                 account.GetEquipment(), account.GetSkills(),
                                                 std::move(shelterModulesSource));
}

}  // namespace meta
