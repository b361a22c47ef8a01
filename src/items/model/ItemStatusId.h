#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {

// Flags.
enum class ItemStatusId : int32_t {
  None = 0,
  Mint = 1,       // never taken out of a raid; a container is mint while all that it holds is
  Free = 2,       // given away; shows on everything around it
  FromMarket = 4  // bought from a player; shows on everything around it
};
void Describe(engine::TypeBuilder<ItemStatusId>& t);

constexpr ItemStatusId operator|(ItemStatusId a, ItemStatusId b) {
  return static_cast<ItemStatusId>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr ItemStatusId operator&(ItemStatusId a, ItemStatusId b) {
  return static_cast<ItemStatusId>(static_cast<int32_t>(a) & static_cast<int32_t>(b));
}
constexpr ItemStatusId operator~(ItemStatusId a) {
  return static_cast<ItemStatusId>(~static_cast<int32_t>(a));
}
constexpr bool HasStatus(ItemStatusId statuses, ItemStatusId status) {
  return (statuses & status) != ItemStatusId::None;
}

// How a set of flags changes another one.
enum class StatusMode { Add, Remove, Replace };
// Throws for any other mode.
ItemStatusId ChangeStatuses(ItemStatusId statuses, ItemStatusId change, StatusMode mode);

// What is known of an item outside the item itself: an account's view, or that of a player in a battle session.
class IItemStatusProvider {
 public:
  virtual ~IItemStatusProvider() = default;

  virtual void SetIsInspected(const core::UniqueId& itemId, bool value) = 0;
  virtual bool IsInspected(const core::UniqueId& itemId) const = 0;
  virtual ItemStatusId GetItemStatusId(const core::UniqueId& itemId) const = 0;

  // Knows nothing, and logs an Error on every call.
  static IItemStatusProvider& Null();
};

}  // namespace items
