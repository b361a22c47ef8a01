#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {

// An amount of an item's template, for any items of that template: units of a stack, or single items.
struct ItemAsResource {
  ENGINE_RECORD(ItemAsResource)
  core::UniqueId ItemTemplateId;
  int32_t Count = 0;

  friend bool operator==(const ItemAsResource&, const ItemAsResource&) = default;
};

// Usually currencies with their amounts. A template may be listed more than once.
struct PriceDto {
  ENGINE_RECORD(PriceDto)
  std::vector<ItemAsResource> Items;

  friend bool operator==(const PriceDto&, const PriceDto&) = default;
};

}  // namespace items
