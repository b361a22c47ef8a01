/*
 * Picks the price for the next repetition of an action. The overload with the account context
 * gathers the account's items and the counter's value; the other one uses the items to choose a
 * configuration and the counter as the index into its prices.
 */
#include "meta/payments/PaymentServiceConfigurationData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/model/Requirement.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

void PaymentServiceConfigurationData::Describe(engine::TypeBuilder<PaymentServiceConfigurationData>& t) {
  t.Field("Type", &PaymentServiceConfigurationData::Type);
  t.Field("Configurations", &PaymentServiceConfigurationData::Configurations);
}

void PaymentServiceConfigurationData::ConfigurationData::Describe(engine::TypeBuilder<ConfigurationData>& t) {
  t.Field("UnlockRequirements", &ConfigurationData::UnlockRequirements);
  t.Field("Prices", &ConfigurationData::Prices);
}

std::shared_ptr<const IPrice> PaymentServiceConfigurationData::TryGetPrice(std::span<items::Item* const> accountItems,
                                                                           int64_t counterValue) const {
  const auto unlocked = std::ranges::find_if(Configurations, [&](const ConfigurationData& configuration) {
    return items::IsMet(configuration.UnlockRequirements, accountItems);
  });
  const auto index = static_cast<size_t>(counterValue);  // a negative counter is beyond the end, too
  // With three prices, a counter of 0 gives the first, 2 the last and 3 null. A used-up list
  // doesn't lead on to a later configuration, even if that is unlocked too. The comparison with
  // end() has to come first, since unlocked can't be dereferenced there.
  return unlocked == Configurations.end() || index >= unlocked->Prices.size() ? nullptr : unlocked->Prices[index];
}

std::shared_ptr<const IPrice> PaymentServiceConfigurationData::TryGetPrice(AccountContext& accountContext) const {
  const AccountContext::UnlockItems accountItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  return TryGetPrice(accountItems.Items, accountContext.Account().GetCounters().GetValue(Type));
}

}  // namespace meta
