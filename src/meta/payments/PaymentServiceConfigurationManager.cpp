/*
 * Finds the configuration for a counter type and lets it work out the price from the account
 * context at each call, so no price is stored here.
 */
#include "meta/payments/PaymentServiceConfigurationManager.h"

#include <algorithm>
#include <utility>

namespace meta {

void PaymentServiceConfigurationManager::InitializeFrom(std::shared_ptr<AccountContext> accountContext,
                                                        std::vector<PaymentServiceConfigurationData> configurations) {
  _accountContext = std::move(accountContext);
  _configurations = std::move(configurations);
}

std::shared_ptr<const IPrice> PaymentServiceConfigurationManager::TryGetPrice(items::CounterType counterType) const {
  // The first configuration of a type wins. Before InitializeFrom the list is empty, so the result
  // is null and _accountContext isn't dereferenced.
  const auto configuration = std::ranges::find(_configurations, counterType, &PaymentServiceConfigurationData::Type);
  return configuration == _configurations.end() ? nullptr : configuration->TryGetPrice(*_accountContext);
}

}  // namespace meta
