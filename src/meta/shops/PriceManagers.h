#pragma once

#include <optional>

#include "meta/shops/SellPriceManager.h"

namespace core {
class EventManager;
class JsonAbstractionSerializer;
}  // namespace core

namespace meta {

struct SessionPricelistDto;

// Puts prices on the items that the client's screens are about to show. False as long as it knows none.
class IPriceManager {
 public:
  virtual ~IPriceManager() = default;

  virtual bool ConfigureSellPrices(const items::IItemsContainer& container) = 0;
  virtual bool ConfigurePrices(const items::Equipment& equipment) = 0;
  virtual bool ConfigureSellPrice(items::Item& item) = 0;
};

// Those of a raid.
class SessionPriceManager final : public IPriceManager {
 public:
  // All of these have to outlive it.
  SessionPriceManager(items::IItemsManager& itemsManager, const items::ShopSettingsData& shopSettings,
                      const core::JsonAbstractionSerializer& serializer)
      : _itemsManager(itemsManager), _shopSettings(shopSettings), _serializer(serializer) {}

  // With what the server says. Without rules the prices stay as they are.
  void InitializeFrom(const SessionPricelistDto& pricelist);

  bool ConfigureSellPrices(const items::IItemsContainer& container) override {
    return _sellPriceManager && _sellPriceManager->ConfigurePrices(container);
  }
  bool ConfigurePrices(const items::Equipment& equipment) override {
    return _sellPriceManager && _sellPriceManager->ConfigurePrices(equipment);
  }
  bool ConfigureSellPrice(items::Item& item) override {
    return _sellPriceManager && _sellPriceManager->ConfigurePrice(item);
  }

 private:
  items::IItemsManager& _itemsManager;
  const items::ShopSettingsData& _shopSettings;
  const core::JsonAbstractionSerializer& _serializer;
  std::optional<SellPriceManager> _sellPriceManager;
};

// Prices weapons anew when their modules change.
class ChangedSlotContainersPriceUpdater {
 public:
  // All of these have to outlive it.
  ChangedSlotContainersPriceUpdater(core::EventManager& eventManager, const items::IItemsManager& itemsManager,
                                    IPriceManager& priceManager);
  ~ChangedSlotContainersPriceUpdater();
  ChangedSlotContainersPriceUpdater(const ChangedSlotContainersPriceUpdater&) = delete;
  ChangedSlotContainersPriceUpdater& operator=(const ChangedSlotContainersPriceUpdater&) = delete;

 private:
  core::EventManager& _eventManager;
};

}  // namespace meta
