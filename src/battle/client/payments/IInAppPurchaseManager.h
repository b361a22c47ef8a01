#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "items/model/Item.h"
#include "items/operations/processing/ErrorCodes.h"
#include "meta/purchases/InAppPurchaseComponent.h"

namespace engine {
template <class T>
class Task;
}

namespace battle {

enum class MakePurchaseResultType : int32_t { NoError = 0, UnknownError = 1, ContactSupport = 2, ReloginRequired = 3 };
items::ErrorCodes GetErrorCode(MakePurchaseResultType result);

// How a purchase has ended. Without an error and an id the player has changed his mind.
struct PurchaseAnswer {
  MakePurchaseResultType Result = MakePurchaseResultType::UnknownError;
  core::UniqueId TrackingId;
  meta::PaymentType PaymentType = meta::PaymentType::Store;
};

// The result of loading the products.
enum class InitializationResult : int32_t { Empty = 0, Success = 1, PurchasingUnavailable = 2, Failed = 3 };

// Lists and sells products that are paid outside the game. Each product is an item with an InAppPurchaseComponent. Main
// thread only. Callbacks are called once, at once or later, but never after the manager was destroyed.
class IInAppPurchaseManager {
 public:
  using ProductsCallback =
      std::function<void(InitializationResult result, const std::vector<items::ItemPtr>& products)>;
  // `trackingId` is the id of the purchase; it is empty when nothing was granted.
  using PurchaseCallback = std::function<void(MakePurchaseResultType result, const core::UniqueId& trackingId,
                                              meta::PaymentType paymentType)>;

  virtual ~IInAppPurchaseManager() = default;

  // The next GetProducts loads the products again.
  virtual void ResetStore() = 0;
  virtual bool HasAccessToBuy(const std::string& sku) const = 0;
  virtual void GetProducts(ProductsCallback callback) = 0;
  // False when the purchase can't begin; the callback isn't called then.
  virtual bool MakePurchase(const std::string& sku, PurchaseCallback callback) = 0;
  // The same for coroutines. What can't begin, or is dropped, gives an UnknownError.
  engine::Task<PurchaseAnswer> MakePurchaseAsync(std::string sku);
  virtual bool AlreadyBought(const std::string& sku) const = 0;
};

}  // namespace battle
