/*
 * Describes the in-app purchase data and its enums to the type system, and tells whether a
 * purchase hands out items. The component is described with a single field, _data, which holds the
 * product's settings. The answer about items comes from the operation that delivers the product,
 * not from a setting of its own.
 */
#include "meta/purchases/InAppPurchaseComponent.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/data/RewardData.h"
#include "meta/purchases/PurchaseItemsOperation.h"

namespace meta {

// The names are strings of their own, so renaming an enumerator in the code doesn't change the
// described name.
void Describe(engine::TypeBuilder<InAppPurchaseState>& t) {
  using enum InAppPurchaseState;
  t.Value("Unavailable", Unavailable).Value("Available", Available);
  t.Value("InProgress", InProgress).Value("Purchased", Purchased);
}
void Describe(engine::TypeBuilder<PaymentType>& t) {
  using enum PaymentType;
  t.Value("Store", Store).Value("RewardedAd", RewardedAd).Value("Free", Free);
}
void Describe(engine::TypeBuilder<StoreProductType>& t) {
  t.Value("NonConsumable", StoreProductType::NonConsumable).Value("Consumable", StoreProductType::Consumable);
}

void InAppPurchaseComponentData::Describe(engine::TypeBuilder<InAppPurchaseComponentData>& t) {
  using Data = InAppPurchaseComponentData;
  t.Field("Sku", &Data::Sku);
  t.Field("IsOffer", &Data::IsOffer);
  t.Field("BaseInAppPurchaseId", &Data::BaseInAppPurchaseId);
  t.Field("Type", &Data::Type);
  t.Field("PaymentType", &Data::PaymentType);
  t.Field("ProductViaOperation", &Data::ProductViaOperation);
  t.Field("UnlockRequirement", &Data::UnlockRequirement);
  t.Field("AtlasName", &Data::AtlasName);
  t.Field("SpriteName", &Data::SpriteName);
  t.Field("PanelColor", &Data::PanelColor);
  t.Field("HeaderColor", &Data::HeaderColor);
  t.Field("ShowPriceIfPurchased", &Data::ShowPriceIfPurchased);
  t.Field("HideRewards", &Data::HideRewards);
  t.Field("Priority", &Data::Priority);
  t.Field("StickerAtlasName", &Data::StickerAtlasName);
  t.Field("StickerSpriteName", &Data::StickerSpriteName);
  t.Field("ItemsToShow", &Data::ItemsToShow);
}

void InAppPurchaseComponent::Describe(engine::TypeBuilder<InAppPurchaseComponent>& t) {
  t.TypeId("InAppPurchaseComponent").Base<AbstractItemComponent>();
  t.Field("_data", &InAppPurchaseComponent::_data);
}

// True when the product is delivered by PurchaseItems and at least one of its rewards is an
// ItemsRewardData. One such reward among three is enough; an empty list or another kind of
// operation gives false.
bool InAppPurchaseComponent::HasItemsInPurchase() const {
  const auto* purchase = engine::As<PurchaseItems>(ProductViaOperation());
  // The cast is tested first, because only PurchaseItems is known to have Rewards here.
  return purchase && std::ranges::any_of(purchase->Rewards, [](const items::RewardDataPtr& reward) {
           return engine::As<items::ItemsRewardData>(reward.get());
         });
}

}  // namespace meta
