#include "meta/shops/PriceManagers.h"

#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "items/components/EconomicComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsManager.h"
#include "meta/shops/SessionPricelistDto.h"

namespace meta {

void SessionPriceManager::InitializeFrom(const SessionPricelistDto& pricelist) {
  if (pricelist.SellToShopDatasJson.find_first_not_of(" \t\r\n") == std::string::npos) return;
  _sellPriceManager.emplace(_itemsManager, _shopSettings,
                            _serializer.DeserializeObject<std::vector<SellToShopData>>(pricelist.SellToShopDatasJson),
                            pricelist.AuthenticatorChipLevelCoefficient);
}

ChangedSlotContainersPriceUpdater::ChangedSlotContainersPriceUpdater(core::EventManager& eventManager,
                                                                     const items::IItemsManager& itemsManager,
                                                                     IPriceManager& priceManager)
    : _eventManager(eventManager) {
  // Renews the prices of a weapon, a module or a magazine, and of all items that contain it as a part.
  const auto renew = [&itemsManager, &priceManager](const core::UniqueId& itemId) {
    const auto hasParts = [](const items::Item& item) {
      return items::GetSlots(item) || item.HasComponent<items::MagazineComponent>();
    };
    for (items::Item* item = itemsManager.Find(itemId); item && hasParts(*item); item = item->Parent()) {
      item->TryRemoveComponent<items::CommodityComponent>();
      priceManager.ConfigureSellPrice(*item);
    }
  };
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [renew](const auto& changed) { renew(changed.ContainerItemId); }, this);
  _eventManager.Subscribe<items::ItemChangedEventArgs>([renew](const auto& changed) { renew(changed.ItemId); }, this);
}

ChangedSlotContainersPriceUpdater::~ChangedSlotContainersPriceUpdater() {
  _eventManager.UnsubscribeByKey(this);
}

}  // namespace meta
