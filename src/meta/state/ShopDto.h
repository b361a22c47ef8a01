#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "meta/state/AccountShop.h"

// The shops of the shelter, as clients receive them.
namespace meta {

struct ShopDto {
  ENGINE_RECORD(ShopDto)
  core::UniqueId Id;  // the id of the AccountShop
  core::UniqueId ShopTemplateDataId;
  core::UniqueId TemplateId;  // of the item that represents the shop
  int32_t OrderNumber = 0;
  core::UniqueId NpcBioId;
  ShopStatus Status = ShopStatus::Opened;
  engine::UtcTime NextStatusWillBeAtUtc;                // the maximum: never
  engine::OrderedMap<core::UniqueId, int32_t> Balance;  // currencies left for buying, by their template
  std::optional<core::LocalizedReference> UnlockRequirementMessage;
  bool InAppShop = false;
  bool IsScheduled = false;
  bool DoNotOpenAutomatically = false;
  bool SpawnAsBotInShelter = false;
  bool HideBotInShelterWhenClosed = false;
  bool HideCountdownTimer = false;
  bool HideInInterface = false;
};

// The commodities of a shop, and the items that it buys. The prices are final.
struct PricelistDto {
  ENGINE_RECORD(PricelistDto)
  std::vector<CommodityDto> Commodities;
  float AuthenticatorChipLevelCoefficient = 0;
  std::vector<SellToShopData> SellToShopDatas;
};

}  // namespace meta
