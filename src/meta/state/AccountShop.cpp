/*
 * Describes the records for an account's shops: the state of a shop, and the pricelist with what
 * it sells and what it takes from players. AccountShop::PricelistId refers to the Id of an
 * AccountPricelist, so the two records are separate and have to be looked up by that id. The
 * functions only register names, members and, for commodities, keys; they compute nothing.
 */
#include "meta/state/AccountShop.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<ShopStatus>& t) {
  t.Value("Opened", ShopStatus::Opened).Value("Closed", ShopStatus::Closed).Value("Locked", ShopStatus::Locked);
}

// The names repeat the members' spelling exactly, including the mix of Pricelist and PriceList.
void AccountShop::Describe(engine::TypeBuilder<AccountShop>& t) {
  t.Field("Id", &AccountShop::Id);
  t.Field("ShopTemplateId", &AccountShop::ShopTemplateId);
  t.Field("PricelistId", &AccountShop::PricelistId);
  t.Field("Status", &AccountShop::Status);
  t.Field("LastStartTimeAtUtc", &AccountShop::LastStartTimeAtUtc);
  t.Field("StatusChangedAtUtc", &AccountShop::StatusChangedAtUtc);
  t.Field("IsInAppShop", &AccountShop::IsInAppShop);
  t.Field("DoNotOpenAutomatically", &AccountShop::DoNotOpenAutomatically);
  t.Field("UpdatePriceListOnNextRequest", &AccountShop::UpdatePriceListOnNextRequest);
  t.Field("PricelistUpdatedAtUtc", &AccountShop::PricelistUpdatedAtUtc);
  t.Field("PricelistTemplateTimestampUtc", &AccountShop::PricelistTemplateTimestampUtc);
  t.Field("Balance", &AccountShop::Balance);
  t.Field("AccountLevel", &AccountShop::AccountLevel);
}

void SellToShopData::Describe(engine::TypeBuilder<SellToShopData>& t) {
  t.Field("PriceCoefficient", &SellToShopData::PriceCoefficient);
  t.Field("Filter", &SellToShopData::Filter);
}

// Unlike the other records here, commodities also have numeric keys. They run from 0 to 6, so 7 is
// the next free one for a new field.
void CommodityDto::Describe(engine::TypeBuilder<CommodityDto>& t) {
  t.Field("Id", &CommodityDto::Id).Key(0);
  t.Field("Price", &CommodityDto::Price).Key(1);
  t.Field("ItemDto", &CommodityDto::ItemDto).Key(2);
  t.Field("ItemsContainerDto", &CommodityDto::ItemsContainerDto).Key(3);
  t.Field("Count", &CommodityDto::Count).Key(4);
  t.Field("PositionViewPriority", &CommodityDto::PositionViewPriority).Key(5);
  t.Field("DataId", &CommodityDto::DataId).Key(6);
}

void AccountPricelist::Describe(engine::TypeBuilder<AccountPricelist>& t) {
  t.Field("Id", &AccountPricelist::Id);
  t.Field("Commodities", &AccountPricelist::Commodities);
  t.Field("BuyFromShopPriceCoefficient", &AccountPricelist::BuyFromShopPriceCoefficient);
  t.Field("SellToShopDatas", &AccountPricelist::SellToShopDatas);
  t.Field("AuthenticatorChipLevelCoefficient", &AccountPricelist::AuthenticatorChipLevelCoefficient);
}

}  // namespace meta
