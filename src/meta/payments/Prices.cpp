/*
 * Describes each kind of price under its own type id and as an IPrice, which lets a field of the
 * interface type hold any of them. ForFree and WatchRewardedAd have no fields, since their class
 * says everything.
 */
#include "meta/payments/Prices.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void CurrencyPrice::Describe(engine::TypeBuilder<CurrencyPrice>& t) {
  t.TypeId("CurrencyPrice").Implements<IPrice>();
  t.Field("Price", &CurrencyPrice::Price);
}

void ForFree::Describe(engine::TypeBuilder<ForFree>& t) {
  t.TypeId("ForFree").Implements<IPrice>();
}

void InAppPrice::Describe(engine::TypeBuilder<InAppPrice>& t) {
  t.TypeId("InAppPrice").Implements<IPrice>();
  t.Field("Sku", &InAppPrice::Sku);
}

void WatchRewardedAd::Describe(engine::TypeBuilder<WatchRewardedAd>& t) {
  t.TypeId("WatchRewardedAd").Implements<IPrice>();
}

}  // namespace meta
