#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"

namespace items {

struct ContinuousOperationDto;
class Item;
class ItemsOperationContext;
class ParentCache;

// Functions for operations that publish events about their changes.
namespace Utils {

// Call it on a server after a move: tells quests which items a player has got, with the content of searched containers.
// Does nothing when the item stays in the same equipment.
void PublishPlayerItemTakenEventsIfNecessary(ItemsOperationContext& context, const Item& item,
                                             const ParentCache& prevPlace);

// For an item that was added to a container or an equipment, or removed from it.
void PublishItemAdded(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId);
void PublishItemSplitOff(ItemsOperationContext& context, const core::UniqueId& containerId,
                         const core::UniqueId& itemId, const core::UniqueId& sourceItemId);
void PublishItemRemoved(ItemsOperationContext& context, const core::UniqueId& containerId,
                        const core::UniqueId& itemId);
void PublishItemMoved(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId);
// For an item that falls to the ground, where the authority puts it. `isAuto`: there was no room for it.
void PublishItemDropped(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId,
                        bool isAuthority, bool isAuto);
// For several items that were added or removed.
void PublishContainerChanged(ItemsOperationContext& context, const core::UniqueId& containerId);
// For a change of the item's own data, such as its quantity.
void PublishItemChanged(ItemsOperationContext& context, const core::UniqueId& itemId);
// For a repaired item, or for a worn one with a negative amount.
void PublishItemConditionChanged(ItemsOperationContext& context, const core::UniqueId& itemId, float changeAmount);

// For a player's move of an item that the authority has confirmed.
void PublishConfirmedItemMove(ItemsOperationContext& context, const core::ConnectionIdPtr& player);

// Locks the item for a continuous operation. Without `operation`, unlocks the item.
void MarkItemAsParticipatingInContinuousOperation(ItemsOperationContext& context, Item* item,
                                                  std::optional<ContinuousOperationDto> operation);

}  // namespace Utils
}  // namespace items
