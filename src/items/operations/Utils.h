#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "items/containers/IItemsContainer.h"
#include "items/operations/ErrorInfo.h"
#include "items/operations/ParentCache.h"

namespace core {
class ConfigVar;
class ConfigVarManager;
}  // namespace core
namespace engine {
class Logger;
}

namespace items {

enum class AttributeId : int32_t;
struct ContinuousOperationDto;
class Equipment;
struct GameplayConstantsData;
class IItemsFilter;
struct InteractionSettingsData;
class ItemsOperationContext;

// Rules that many operations share. Items and equipments given as pointers may be null.
namespace Utils {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Whether swapping may replace parts of the body that belong to its frame.
bool SwapBodyPartsToFrameEnabled();

// --- What a player may touch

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

// --- Moving

struct ContainerPlace {
  core::UniqueId ContainerId;
  Cell Position;
};
// Into the first container in the slots that takes it; weapons don't count.
std::optional<ContainerPlace> AddItemInFreeContainer(Item& item, Equipment& equipment);

// An item that was taken out of the world, with what it takes to bring it back.
struct RemovedItem {
  ItemPtr Item;
  ParentCache Place;

  // Registers it again and puts it back. Publishes nothing.
  bool Restore(ItemsOperationContext& context) const;
  // The same, and screens see it come back.
  bool RestoreAndPublishEvent(ItemsOperationContext& context) const;
};
// Takes the item out of its place and out of the manager. Nothing, and no change, when it can't leave.
std::optional<RemovedItem> RemoveItemFromStorageAndPublishEvent(Item& item, ItemsOperationContext& context);

// Takes so many off a stack, or the whole item out of its place and out of the manager, so that nobody can put it back:
// don't use it afterwards. Gives how many are gone (see ItemUtils::RemoveItem): 0 for what has no place.
int32_t TakeUnits(Item& item, int32_t count, ItemsOperationContext& context);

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

// --- What dropping one item on another would mean

bool HasStackItemsOperation(const Item& origin, const Item& target);
// `hasComponents` learns whether it is ammunition and something that takes any, be it of another caliber.
bool HasLoadCartridgesOperation(const Item& origin, const Item& target, bool* hasComponents = nullptr);
bool HasInstallBodyPartItemOperation(const Item& origin, const Item& target);
bool HasUninstallBodyPartItemOperation(const Item& origin, const Item& target);
bool HasAddToContainerOperation(const Item& origin, const Item& target);
bool HasSlotItemsContainerReverseOperation(const Item& origin, const Item& target);
// Whether it works the other way round.
bool HasReverseOperation(const Item& origin, const Item& target);

// --- The rest

// Of the player; nothing when the player has no such attribute.
std::optional<float> GetAttributeValue(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                       AttributeId attributeId);
// Attached modules are no content.
bool IsEmptyContainer(const Item& item);
// Whether the filter accepts any item of the equipment, at any depth, and which is the first.
bool IsSessionEntranceRestrictedByItem(const IItemsFilter* filter, const Equipment& equipment, Item*& blockingItem);
// These two are null when the design data is missing.
const GameplayConstantsData* GetGameplayConstants(const ItemsOperationContext& context);
const InteractionSettingsData* GetInteractionSettings(const ItemsOperationContext& context);
float GetSpawnDelayDuration(const ItemsOperationContext& context);  // seconds

}  // namespace Utils
}  // namespace items
