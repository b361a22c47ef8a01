/*
 * Joins several sellers into one and adapts purchases to coroutines and to the payment interface.
 * GetProducts asks all managers, merges their lists and records which manager listed each sku; the
 * other calls use that record to reach the right seller. Until a sku has been listed, it can't be
 * bought and counts as not bought. The payment service at the end translates a purchase's outcome
 * into the error codes of payments.
 */
#include "battle/client/payments/PurchaseManager.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>

#include "engine/base/Error.h"
#include "engine/tasks/Task.h"

namespace battle {

using items::ErrorCodes;
using items::ItemPtr;
using meta::InAppPurchaseComponent;

ErrorCodes GetErrorCode(MakePurchaseResultType result) {
  switch (result) {
    case MakePurchaseResultType::NoError:
      return ErrorCodes::None;
    case MakePurchaseResultType::UnknownError:
      return ErrorCodes::ServiceUnavailable;
    case MakePurchaseResultType::ContactSupport:
      return ErrorCodes::ContactSupport;
    case MakePurchaseResultType::ReloginRequired:
      return ErrorCodes::ReloginRequired;
  }
  // Reached when the enum holds a number without an enumerator, which a cast can produce.
  throw engine::OutOfRange("type");
}

static engine::Task<PurchaseAnswer> AwaitAnswer(engine::Task<PurchaseAnswer> purchase) {
  // The default answer has UnknownError and an empty id, and is what a dropped purchase returns.
  PurchaseAnswer answer;
  try {
    answer = co_await purchase;
  } catch (const engine::TaskCancelled&) {
    // The seller has dropped the purchase: the answer stays empty.
  }
  co_return answer;
}

// Not a coroutine itself: it starts the purchase and returns a task for the answer. The callback
// shares the source by copy. The result of MakePurchase can be ignored, because a purchase that
// can't begin drops its callback and then counts as cancelled in AwaitAnswer.
engine::Task<PurchaseAnswer> IInAppPurchaseManager::MakePurchaseAsync(std::string sku) {
  engine::TaskSource<PurchaseAnswer> source;
  MakePurchase(sku, [source](MakePurchaseResultType result, const core::UniqueId& trackingId,
                             meta::PaymentType paymentType) mutable {
    source.TrySet({result, trackingId, paymentType});
  });
  return AwaitAnswer(source.GetTask());
}

void PurchaseManager::ResetStore() {
  for (IInAppPurchaseManager* manager : _managers) manager->ResetStore();
}

IInAppPurchaseManager* PurchaseManager::Find(const std::string& sku) const {
  // The map's values are pointers themselves, so a missing sku is a null outer pointer.
  IInAppPurchaseManager* const* manager = _skuToManager.Find(sku);
  return manager ? *manager : nullptr;
}

bool PurchaseManager::HasAccessToBuy(const std::string& sku) const {
  const IInAppPurchaseManager* manager = Find(sku);
  return manager && manager->HasAccessToBuy(sku);
}

bool PurchaseManager::MakePurchase(const std::string& sku, PurchaseCallback callback) {
  IInAppPurchaseManager* manager = Find(sku);
  return manager && manager->MakePurchase(sku, std::move(callback));
}

bool PurchaseManager::AlreadyBought(const std::string& sku) const {
  const IInAppPurchaseManager* manager = Find(sku);
  return manager && manager->AlreadyBought(sku);
}

void PurchaseManager::GetProducts(ProductsCallback callback) {
  struct Answers {
    std::vector<ItemPtr> Products;
    InitializationResult Result = InitializationResult::Empty;
    size_t Left;
  };
  // Shared by all the callbacks, since managers may answer after this method has returned.
  const auto answers = std::make_shared<Answers>();
  // Set to the full count before the first question. Counting up inside the loop would let a
  // manager that answers at once finish the whole request early.
  answers->Left = _managers.size();
  for (IInAppPurchaseManager* manager : _managers) {
    manager->GetProducts(
        [this, manager, answers, callback](InitializationResult result, const std::vector<ItemPtr>& products) {
          // A manager that fails or has no products adds nothing and doesn't spoil the rest. One
          // Failed and one Success with two products give Success with two; if no manager delivers
          // products, the result stays Empty, even after failures.
          if (result == InitializationResult::Success && !products.empty()) {
            answers->Result = result;
            std::ranges::copy(products, std::back_inserter(answers->Products));
            for (const ItemPtr& product : products)
              _skuToManager.Set(product->GetComponent<InAppPurchaseComponent>()->Sku(), manager);
          }
          if (--answers->Left > 0) return;
          // The type's number is negated, so higher payment types come first; within a type, lower
          // Priority values do. The stable sort keeps the order of arrival for equal pairs.
          std::ranges::stable_sort(answers->Products, {}, [](const ItemPtr& product) {
            const auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
            return std::pair(-static_cast<int32_t>(purchase.PaymentType()), purchase.Priority());
          });
          callback(answers->Result, answers->Products);
        });
  }
}

void InAppPaymentService::Pay(const core::UniqueId& id, const meta::IPrice& price,
                              std::function<void(meta::PaymentResult)> resultCallback) {
  const auto* inAppPrice = engine::As<meta::InAppPrice>(&price);
  if (!inAppPrice) return resultCallback({.Id = id, .Error = ErrorCodes::NotCompatibleItems});
  const auto onPurchased = [resultCallback](MakePurchaseResultType result, const core::UniqueId& trackingId,
                                            meta::PaymentType) {
    // NoError with an empty id means that the player changed his mind. GetErrorCode alone would
    // turn that into None, which reads as paid.
    const bool isCancelled = result == MakePurchaseResultType::NoError && trackingId.IsEmpty();  // not paid
    resultCallback({.Id = trackingId, .Error = isCancelled ? ErrorCodes::ServiceUnavailable : GetErrorCode(result)});
  };
  const bool hasBegun = _inAppPurchaseManager.MakePurchase(inAppPrice->Sku, onPurchased);
  // A purchase that didn't begin won't call back, so the result is given here, with the caller's
  // id because there is no purchase id. The lambda holds its own copy of resultCallback, which
  // keeps this one usable.
  if (!hasBegun) resultCallback({.Id = id, .Error = ErrorCodes::ServiceUnavailable});
}

ErrorCodes InAppPaymentService::CanPay(const meta::IPrice& price) {
  // The kind of price is checked first, because the sku for the other two questions comes from it.
  const auto* inAppPrice = engine::As<meta::InAppPrice>(&price);
  if (!inAppPrice) return ErrorCodes::NotCompatibleItems;
  if (!_inAppPurchaseManager.HasAccessToBuy(inAppPrice->Sku)) return ErrorCodes::ServiceUnavailable;
  return _inAppPurchaseManager.AlreadyBought(inAppPrice->Sku) ? ErrorCodes::ItemAlreadyPurchased : ErrorCodes::None;
}

}  // namespace battle
