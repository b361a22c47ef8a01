#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "items/account/AccountCounters.h"
#include "items/model/IItemsFilter.h"
#include "meta/payments/Prices.h"

namespace meta {

class AccountContext;

// The prices of an action that can be repeated. An account counter counts the repetitions.
struct PaymentServiceConfigurationData {
  ENGINE_RECORD(PaymentServiceConfigurationData)
  struct ConfigurationData {
    ENGINE_RECORD(ConfigurationData)
    items::ItemsFilterPtr UnlockRequirements;
    std::vector<std::shared_ptr<const IPrice>> Prices;  // for the first time, the second, and so on
  };

  items::CounterType Type = items::CounterType::SessionNumber;
  std::vector<ConfigurationData> Configurations;  // the first one that the account has unlocked is used

  int32_t GetId() const { return static_cast<int32_t>(Type); }
  // Null when the action can't be repeated.
  std::shared_ptr<const IPrice> TryGetPrice(std::span<items::Item* const> accountItems, int64_t counterValue) const;
  std::shared_ptr<const IPrice> TryGetPrice(AccountContext& accountContext) const;  // for the next time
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
