#pragma once

#include <memory>
#include <vector>

#include "meta/payments/PaymentServiceConfigurationData.h"

namespace meta {

// What the client knows of prices that grow from time to time: those that the meta side has sent.
class PaymentServiceConfigurationManager {
 public:
  void InitializeFrom(std::shared_ptr<AccountContext> accountContext,
                      std::vector<PaymentServiceConfigurationData> configurations);

  // Of the next time. Null when there is none.
  std::shared_ptr<const IPrice> TryGetPrice(items::CounterType counterType) const;

 private:
  std::shared_ptr<AccountContext> _accountContext;
  std::vector<PaymentServiceConfigurationData> _configurations;
};

}  // namespace meta
