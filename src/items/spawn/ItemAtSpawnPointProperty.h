#pragma once

#include "core/scripting/ListProperties.h"
#include "items/spawn/ItemPresets.h"

namespace items {

// A script variable with a generator of items, which clones share.
class ItemAtSpawnPointProperty final
    : public core::ValueProperty<ItemAtSpawnPointProperty, std::shared_ptr<const IItemAtSpawnPoint>> {
 public:
  ENGINE_TYPE(ItemAtSpawnPointProperty)
  using ValueProperty::ValueProperty;
};
class ListItemAtSpawnPointProperty final
    : public core::ListProperty<ListItemAtSpawnPointProperty, ItemAtSpawnPointProperty> {
 public:
  ENGINE_TYPE(ListItemAtSpawnPointProperty)
};

}  // namespace items
