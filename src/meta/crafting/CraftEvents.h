#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"

namespace meta {

// The account has taken what it has made.
class ItemsCraftedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemsCraftedEventArgs)
  ItemsCraftedEventArgs(const core::UniqueId& accountId, std::vector<core::UniqueId> craftedItemIds)
      : AccountId(accountId), CraftedItemIds(std::move(craftedItemIds)) {}
  core::UniqueId AccountId;
  std::vector<core::UniqueId> CraftedItemIds;
};

}  // namespace meta
