#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {

// So many of a template, without naming particular items: units of a stack, or else items.
struct ItemAsResource {
  ENGINE_RECORD(ItemAsResource)
  core::UniqueId ItemTemplateId;
  int32_t Count = 0;

  friend bool operator==(const ItemAsResource&, const ItemAsResource&) = default;
};

// As a rule currencies with their amounts. One template may stand in it more than once.
struct PriceDto {
  ENGINE_RECORD(PriceDto)
  std::vector<ItemAsResource> Items;

  friend bool operator==(const PriceDto&, const PriceDto&) = default;
};

}  // namespace items
