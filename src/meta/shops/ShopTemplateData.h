#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "items/spawn/RandomByCriteriaSettings.h"
#include "meta/state/AccountShop.h"

namespace items {
class IItemAtSpawnPoint;
}

// The design data of shops. Every account has its own state of each shop.
namespace meta {

// A commodity that a shop may have.
struct CommodityData {
  ENGINE_RECORD(CommodityData)
  std::string Id;
  int32_t Count = 0;  // in stock; negative: no limit
  float BuyFromShopPriceCoefficient = 0;
  float Chance = 0;                         // that the shop has the commodity
  items::ItemsFilterPtr UnlockRequirement;  // for the account's items
  std::shared_ptr<const items::IItemAtSpawnPoint> Item;
  int32_t PositionViewPriority = 0;  // lower ones come first
};

struct PricelistTemplateData {
  ENGINE_RECORD(PricelistTemplateData)
  float AuthenticatorChipLevelCoefficient = 0;  // part of a chip's price that is paid for each of its levels
  std::vector<SellToShopData> SellToShopDatas;
  float BuyFromShopPriceCoefficient = 0;  // for all commodities, times their own
  std::vector<CommodityData> Commodities;
  std::vector<items::ItemsFilterPtr> ForceHideFilters;  // items that match are never sold
  engine::UtcTime UpdatedAtUtc;                         // older commodities are generated again
};

struct ShopTemplateData {
  ENGINE_RECORD(ShopTemplateData)
  core::UniqueId Id;
  // The opening time as a cron expression, in UTC. If empty, WorkDuration and RestDuration alternate.
  std::string WorkSchedule;
  int32_t WorkDuration = 0;  // seconds
  int32_t RestDuration = 0;
  engine::OrderedMap<core::UniqueId, int32_t> ShopBalance;  // money for buying, by the currencies' templates
  int32_t OrderNumber = 0;                                  // in the list of shops
  core::UniqueId NpcBioId;
  bool InAppShop = false;               // sells products of the platform's store
  bool DoNotOpenAutomatically = false;  // even with new commodities
  bool SpawnAsBotInShelter = false;
  bool HideBotInShelterWhenClosed = false;
  bool HideCountdownTimer = false;
  PricelistTemplateData PricelistTemplate;
  bool ForSession = false;  // only for traders in raids
  bool HideWhenLocked = false;
  bool HideWhenClosed = false;  // Locked instead of Closed between its hours
  bool HideInInterface = false;
  items::ItemsFilterPtr UnlockRequirements;  // for the account's items
  core::LocalizedReference UnlockRequirementsMessage;

  const core::UniqueId& GetId() const { return Id; }
  bool IsScheduledByCron() const { return !WorkSchedule.empty(); }
};

class IShopTemplateDataRepository : public core::IMultiObjectDataRepository<ShopTemplateData, core::UniqueId> {};

class ShopTemplateDataRepository final
    : public core::MultiObjectDataRepository<ShopTemplateData, core::UniqueId, IShopTemplateDataRepository> {
 public:
  std::string_view FilePath() const override { return "shop_templates.json"; }
};

// The chances of items that shops select by criteria.
class IShopRandomByCriteriaSettingsDataRepository : public items::RandomByCriteriaSettings {};

class ShopRandomByCriteriaSettingsDataRepository final
    : public core::MultiObjectDataRepository<items::RandomByCriteriaSettingsData, core::UniqueId,
                                             IShopRandomByCriteriaSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "shop_random_by_criteria_settings.json"; }
};

}  // namespace meta
