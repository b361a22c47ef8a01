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

// What a player may touch. Items and equipments given as pointers may be null.
namespace Utils {

// Whether the player is near enough to the item or equipment and may loot it. Without a positive `maxDistance` the
// design data says how near. Between raids everything is in reach.
bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId, const Item* item,
                           float maxDistance);
bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId,
                           const core::UniqueId& itemId, float maxDistance);
// An equipment is looted only by the rule about victims. What lies inside one passes here: requests of clients were
// asked about that before (SanitizeClientRequest).
bool CanPlayerLootContainer(const ItemsOperationContext& context, int32_t playerId, const core::UniqueId& itemId);
// The player's own; null without a player, an account or a loadout.
Equipment* GetEquipment(const ItemsOperationContext& context, const core::ConnectionIdPtr& player);
// As whom the player uses the slot that the item is in. Who has no account, such as a bot, has only what is their own.
ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const core::UniqueId& itemId);
ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const Equipment* equipment);
// Whether one of them lies in a shop, where only shop operations work. Logged when there is a logger.
bool IsInteractingWithShop(Item& source, Item* target, const engine::Logger* logger);
// What in the item's template keeps it from leaving where it is, or from entering the destination; ErrorCodes::None
// when it may. The attribute-host item stands for the player, of whom the requirements may ask something.
ErrorInfo AddItemInteractionCheck(const Item* item, Item* destination, Item* attributeHostItem);

}  // namespace Utils
}  // namespace items
