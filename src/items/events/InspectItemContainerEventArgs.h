#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"

namespace items {

// On a client: the player gets to see what is in the item, such as a crate that was just cut open.
class InspectItemContainerEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InspectItemContainerEventArgs)
  InspectItemContainerEventArgs(const core::UniqueId& itemId, int32_t playerId) : ItemId(itemId), PlayerId(playerId) {}
  core::UniqueId ItemId;
  int32_t PlayerId;
};

}  // namespace items
