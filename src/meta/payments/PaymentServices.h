#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "items/model/Item.h"
#include "items/operations/processing/ErrorCodes.h"
#include "meta/payments/IWallet.h"
#include "meta/payments/Prices.h"

namespace meta {

class AccountContext;

struct PaymentResult {
  core::UniqueId Id;  // the id that was passed to Pay, or the purchase's id
  items::ErrorCodes Error = items::ErrorCodes::None;
  // Stacks of currencies: DeletedItems are used up, ChangedItems have become smaller.
  std::vector<core::UniqueId> DeletedItems;
  engine::OrderedMap<core::UniqueId, items::Item*> ChangedItems;
};

// Accepts payments for one or more kinds of prices.
class IPaymentService {
 public:
  virtual ~IPaymentService() = default;

  // Calls back once, at once or when the player has finished with the store or the advertisement.
  virtual void Pay(const core::UniqueId& id, const IPrice& price,
                   std::function<void(PaymentResult)> resultCallback) = 0;
  // Returns None when the price can be paid.
  virtual items::ErrorCodes CanPay(const IPrice& price) = 0;
};

engine::Task<PaymentResult> PayAsync(IPaymentService& paymentService, core::UniqueId id,
                                     std::shared_ptr<const IPrice> price);

// Passes each price to the payment service for its class.
class PaymentManager final : public IPaymentService {
 public:
  template <class Price>
  void Add(std::shared_ptr<IPaymentService> paymentService) {
    _paymentServices[&Price::StaticType()] = std::move(paymentService);
  }

  void Pay(const core::UniqueId& id, const IPrice& price, std::function<void(PaymentResult)> resultCallback) override;
  items::ErrorCodes CanPay(const IPrice& price) override;

 private:
  IPaymentService* Find(const IPrice& price) const;

  std::unordered_map<const engine::TypeInfo*, std::shared_ptr<IPaymentService>> _paymentServices;
};

// Takes currencies from the account.
class CurrencyPaymentService final : public IPaymentService {
 public:
  explicit CurrencyPaymentService(AccountContext& accountContext) : _accountContext(accountContext) {}
  void Pay(const core::UniqueId& id, const IPrice& price, std::function<void(PaymentResult)> resultCallback) override;
  items::ErrorCodes CanPay(const IPrice& price) override;

 private:
  AccountContext& _accountContext;
};

// For clients: only checks that the wallet has enough. The meta server takes the currencies.
class ClientCurrencyPaymentService final : public IPaymentService {
 public:
  explicit ClientCurrencyPaymentService(const IWallet& wallet) : _wallet(wallet) {}
  void Pay(const core::UniqueId& id, const IPrice& price, std::function<void(PaymentResult)> resultCallback) override {
    resultCallback({.Id = id, .Error = CanPay(price)});
  }
  items::ErrorCodes CanPay(const IPrice& price) override;

 private:
  const IWallet& _wallet;
};

class FreePaymentService final : public IPaymentService {
 public:
  void Pay(const core::UniqueId& id, const IPrice& price, std::function<void(PaymentResult)> resultCallback) override;
  items::ErrorCodes CanPay(const IPrice& price) override;
};

// For the meta server, when the client has already paid: accepts every price.
class AgreeOnPayment final : public IPaymentService {
 public:
  void Pay(const core::UniqueId& id, const IPrice&, std::function<void(PaymentResult)> resultCallback) override {
    resultCallback({.Id = id});
  }
  items::ErrorCodes CanPay(const IPrice&) override { return items::ErrorCodes::None; }
};

namespace MetaPaymentServiceFactory {

// The payment services for an account, which has to outlive the result.
std::shared_ptr<IPaymentService> Create(AccountContext& accountContext);

}  // namespace MetaPaymentServiceFactory
}  // namespace meta
