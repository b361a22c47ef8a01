#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {

struct StoreProduct {
  std::string id;
  bool isConsumable = false;
};

// The store's data of a product.
struct StoreOffer {
  std::string priceText;  // for showing it to the player
  std::string price;      // a decimal number: "4.99"
  std::string currency;   // the ISO code
  bool canBeBought = false;
  bool hasReceipt = false;
};

enum class StoreState : uint8_t { Ready, PurchasingUnavailable, NoProducts, Failed };
enum class PurchaseFailure : uint8_t { Other, CancelledByPlayer };

// Sells products for money. Main thread only; callbacks are called once, events at any time, both in later frames.
class IStore {
 public:
  virtual ~IStore() = default;

  // Call it before all other functions. `error` is empty after a success.
  virtual void StartServices(std::string_view environment, std::function<void(std::string error)> done) = 0;
  virtual void Initialize(const std::vector<StoreProduct>& products,
                          std::function<void(StoreState state, std::string message)> done) = 0;
  virtual std::optional<StoreOffer> Offer(std::string_view id) const = 0;
  virtual void Buy(std::string_view id) = 0;  // the result is reported by Arrived or Failed
  // Call it when the player has received the product: until then, the purchase arrives again at every start.
  virtual void Confirm(std::string_view id) = 0;

  Event<const std::string& /*id*/, const std::string& /*receipt*/> Arrived;
  Event<const std::string& /*id*/, PurchaseFailure, const std::string& /*message*/> Failed;
};

class NoStore final : public IStore, public TaskOwner {
 public:
  ~NoStore() override { EndTasks(); }

  void StartServices(std::string_view environment, std::function<void(std::string error)> done) override;
  void Initialize(const std::vector<StoreProduct>& products,
                  std::function<void(StoreState state, std::string message)> done) override;
  std::optional<StoreOffer> Offer(std::string_view) const override { return std::nullopt; }
  void Buy(std::string_view id) override;
  void Confirm(std::string_view) override {}
};

}  // namespace engine
