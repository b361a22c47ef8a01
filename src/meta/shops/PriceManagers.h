#pragma once

#include <optional>

#include "meta/shops/SellPriceManager.h"

namespace core {
class EventManager;
class JsonAbstractionSerializer;
}  // namespace core

namespace meta {

struct SessionPricelistDto;

// Sets selling prices on items before the client's screens show them. Returns false while the prices are unknown.
class IPriceManager {
 public:
  virtual ~IPriceManager() = default;

  virtual bool ConfigureSellPrices(const items::IItemsContainer& container) = 0;
  virtual bool ConfigurePrices(const items::Equipment& equipment) = 0;
  virtual bool ConfigureSellPrice(items::Item& item) = 0;
};

// The selling prices of a raid.
class SessionPriceManager final : public IPriceManager {
 public:
  // All arguments have to outlive the manager.
  SessionPriceManager(items::IItemsManager& itemsManager, const items::ShopSettingsData& shopSettings,
                      const core::JsonAbstractionSerializer& serializer)
      : _itemsManager(itemsManager), _shopSettings(shopSettings), _serializer(serializer) {}

  // `pricelist` comes from the server. If it has no rules, the prices don't change.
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

// Updates the prices of weapons when their modules change.
class ChangedSlotContainersPriceUpdater {
 public:
  // All arguments have to outlive the updater.
  ChangedSlotContainersPriceUpdater(core::EventManager& eventManager, const items::IItemsManager& itemsManager,
                                    IPriceManager& priceManager);
  ~ChangedSlotContainersPriceUpdater();
  ChangedSlotContainersPriceUpdater(const ChangedSlotContainersPriceUpdater&) = delete;
  ChangedSlotContainersPriceUpdater& operator=(const ChangedSlotContainersPriceUpdater&) = delete;

 private:
  core::EventManager& _eventManager;
};

}  // namespace meta
