/*
 * Describes both events to the type system by their base GameEventArgs, without registering fields
 * of their own.
 */
#include "meta/shops/ShopEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ItemsBoughtEventArgs::Describe(engine::TypeBuilder<ItemsBoughtEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void RequestUpdateShopsEventArgs::Describe(engine::TypeBuilder<RequestUpdateShopsEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
