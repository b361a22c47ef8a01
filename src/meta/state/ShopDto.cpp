/*
 * Registers what clients receive about shops. The shop itself and its pricelist are separate
 * records, so a shop can be shown before its commodities are loaded.
 */
#include "meta/state/ShopDto.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ShopDto::Describe(engine::TypeBuilder<ShopDto>& t) {
  // Three ids that are easily confused: this one is the account's own shop, the next one the
  // shop's design data, and the third the item that represents the shop.
  t.Field("Id", &ShopDto::Id);
  t.Field("ShopTemplateDataId", &ShopDto::ShopTemplateDataId);
  t.Field("TemplateId", &ShopDto::TemplateId);
  t.Field("OrderNumber", &ShopDto::OrderNumber);
  t.Field("NpcBioId", &ShopDto::NpcBioId);
  t.Field("Status", &ShopDto::Status);
  t.Field("NextStatusWillBeAtUtc", &ShopDto::NextStatusWillBeAtUtc);
  // The amounts that ShopComponent raises and lowers, so they change with trade while most other
  // fields describe the shop.
  t.Field("Balance", &ShopDto::Balance);
  t.Field("UnlockRequirementMessage", &ShopDto::UnlockRequirementMessage);
  t.Field("InAppShop", &ShopDto::InAppShop);
  t.Field("IsScheduled", &ShopDto::IsScheduled);
  t.Field("DoNotOpenAutomatically", &ShopDto::DoNotOpenAutomatically);
  t.Field("SpawnAsBotInShelter", &ShopDto::SpawnAsBotInShelter);
  t.Field("HideBotInShelterWhenClosed", &ShopDto::HideBotInShelterWhenClosed);
  t.Field("HideCountdownTimer", &ShopDto::HideCountdownTimer);
  t.Field("HideInInterface", &ShopDto::HideInInterface);
}

void PricelistDto::Describe(engine::TypeBuilder<PricelistDto>& t) {
  t.Field("Commodities", &PricelistDto::Commodities);
  t.Field("AuthenticatorChipLevelCoefficient", &PricelistDto::AuthenticatorChipLevelCoefficient);
  t.Field("SellToShopDatas", &PricelistDto::SellToShopDatas);
}

}  // namespace meta
