#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/base/Flags.h"
#include "engine/types/TypeInfo.h"

namespace items {

// Statuses of items. Flags.
enum class ItemStatusId : int32_t {
  None = 0,
  Mint = 1,       // never taken out of a raid; a container is mint while all of its content is
  Free = 2,       // got as a gift; the item's parents have the status, too
  FromMarket = 4  // bought from a player; the item's parents have the status, too
};
void Describe(engine::TypeBuilder<ItemStatusId>& t);
ENGINE_FLAGS(ItemStatusId);

// How a set of flags changes another one.
enum class StatusMode { Add, Remove, Replace };
// Throws for an unknown mode.
ItemStatusId ChangeStatuses(ItemStatusId statuses, ItemStatusId change, StatusMode mode);

// The statuses of items and the searched containers, as an account or a player in a battle session knows them.
class IItemStatusProvider {
 public:
  virtual ~IItemStatusProvider() = default;

  virtual void SetIsInspected(const core::UniqueId& itemId, bool value) = 0;
  virtual bool IsInspected(const core::UniqueId& itemId) const = 0;
  virtual ItemStatusId GetItemStatusId(const core::UniqueId& itemId) const = 0;

  // Has no data, and logs an error on every call.
  static IItemStatusProvider& Null();
};

}  // namespace items
