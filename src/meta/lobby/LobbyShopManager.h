#pragma once

#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/Time.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/Item.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/shops/PriceManagers.h"
#include "meta/state/ShopDto.h"

namespace items {
class NonAuthoritativeItemsOperationProcessor;
}

namespace meta {

class IAlertNotificationManager;
class IMetaServiceSender;
class ShopComponent;

// The player's shops on the client, as items with a ShopComponent that contain the commodities. Requests the shops
// again when one is about to open or close, and checks once a minute whether they have changed. Main thread only.
class LobbyShopManager final : public engine::ITickable, public engine::TaskOwner {
 public:
  // All arguments have to outlive the manager.
  LobbyShopManager(IMetaServiceSender& metaServiceSender, const INpcBioDataRepository& npcBioDataRepository,
                   IAlertNotificationManager& alertNotificationManager, core::EventManager& eventManager);
  ~LobbyShopManager() override;

  // Call it with the data that was loaded for the shelter, and with what the player buys and sells with (null while he
  // can't). Before that the manager does nothing.
  void InitializeFrom(items::IItemsManager& itemsManager, std::vector<ShopDto> shops,
                      items::NonAuthoritativeItemsOperationProcessor* operationProcessor = nullptr);
  void Tick() override;

  // The shop with its commodities; requests them from the meta server if they are unknown. Null for an unknown shop, or
  // if the shop is just opening or closing.
  engine::Task<items::ItemPtr> GetShopDetails(core::UniqueId shopId);

  // --- The shops, in their order. Unknown shops are null or have an empty id

  const ShopComponent* TryGetShopDetailsWithoutUpdate(const core::UniqueId& shopId) const;
  items::Item* GetShop(const core::UniqueId& shopId) const;
  bool ContainsShop(const core::UniqueId& shopId) const { return GetShop(shopId); }
  std::vector<core::UniqueId> GetShopIds() const;
  core::UniqueId GetFirstShopId() const;
  bool IsFirstShop(const core::UniqueId& shopId) const { return IndexOf(shopId) == 0; }
  bool IsLastShop(const core::UniqueId& shopId) const { return IndexOf(shopId) + 1 == std::ssize(_shops); }
  core::UniqueId GetPreviousShopId(const core::UniqueId& shopId) const { return GetNeighbour(shopId, -1); }
  core::UniqueId GetNextShopId(const core::UniqueId& shopId) const { return GetNeighbour(shopId, 1); }
  core::UniqueId FindShopIdByShopTemplateDataId(const core::UniqueId& shopTemplateDataId) const;
  // The shop whose merchant is present in the shelter.
  core::UniqueId GetShopIdWithActiveMerchant() const;

  // --- Shops with news for the player

  bool HasShopNotification(const core::UniqueId& shopId) const;
  bool HasAlertForPreviousShop(const core::UniqueId& shopId) const;
  bool HasAlertForNextShop(const core::UniqueId& shopId) const;
  core::UniqueId TryGetFirstShopWithNotification() const;  // the screen opens this shop first

 private:
  ptrdiff_t IndexOf(const core::UniqueId& shopId) const;  // -1 for an unknown shop
  core::UniqueId GetNeighbour(const core::UniqueId& shopId, ptrdiff_t step) const;
  static ShopComponent& ComponentOf(items::Item& shop);
  bool HasShopNotification(std::span<const items::ItemPtr> shops) const;

  void ApplyState(engine::FunctionRef<void()> change) const;
  void Reload();
  engine::Task<> RequestShops();
  void UpdateLocalShops(std::vector<ShopDto> shops);
  items::ItemPtr CreateShop(const ShopDto& dto);
  void ComputeNearestUpdate();
  engine::Task<> CheckShopsState();
  engine::Task<items::ItemPtr> RequestDetails(core::UniqueId shopId);
  void SetPricelist(items::Item& shop, PricelistDto pricelist);
  void DeactivateExpiredNotifications();

  IMetaServiceSender& _metaServiceSender;
  const INpcBioDataRepository& _npcBioDataRepository;
  IAlertNotificationManager& _alertNotificationManager;
  core::EventManager& _eventManager;
  items::IItemsManager* _itemsManager = nullptr;
  items::NonAuthoritativeItemsOperationProcessor* _operationProcessor = nullptr;
  std::vector<items::ItemPtr> _shops;
  engine::Task<> _reloading;
  std::vector<std::pair<core::UniqueId, engine::Task<items::ItemPtr>>> _cachedRequests;  // for GetShopDetails
  bool _updateShopsRequested = false;
  engine::UtcTime _nearestUpdate = engine::UtcTime::Max();
  engine::UtcTime _lastCheckShopsState = engine::UtcTime::Max();
};

// The shops of the client's shelter were loaded again.
class ShopsUpdatedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShopsUpdatedEventArgs)
};

// The prices that the shelter's shop for selling pays, for screens of the shelter.
class LobbyPriceManager final : public IPriceManager, public engine::TaskOwner {
 public:
  // All arguments have to outlive the manager.
  LobbyPriceManager(LobbyShopManager& lobbyShopManager, items::IItemsManager& itemsManager,
                    core::EventManager& eventManager, const items::ShopSettingsData& shopSettings);
  ~LobbyPriceManager() override;

  // Called automatically whenever the shops were loaded.
  engine::Task<> ConfigurePriceManager();

  bool ConfigureSellPrices(const items::IItemsContainer& container) override {
    return _priceManager && _priceManager->ConfigurePrices(container);
  }
  bool ConfigurePrices(const items::Equipment& equipment) override {
    return _priceManager && _priceManager->ConfigurePrices(equipment);
  }
  bool ConfigureSellPrice(items::Item& item) override { return _priceManager && _priceManager->ConfigurePrice(item); }

 private:
  LobbyShopManager& _lobbyShopManager;
  items::IItemsManager& _itemsManager;
  core::EventManager& _eventManager;
  const items::ShopSettingsData& _shopSettings;
  std::optional<SellPriceManager> _priceManager;
};

}  // namespace meta
