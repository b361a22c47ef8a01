#include "meta/crafting/CraftEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ItemsCraftedEventArgs::Describe(engine::TypeBuilder<ItemsCraftedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
