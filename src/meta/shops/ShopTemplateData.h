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
#include "meta/shops/AccountShop.h"

namespace items {
class IItemAtSpawnPoint;
}

// The shops of the game. Of each, every account has one of its own.
namespace meta {

// An article that a shop may have on offer.
struct CommodityData {
  ENGINE_RECORD(CommodityData)
  std::string Id;
  int32_t Count = 0;  // in stock; negative without a limit
  float BuyFromShopPriceCoefficient = 0;
  float Chance = 0;                         // of being on offer
  items::ItemsFilterPtr UnlockRequirement;  // asked of the account's items
  std::shared_ptr<const items::IItemAtSpawnPoint> Item;
  int32_t PositionViewPriority = 0;  // lower ones are shown first
};

struct PricelistTemplateData {
  ENGINE_RECORD(PricelistTemplateData)
  float AuthenticatorChipLevelCoefficient = 0;  // chips are bought for that part of their price for each level
  std::vector<SellToShopData> SellToShopDatas;
  float BuyFromShopPriceCoefficient = 0;  // for all commodities, besides their own
  std::vector<CommodityData> Commodities;
  std::vector<items::ItemsFilterPtr> ForceHideFilters;  // what they accept is never on offer
  engine::UtcTime UpdatedAtUtc;                         // older offers are renewed
};

struct ShopTemplateData {
  ENGINE_RECORD(ShopTemplateData)
  core::UniqueId Id;
  // When it opens: a cron expression for UTC. Without one it is open and closed by turns.
  std::string WorkSchedule;
  int32_t WorkDuration = 0;  // seconds
  int32_t RestDuration = 0;
  engine::OrderedMap<core::UniqueId, int32_t> ShopBalance;  // what it can spend, by currency template
  int32_t OrderNumber = 0;                                  // among the shops
  core::UniqueId NpcBioId;
  bool InAppShop = false;               // sells products of the store
  bool DoNotOpenAutomatically = false;  // when there is something new
  bool SpawnAsBotInShelter = false;
  bool HideBotInShelterWhenClosed = false;
  bool HideCountdownTimer = false;
  PricelistTemplateData PricelistTemplate;
  bool ForSession = false;  // for the traders of raids: no account has such a shop
  bool HideWhenLocked = false;
  bool HideWhenClosed = false;  // then it is locked between its hours
  bool HideInInterface = false;
  items::ItemsFilterPtr UnlockRequirements;  // asked of the account's items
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

// How likely items are that shops draw by criteria.
class IShopRandomByCriteriaSettingsDataRepository : public items::RandomByCriteriaSettings {};

class ShopRandomByCriteriaSettingsDataRepository final
    : public core::MultiObjectDataRepository<items::RandomByCriteriaSettingsData, core::UniqueId,
                                             IShopRandomByCriteriaSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "shop_random_by_criteria_settings.json"; }
};

}  // namespace meta
