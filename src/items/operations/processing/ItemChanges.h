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

// How operations tell others of what they have changed.
namespace Utils {

// On a server, after a move: tells quests what a player has got, with what is inside, as far as it was searched.
// Nothing happens when the item stays in the same equipment.
void PublishPlayerItemTakenEventsIfNecessary(ItemsOperationContext& context, const Item& item,
                                             const ParentCache& prevPlace);

// Each of them for a change of what is directly in a container, or in an equipment's slots.
void PublishItemAdded(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId);
void PublishItemRemoved(ItemsOperationContext& context, const core::UniqueId& containerId,
                        const core::UniqueId& itemId);
void PublishItemMoved(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId);
// The same where more than one item has come or gone.
void PublishContainerChanged(ItemsOperationContext& context, const core::UniqueId& containerId);
// For a change of the item's own data.
void PublishItemChanged(ItemsOperationContext& context, const core::UniqueId& itemId);
// It was repaired, or worn when the amount is negative.
void PublishItemConditionChanged(ItemsOperationContext& context, const core::UniqueId& itemId, float changeAmount);

// The player's own move is settled.
void PublishConfirmedItemMove(ItemsOperationContext& context, const core::ConnectionIdPtr& player);

// Locks the item for an operation that takes its time; nothing unlocks it.
void MarkItemAsParticipatingInContinuousOperation(ItemsOperationContext& context, Item* item,
                                                  std::optional<ContinuousOperationDto> operation);

}  // namespace Utils
}  // namespace items
