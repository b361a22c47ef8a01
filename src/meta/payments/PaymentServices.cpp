/*
 * Settles prices according to their class: PaymentManager finds the service registered for a price
 * and forwards the call to it. The outcome reaches the caller as a PaymentResult through a
 * callback, with Error left at None on success. CurrencyPaymentService is the one that changes the
 * account; the free service only checks the price's class. The factory puts together the set for
 * the meta server.
 */
#include "meta/payments/PaymentServices.h"

#include "engine/log/Log.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

using items::ErrorCodes;

engine::Task<PaymentResult> PayAsync(IPaymentService& paymentService, core::UniqueId id,
                                     std::shared_ptr<const IPrice> price) {
  engine::TaskSource<PaymentResult> paid;
  // The callback holds its own copy of the task source, because it may run after this function has
  // returned.
  paymentService.Pay(id, *price, [paid](PaymentResult result) mutable { paid.Set(std::move(result)); });
  return paid.GetTask();
}

// --- PaymentManager

IPaymentService* PaymentManager::Find(const IPrice& price) const {
  // The key is the address of the type information for the exact class, so a price isn't matched
  // through a base class or interface.
  const auto service = _paymentServices.find(&price.GetType());
  return service == _paymentServices.end() ? nullptr : service->second.get();
}

void PaymentManager::Pay(const core::UniqueId& id, const IPrice& price,
                         std::function<void(PaymentResult)> resultCallback) {
  static const engine::Logger kLog = engine::Logger::Get("PaymentManager");
  if (IPaymentService* service = Find(price)) return service->Pay(id, price, std::move(resultCallback));
  kLog.Error("No payment service found for price of type {PriceType}", price.GetType().Name());
  // The callback has to run here too, or a task from PayAsync would never finish.
  resultCallback({.Id = id, .Error = ErrorCodes::ServiceUnavailable});
}

ErrorCodes PaymentManager::CanPay(const IPrice& price) {
  IPaymentService* service = Find(price);
  return service ? service->CanPay(price) : ErrorCodes::ServiceUnavailable;
}

// --- Payment with currencies

// Purse is an account or a wallet.
template <class Purse>
static ErrorCodes CanPayFrom(const Purse& purse, const IPrice& price) {
  const auto* currencies = engine::As<CurrencyPrice>(&price);
  if (!currencies) return ErrorCodes::NotCompatibleItems;
  return purse.CanDecreaseCurrencies(currencies->Price) ? ErrorCodes::None : ErrorCodes::NotEnoughZazoruInPlayer;
}

void CurrencyPaymentService::Pay(const core::UniqueId& id, const IPrice& price,
                                 std::function<void(PaymentResult)> resultCallback) {
  const auto* currencies = engine::As<CurrencyPrice>(&price);
  // A price of another class and a refused decrease both end as an empty payment, and so with the
  // same error.
  auto payment = currencies ? _accountContext.Account().TryDecreaseCurrencies(currencies->Price) : std::nullopt;
  if (!payment) return resultCallback({.Id = id, .Error = ErrorCodes::NotEnoughZazoruInPlayer});
  // The used-up stacks leave the items manager before the callback runs. Their ids are moved into
  // the result only afterwards, because this loop still reads them.
  for (const core::UniqueId& spentId : payment->DeletedItemIds) _accountContext.ItemsManager().Remove(spentId);
  resultCallback(
      {.Id = id, .DeletedItems = std::move(payment->DeletedItemIds), .ChangedItems = std::move(payment->ChangedItems)});
}

ErrorCodes CurrencyPaymentService::CanPay(const IPrice& price) {
  return CanPayFrom(_accountContext.Account(), price);
}

ErrorCodes ClientCurrencyPaymentService::CanPay(const IPrice& price) {
  return CanPayFrom(_wallet, price);
}

// --- FreePaymentService

void FreePaymentService::Pay(const core::UniqueId& id, const IPrice& price,
                             std::function<void(PaymentResult)> resultCallback) {
  // Nothing is taken, so the check's result is already the outcome of the payment.
  resultCallback({.Id = id, .Error = CanPay(price)});
}

ErrorCodes FreePaymentService::CanPay(const IPrice& price) {
  return engine::As<ForFree>(&price) ? ErrorCodes::None : ErrorCodes::NotCompatibleItems;
}

std::shared_ptr<IPaymentService> MetaPaymentServiceFactory::Create(AccountContext& accountContext) {
  // One object can serve both the advertisement and the store price, as it has no state and
  // ignores the price.
  const auto agree = std::make_shared<AgreeOnPayment>();
  auto manager = std::make_shared<PaymentManager>();
  manager->Add<ForFree>(std::make_shared<FreePaymentService>());
  manager->Add<WatchRewardedAd>(agree);
  manager->Add<InAppPrice>(agree);
  manager->Add<CurrencyPrice>(std::make_shared<CurrencyPaymentService>(accountContext));
  return manager;
}

}  // namespace meta
