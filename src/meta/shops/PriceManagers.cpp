/*
 * Creates the raid's selling rules from the server's price list, and renews the prices of items
 * whose slots change. Until InitializeFrom has received rules, SessionPriceManager answers false
 * to each request for prices.
 */
#include "meta/shops/PriceManagers.h"

#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "items/components/EconomicComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsManager.h"
#include "meta/shops/SessionPricelistDto.h"

namespace meta {

void SessionPriceManager::InitializeFrom(const SessionPricelistDto& pricelist) {
  // Blank text would not parse as a list of rules; rules from an earlier call stay in use.
  if (pricelist.SellToShopDatasJson.find_first_not_of(" \t\r\n") == std::string::npos) return;
  _sellPriceManager.emplace(_itemsManager, _shopSettings,
                            _serializer.DeserializeObject<std::vector<SellToShopData>>(pricelist.SellToShopDatasJson),
                            pricelist.AuthenticatorChipLevelCoefficient);
}

ChangedSlotContainersPriceUpdater::ChangedSlotContainersPriceUpdater(core::EventManager& eventManager,
                                                                     const items::IItemsManager& itemsManager,
                                                                     IPriceManager& priceManager)
    : _eventManager(eventManager) {
  // The subscription is keyed by this object, so the destructor can remove it before the captured
  // references go stale.
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [&itemsManager, &priceManager](const auto& changed) {
        // Also renews the prices of all items that contain the changed one as a module.
        for (items::Item* item = itemsManager.Find(changed.ContainerItemId); item && items::GetSlots(*item);
             item = item->Parent()) {
          // The old price goes first. For a sight on a rifle in a backpack without slots, the loop
          // renews sight and rifle, then stops at the backpack.
          item->TryRemoveComponent<items::CommodityComponent>();
          priceManager.ConfigureSellPrice(*item);
        }
      },
      this);
}

ChangedSlotContainersPriceUpdater::~ChangedSlotContainersPriceUpdater() {
  _eventManager.UnsubscribeByKey(this);
}

}  // namespace meta
