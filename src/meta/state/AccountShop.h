#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsFilter.h"

// The shops of the shelter, as each account has them.
namespace meta {

enum class ShopStatus : int32_t { Opened = 0, Closed = 1, Locked = 2 };
void Describe(engine::TypeBuilder<ShopStatus>& t);

struct AccountShop {
  ENGINE_RECORD(AccountShop)
  core::UniqueId Id;
  core::UniqueId ShopTemplateId;
  core::UniqueId PricelistId;  // of the AccountPricelist
  ShopStatus Status = ShopStatus::Opened;
  engine::UtcTime LastStartTimeAtUtc;
  engine::UtcTime StatusChangedAtUtc;
  bool IsInAppShop = false;
  bool DoNotOpenAutomatically = false;
  bool UpdatePriceListOnNextRequest = false;
  engine::UtcTime PricelistUpdatedAtUtc;
  engine::UtcTime PricelistTemplateTimestampUtc;
  engine::OrderedMap<core::UniqueId, int32_t> Balance;  // currencies left for buying, by their template
  int32_t AccountLevel = 0;                             // at the last change of the status
};

// The items that players may sell, and the part of their price that the shop pays.
struct SellToShopData {
  ENGINE_RECORD(SellToShopData)
  float PriceCoefficient = 0;
  items::ItemsFilterPtr Filter;
};

// A commodity that a shop sells.
struct CommodityDto {
  ENGINE_RECORD(CommodityDto)
  core::UniqueId Id;
  items::PriceDto Price;  // for one unit
  items::ItemDto ItemDto;
  std::optional<items::ItemsContainerDto> ItemsContainerDto;
  int32_t Count = 0;  // negative: no limit
  int32_t PositionViewPriority = 0;
  std::optional<std::string> DataId;
};

struct AccountPricelist {
  ENGINE_RECORD(AccountPricelist)
  core::UniqueId Id;
  std::vector<CommodityDto> Commodities;
  float BuyFromShopPriceCoefficient = 0;
  std::vector<SellToShopData> SellToShopDatas;
  float AuthenticatorChipLevelCoefficient = 0;
};

}  // namespace meta
