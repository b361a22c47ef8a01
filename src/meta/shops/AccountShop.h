#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/filters/IItemsFilter.h"

// The shops of the shelter as one account knows them.
namespace meta {

enum class ShopStatus : int32_t { Opened = 0, Closed = 1, Locked = 2 };
void Describe(engine::TypeBuilder<ShopStatus>& t);

struct AccountShop {
  ENGINE_RECORD(AccountShop)
  core::UniqueId Id;
  core::UniqueId ShopTemplateId;
  core::UniqueId PricelistId;  // of its AccountPricelist
  ShopStatus Status = ShopStatus::Opened;
  engine::UtcTime LastStartTimeAtUtc;
  engine::UtcTime StatusChangedAtUtc;
  bool IsInAppShop = false;
  bool DoNotOpenAutomatically = false;
  bool UpdatePriceListOnNextRequest = false;
  engine::UtcTime PricelistUpdatedAtUtc;
  engine::UtcTime PricelistTemplateTimestampUtc;
  engine::OrderedMap<core::UniqueId, int32_t> Balance;  // what it can still pay, by currency template
  int32_t AccountLevel = 0;                             // when the status changed
};

// What players may sell, and for which part of its price.
struct SellToShopData {
  ENGINE_RECORD(SellToShopData)
  float PriceCoefficient = 0;
  items::ItemsFilterPtr Filter;
};

// One article on offer.
struct CommodityDto {
  ENGINE_RECORD(CommodityDto)
  core::UniqueId Id;
  items::PriceDto Price;  // of one
  items::ItemDto ItemDto;
  std::optional<items::ItemsContainerDto> ItemsContainerDto;
  int32_t Count = 0;  // negative without a limit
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
