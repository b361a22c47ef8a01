/*
 * Registers each crafting event with nothing but its base class, so the ids and benches that the
 * events carry are not described to the type system as fields.
 */
#include "meta/crafting/CraftEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ItemsCraftedEventArgs::Describe(engine::TypeBuilder<ItemsCraftedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void CraftBenchesChangedEventArgs::Describe(engine::TypeBuilder<CraftBenchesChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void CraftBenchesInitializedEventArgs::Describe(engine::TypeBuilder<CraftBenchesInitializedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void CraftBenchUpdatedEventArgs::Describe(engine::TypeBuilder<CraftBenchUpdatedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
