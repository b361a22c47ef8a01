#pragma once

#include <unordered_map>
#include <vector>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Time.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/market/MarketCategoryToItemTemplatesMapper.h"
#include "meta/market/MarketRequests.h"

namespace core {
class EventManager;
}
namespace items {
class IItemsManager;
}
namespace meta {
class LobbyShopManager;
}

namespace meta::market {

class MarketLotComponent;
class TradersManager;
struct MarketLotDto;

// Asks the players' market, and adds what the open shops offer. Keeps the last page and all counts for 30 seconds, and
// the player's own lots until they change. Main thread only.
class MarketLotsRequester final : public IMarketRequests, public engine::TaskOwner {
 public:
  // All arguments have to outlive the requester.
  MarketLotsRequester(items::IItemsOperationProcessor& itemsOperationProcessor, const core::TypeResolver& typeResolver,
                      items::IItemsManager& itemsManager, TradersManager& tradersManager,
                      LobbyShopManager& lobbyShopManager, core::EventManager& eventManager,
                      const MarketCategoryToItemTemplatesMapper& marketCategoryToItemTemplatesMapper);
  ~MarketLotsRequester() override;

  engine::Task<LotsPage> GetLotsToBuy(core::UniqueId templateId, int32_t page) override;
  engine::Task<OperationResult> BuyLot(core::UniqueId lotId, int32_t count) override;
  engine::Task<Slots> GetSlots(bool noCache) override;
  engine::Task<OperationResult> CancelLot(core::UniqueId lotId) override;
  engine::Task<Count> GetLotsCount(core::UniqueId categoryId) override;
  engine::Task<Counts> GetLotsCountInsideCategory(items::ItemPtr category) override;
  engine::Task<std::shared_ptr<const MarketConfigurationForClientDto>> GetMarketSettings() override;
  engine::Task<OperationResult> CreateLot(std::vector<core::UniqueId> itemIds, std::vector<int32_t> counts,
                                          items::PriceDto pricePerItem) override;

 private:
  using IdToCount = engine::OrderedMap<core::UniqueId, int32_t>;
  static constexpr double kCacheLifetime = 30;  // seconds
  struct CachedCount {
    engine::UtcTime StoredAt;
    int32_t Count = 0;
  };

  engine::Task<OperationResult> Execute(items::ItemOperationPtr operation);
  bool IsCategory(const core::UniqueId& templateId) const;
  engine::Task<Items> GetOpenShops();
  static bool IsOnSale(const items::Item& article);  // what is sold out still lies in the shop

  // --- Lots
  items::ItemPtr CreateMarketLotFromDto(const MarketLotDto& marketLotDto);
  Items FilterLots(std::span<const MarketLotDto> lots);  // leaves out what can't be read
  static MarketLotComponent* FindLot(const Items& lots, const core::UniqueId& lotId, items::ItemPtr* item = nullptr);
  bool IsPageCached(const core::UniqueId& templateId, int32_t page) const;
  engine::Task<LotsPage> RequestPage(core::UniqueId templateId, int32_t page, int32_t requestNumber);
  void AddShopLots(const Items& shops, const core::UniqueId& templateId);
  void InvalidateCache();
  OperationResult RefuseMissingLot();
  void UpdateBoughtLot(const core::UniqueId& lotId, int32_t count, OperationResult& result);

  // --- Counts
  const CachedCount* FindCount(const core::UniqueId& id) const;  // null when it is unknown or too old
  engine::Task<IdToCount> CountShopItems(bool isCategory, core::UniqueId parentCategoryId, IdToCount idToCount);

  items::IItemsOperationProcessor& _itemsOperationProcessor;
  const core::JsonAbstractionSerializer _serializer;
  items::IItemsManager& _itemsManager;
  TradersManager& _tradersManager;
  LobbyShopManager& _lobbyShopManager;
  core::EventManager& _eventManager;
  const MarketCategoryToItemTemplatesMapper& _marketCategoryToItemTemplatesMapper;
  // Empty until the first GetMarketSettings.
  MarketCategoryToItemTemplatesMapper::IdToIds _categoryIdToItemTemplateIdsMapping;

  // The last page. The items manager may have forgotten items of both lists.
  Items _cachedLots;
  int32_t _cachedPageNumber = 0;
  int32_t _cachedPagesCount = 1;
  engine::UtcTime _cacheTimeStamp;
  engine::Task<LotsPage> _pageRequest;  // the last one
  int32_t _pageRequestNumber = 0;

  // The player's own lots.
  Items _slots;
  int32_t _totalSlotsCount = 0;
  float _tradeRating = 0;
  bool _slotsCacheValid = false;

  std::unordered_map<core::UniqueId, CachedCount> _categoriesCountCache;
};

}  // namespace meta::market
