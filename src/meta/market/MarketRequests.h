#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace meta::market {

struct MarketConfigurationForClientDto;

// The client's questions to the players' market. Offers are items with a CommodityComponent and the components of
// MarketComponents.h. ErrorCodes::ServiceUnavailable tells that the market can't be reached.
class IMarketRequests {
 public:
  using Items = std::vector<items::ItemPtr>;

  struct LotsPage {
    int32_t PagesCount = 0;
    Items Lots;
    items::ErrorCodes Error = items::ErrorCodes::None;
  };
  // The player's own lots.
  struct Slots {
    int32_t SlotsCount = 0;  // how many lots the player can have
    Items Lots;
    float Rating = 0;
    items::ErrorCodes Error = items::ErrorCodes::None;
  };
  // Success is only true when the market agreed.
  using OperationResult = items::IItemsOperationProcessor::OperationResult;
  struct Count {
    int32_t Value = 0;
    items::ErrorCodes Error = items::ErrorCodes::None;
  };
  struct Counts {
    // By the templates directly inside the category, and the sum by the category's own template. Nothing on an error.
    std::optional<engine::OrderedMap<core::UniqueId, int32_t>> IdToCount;
    items::ErrorCodes Error = items::ErrorCodes::None;
  };

  virtual ~IMarketRequests() = default;

  // Pages count from 0. The id is that of an item's template or a category.
  virtual engine::Task<LotsPage> GetLotsToBuy(core::UniqueId templateId, int32_t page) = 0;
  virtual engine::Task<OperationResult> BuyLot(core::UniqueId lotId, int32_t count) = 0;
  virtual engine::Task<Slots> GetSlots(bool noCache) = 0;
  virtual engine::Task<OperationResult> CancelLot(core::UniqueId lotId) = 0;
  virtual engine::Task<Count> GetLotsCount(core::UniqueId categoryId) = 0;
  virtual engine::Task<Counts> GetLotsCountInsideCategory(items::ItemPtr category) = 0;
  // Null on errors.
  virtual engine::Task<std::shared_ptr<const MarketConfigurationForClientDto>> GetMarketSettings() = 0;
  virtual engine::Task<OperationResult> CreateLot(std::vector<core::UniqueId> itemIds, std::vector<int32_t> counts,
                                                  items::PriceDto pricePerItem) = 0;
};

}  // namespace meta::market
