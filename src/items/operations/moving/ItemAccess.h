#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "items/containers/ItemSlot.h"
#include "items/operations/processing/ErrorInfo.h"

namespace engine {
class Logger;
}

namespace items {

class Equipment;
class ItemsOperationContext;

// Rules for the items that a player can use. Items and equipments that are passed as pointers may be null.
namespace Utils {

// Whether an operation that takes time holds the item, so that it can't be moved. Never true for a client that repeats
// what the authority has already done.
bool IsInUse(const ItemsOperationContext& context, const Item& item);
// Whether the player is near enough to the item or equipment and may loot it. If `maxDistance` isn't positive, the
// distance from the design data applies. Between raids everything is in range.
bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId, const Item* item,
                           float maxDistance);
bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId,
                           const core::UniqueId& itemId, float maxDistance);
// For an equipment, checks only whether the player may loot its owner. Always true for items inside an equipment:
// SanitizeClientRequest has checked those in requests of clients.
bool CanPlayerLootContainer(const ItemsOperationContext& context, int32_t playerId, const core::UniqueId& itemId);
// The player's own equipment; null without a player, an account or an equipment.
Equipment* GetEquipment(const ItemsOperationContext& context, const core::ConnectionIdPtr& player);
// The player's access to the slot with the item. Players without account, such as bots, only own their equipment.
ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const core::UniqueId& itemId);
ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const Equipment* equipment);
// Whether one of the items is in a shop, where only shop operations are allowed. Logs that if `logger` isn't null.
bool IsInteractingWithShop(Item& source, Item* target, const engine::Logger* logger);
// Checks the template's requirements for taking the item out of its place and for putting it into the destination.
// Returns ErrorCodes::None if they are met. `attributeHostItem` represents the player in the requirements.
ErrorInfo AddItemInteractionCheck(const Item* item, Item* destination, Item* attributeHostItem);

}  // namespace Utils
}  // namespace items
