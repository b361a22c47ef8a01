#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "items/account/AccountCounters.h"
#include "items/filters/IItemsFilter.h"
#include "meta/payments/Prices.h"

namespace meta {

class AccountContext;

// What it costs to do something again and again, as an account counter counts it.
struct PaymentServiceConfigurationData {
  ENGINE_RECORD(PaymentServiceConfigurationData)
  struct ConfigurationData {
    ENGINE_RECORD(ConfigurationData)
    items::ItemsFilterPtr UnlockRequirements;
    std::vector<std::shared_ptr<const IPrice>> Prices;  // of the first time, the second, and so on
  };

  items::CounterType Type = items::CounterType::SessionNumber;
  std::vector<ConfigurationData> Configurations;  // the first that the account has unlocked holds

  int32_t GetId() const { return static_cast<int32_t>(Type); }
  // Null when it can't be done again.
  std::shared_ptr<const IPrice> TryGetPrice(std::span<items::Item* const> accountItems, int64_t counterValue) const;
  std::shared_ptr<const IPrice> TryGetPrice(AccountContext& accountContext) const;  // of the account's next time
};

class IPaymentServiceConfigurationDataRepository
    : public core::IMultiObjectDataRepository<PaymentServiceConfigurationData, int32_t> {};

class PaymentServiceConfigurationDataRepository final
    : public core::MultiObjectDataRepository<PaymentServiceConfigurationData, int32_t,
                                             IPaymentServiceConfigurationDataRepository> {
 public:
  std::string_view FilePath() const override { return "payment_service_configurations.json"; }
};

}  // namespace meta
