/*
 * Describes the design data of shops to the type system, from the shop down to its pricelist and
 * the commodities in it. ShoppingManagerUtils and ShopUpdate read these values to run each
 * account's own copy of a shop.
 */
#include "meta/shops/ShopTemplateData.h"

#include "engine/types/TypeBuilder.h"
#include "items/spawn/ItemPresets.h"

namespace meta {

void CommodityData::Describe(engine::TypeBuilder<CommodityData>& t) {
  t.Field("Id", &CommodityData::Id);
  t.Field("Count", &CommodityData::Count);
  t.Field("BuyFromShopPriceCoefficient", &CommodityData::BuyFromShopPriceCoefficient);
  t.Field("Chance", &CommodityData::Chance);
  t.Field("UnlockRequirement", &CommodityData::UnlockRequirement);
  t.Field("Item", &CommodityData::Item);
  t.Field("PositionViewPriority", &CommodityData::PositionViewPriority);
}

void PricelistTemplateData::Describe(engine::TypeBuilder<PricelistTemplateData>& t) {
  t.Field("AuthenticatorChipLevelCoefficient", &PricelistTemplateData::AuthenticatorChipLevelCoefficient);
  t.Field("SellToShopDatas", &PricelistTemplateData::SellToShopDatas);
  t.Field("BuyFromShopPriceCoefficient", &PricelistTemplateData::BuyFromShopPriceCoefficient);
  t.Field("Commodities", &PricelistTemplateData::Commodities);
  t.Field("ForceHideFilters", &PricelistTemplateData::ForceHideFilters);
  // Compared with the timestamp in the account's shop: a later time here marks the shop for new
  // commodities, even if its status doesn't change.
  t.Field("UpdatedAtUtc", &PricelistTemplateData::UpdatedAtUtc);
}

void ShopTemplateData::Describe(engine::TypeBuilder<ShopTemplateData>& t) {
  t.Field("Id", &ShopTemplateData::Id);
  t.Field("WorkSchedule", &ShopTemplateData::WorkSchedule);
  // Used in both modes: the length of an opening that the cron expression starts, or the open part
  // of the cycle.
  t.Field("WorkDuration", &ShopTemplateData::WorkDuration);
  t.Field("RestDuration", &ShopTemplateData::RestDuration);
  t.Field("ShopBalance", &ShopTemplateData::ShopBalance);
  t.Field("OrderNumber", &ShopTemplateData::OrderNumber);
  t.Field("NpcBioId", &ShopTemplateData::NpcBioId);
  t.Field("InAppShop", &ShopTemplateData::InAppShop);
  t.Field("DoNotOpenAutomatically", &ShopTemplateData::DoNotOpenAutomatically);
  t.Field("SpawnAsBotInShelter", &ShopTemplateData::SpawnAsBotInShelter);
  t.Field("HideBotInShelterWhenClosed", &ShopTemplateData::HideBotInShelterWhenClosed);
  t.Field("HideCountdownTimer", &ShopTemplateData::HideCountdownTimer);
  t.Field("PricelistTemplate", &ShopTemplateData::PricelistTemplate);
  // GetShops skips these templates before it looks for the account's state, so it creates no shop
  // for them.
  t.Field("ForSession", &ShopTemplateData::ForSession);
  t.Field("HideWhenLocked", &ShopTemplateData::HideWhenLocked);
  // Gives a scheduled shop the status Locked between its hours. That alone doesn't take it off the
  // list: GetShops leaves it out only if HideWhenLocked is set too.
  t.Field("HideWhenClosed", &ShopTemplateData::HideWhenClosed);
  // The shop stays in the list, with this flag passed on to the client, but sends no notification
  // when it unlocks.
  t.Field("HideInInterface", &ShopTemplateData::HideInInterface);
  t.Field("UnlockRequirements", &ShopTemplateData::UnlockRequirements);
  t.Field("UnlockRequirementsMessage", &ShopTemplateData::UnlockRequirementsMessage);
}

}  // namespace meta
