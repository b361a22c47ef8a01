#pragma once

#include <memory>
#include <vector>

#include "meta/payments/PaymentServiceConfigurationData.h"

namespace meta {

// The client's copy of the prices that grow with each repetition, as the meta server has sent them.
class PaymentServiceConfigurationManager {
 public:
  void InitializeFrom(std::shared_ptr<AccountContext> accountContext,
                      std::vector<PaymentServiceConfigurationData> configurations);

  // The price of the next time. Null when there is none.
  std::shared_ptr<const IPrice> TryGetPrice(items::CounterType counterType) const;

 private:
  std::shared_ptr<AccountContext> _accountContext;
  std::vector<PaymentServiceConfigurationData> _configurations;
};

}  // namespace meta
