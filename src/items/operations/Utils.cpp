/*
 * Holds the helpers that item operations share: checks of what a player may reach, moves that can
 * be undone, and the publishing of events. The checks only read the context, and most report a
 * missing account, item or repository through their return value. The moving helpers note an
 * item's place before they change it, since afterwards the item no longer knows it; the same note
 * serves to restore the item and to name the container in the event.
 */
#include "items/operations/Utils.h"

#include <vector>

#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventBus.h"
#include "core/utils/ObjectPool.h"
#include "engine/log/Log.h"
#include "items/account/IAccount.h"
#include "items/attributes/AttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/components/AccessComponents.h"
#include "items/components/BaseComponent.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/ItemsOperationContext.h"

namespace items::Utils {

namespace {

const engine::Logger _log = engine::Logger::Get("ItemOperationsUtils");

// Set by RegisterConfigVars, which has to run before SwapBodyPartsToFrameEnabled reads the
// variable through this pointer.
core::ConfigVar* _swapBodyPartsToFrame;

bool IsInShop(Item& item) {
  // The component is looked for on the outermost item, so something nested deep inside a shop's
  // container counts as in the shop too.
  return ItemUtils::GetRoot(item).HasComponent<ShopTemplateComponent>();
}

}  // namespace

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_swapBodyPartsToFrame,
                         {"game.swap_body_parts_to_frame_enable", "true", "Enables to swap body part to frame ones"});
}

bool SwapBodyPartsToFrameEnabled() {
  return _swapBodyPartsToFrame->BoolValue();
}

// --- What a player may touch

bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId, const Item* item,
                           float maxDistance) {
  // A null item fails here even outside a battle, where the overload for ids would accept any id.
  return item && IsPlayerInRangeOfItem(context, playerId, item->Id(), maxDistance);
}

bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId,
                           const core::UniqueId& itemId, float maxDistance) {
  // Distance matters only in a battle; elsewhere even an empty id or an absent player passes.
  if (!context.IsBattleSession()) return true;
  if (!playerId || itemId.IsEmpty()) return false;
  Item* item = context.FindItem(itemId);
  // The id may name an item or an equipment itself. For an item this finds the equipment that
  // holds it, if there is one; otherwise the id is tried as an equipment.
  const Equipment* equipment = item ? context.FindOwner(itemId) : context.FindEquipment(itemId);
  if (!item && !equipment) return false;

  // The distance is measured to the owning equipment, or else to the outermost item, as a nested
  // item has no place of its own in the world. If there is no equipment, the check above
  // guarantees that the item isn't null.
  const core::UniqueId& target = equipment ? equipment->Id() : ItemUtils::GetRoot(*item).Id();
  float limit = maxDistance;
  // A limit of zero or less, or one that isn't a number, asks for the range from the design data.
  // Without that data the check fails.
  if (!(limit > 0)) {
    const InteractionSettingsData* settings = GetInteractionSettings(context);
    if (!settings) return false;
    // The test of the equipment comes first because the item is null when the id named an
    // equipment. Without an equipment, an item whose container is an adapter for one still gets
    // the range for characters.
    const bool isOnCharacter = equipment || dynamic_cast<const EquipmentContainerAdapter*>(item->Container());
    limit = isOnCharacter ? settings->CharacterLootingMaxRange : settings->ItemsLootingMaxRange;
  }
  const float distance = context.CalculateDistanceToItem(*playerId, target);
  // A negative distance counts as out of range, and so does one equal to the limit: with a limit
  // of 3, a distance of 2.9 passes and 3 doesn't.
  return distance >= 0 && distance < limit && CanPlayerLootContainer(context, *playerId, itemId);
}

bool CanPlayerLootContainer(const ItemsOperationContext& context, int32_t playerId, const core::UniqueId& itemId) {
  if (itemId.IsEmpty()) return false;
  const Equipment* equipment = context.FindEquipment(itemId);
  // Only an id that names an equipment is restricted here; the id of an ordinary item passes. An
  // equipment that belongs to no player can't be looted.
  if (!equipment) return true;
  const std::optional<int32_t> owner = context.FindPlayerIdByEquipment(equipment);
  return owner && context.CanPlayerLootVictim(playerId, *owner);
}

Equipment* GetEquipment(const ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  const IAccount* account = context.GetAccount(player);
  return account ? account->GetEquipment() : nullptr;
}

ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const core::UniqueId& itemId) {
  return GetSlotsAccess(context, player, context.FindOwner(itemId));
}

ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const Equipment* equipment) {
  const IAccount* account = context.GetAccount(player);
  // Without an account there is nobody to ask, and the result is ForOwner whatever the equipment
  // is.
  return account ? account->GetEquipmentAccess(equipment) : ItemSlotAccess::ForOwner;
}

bool IsInteractingWithShop(Item& source, Item* target, const engine::Logger* logger) {
  // One of the two in a shop is enough. The target may be null, and so may the logger, in which
  // case the result is the same but nothing is logged.
  if (!IsInShop(source) && !(target && IsInShop(*target))) return false;
  if (logger) {
    logger->Error("Can't execute operation inside shop (SourceItemId={SourceItemId};TragetItemId={TragetItemId}",
                  source.Id(), target ? std::optional(target->Id()) : std::nullopt);
  }
  return true;
}

ErrorInfo AddItemInteractionCheck(const Item* item, Item* destination, Item* attributeHostItem) {
  // This holds for any item, even a null one, so it comes before the look at the item's own
  // requirements. An item without such requirements passes after it.
  if (destination && ItemUtils::IsOutOfOrder(*destination)) return ErrorCodes::ContainerIsBroken;
  const auto* component = item ? item->GetComponent<InteractionRequirementsComponent>() : nullptr;
  if (!component) return {};
  const InteractionRequirementsComponentData& data = component->GetData();

  // A place that the filter means has to fulfil the one, and it or the player the other.
  const auto check = [&](Item* place, const ItemsFilterPtr& filter, const ItemsFilterPtr& ofPlace,
                         const ItemsFilterPtr& ofAny, const core::LocalizedReference& placeMessage,
                         const core::LocalizedReference& anyMessage, ErrorCodes errorCode) -> ErrorInfo {
    // No place, no filter, or a place that the filter doesn't mean: then the rule doesn't apply
    // and the move is allowed. An item without a parent thus has nothing to fulfil when leaving.
    if (!place || !filter || !filter->IsCompatible(*place)) return {};
    if (!IsNullOrCompatible(ofPlace, *place)) return ErrorInfo::Create(errorCode, placeMessage);
    Item* const candidates[] = {place, attributeHostItem};
    // The span leaves out the second entry when there is no attribute host, so the filter is never
    // given a null item.
    const std::span<Item* const> items(candidates, attributeHostItem ? 2 : 1);
    if (ofAny && !ofAny->IsCompatible(items, FilterPolicy::WithAny)) return ErrorInfo::Create(errorCode, anyMessage);
    return {};
  };
  const ErrorInfo leaving =
      check(item->Parent(), data.SourceFilter, data.SourceParentRequirements, data.SourceRequirements,
            data.SourceParentErrorMessage, data.SourceErrorMessage, ErrorCodes::NotMetConditionsForRemove);
  // Leaving is checked before adding, so when both would fail the player is told about the source.
  if (leaving.ErrorCode != ErrorCodes::None) return leaving;
  return check(destination, data.DestinationFilter, data.DestinationRequiredCondition, data.DestinationRequirements,
               data.DestinationParentErrorMessage, data.DestinationErrorMessage, ErrorCodes::NotMetConditionsForAdd);
}

// --- Moving

std::optional<ContainerPlace> AddItemInFreeContainer(Item& item, Equipment& equipment) {
  // The slots are tried in the order that the equipment gives for this item, and the first
  // container that takes it wins. An empty result means that none did, and the item then has its
  // old rotation.
  for (const int32_t slotIndex : equipment.GetSlotsOrderForItem(item)) {
    if (!equipment.IsValidSlotIndex(slotIndex)) {
      _log.Error(
          "Equipment slot index out of array bounds "
          "(EquipmentId={EquipmentId};SlotIndex={SlotIndex};SlotsCount={SlotsCount})",
          equipment.Id(), slotIndex, equipment.SlotsCount());
      // A bad index costs only this one slot; the remaining ones are still tried.
      continue;
    }
    const Item* slotItem = equipment.GetItemFromSlot(slotIndex);
    if (equipment.IsPickupIgnoreSlot(slotIndex) || !slotItem || !slotItem->IsContainer() ||
        ItemUtils::IsOutOfOrder(*slotItem))
      continue;
    const std::optional<ItemPlacement> placement = slotItem->Container()->AddItemCheck(item);
    if (!placement) continue;
    const bool wasRotated = item.IsRotated();
    // The position was worked out for this rotation, so the item has to be turned before it is
    // added.
    item.SetRotated(placement->IsRotated);
    if (slotItem->Container()->AddItem(item, placement->Position))
      return ContainerPlace{slotItem->Id(), placement->Position};
    // The next container must be checked with the item as it was, not as this one wanted it.
    item.SetRotated(wasRotated);
  }
  return {};
}

bool RemovedItem::Restore(ItemsOperationContext& context) const {
  // The manager has to know the item again before it goes back to its place; if it refuses, the
  // place isn't touched.
  return context.ItemsManager().AddPreviouslyRemovedItem(*Item) && Place.RestoreParent(context);
}

bool RemovedItem::RestoreAndPublishEvent(ItemsOperationContext& context) const {
  if (!Restore(context)) return false;
  // An item that had no place before has no container that the event could name.
  if (!Place.IsOrphan()) PublishItemAdded(context, Place.GetParentOrEquipmentId(), Item->Id());
  return true;
}

std::optional<RemovedItem> RemoveItemFromStorageAndPublishEvent(Item& item, ItemsOperationContext& context) {
  // The shared pointer keeps the item alive after the manager and the parent have let go of it,
  // which is what makes a later Restore possible. The place is recorded now, while the item is
  // still in it.
  RemovedItem removed{item.shared_from_this(), ParentCache(item, context, ItemSlotAccess::ForEveryone)};
  ErrorCodes errorCode = ErrorCodes::None;
  // When the item can't be taken out, nothing is published and the manager keeps it.
  if (!removed.Place.RemoveFromParent(context, errorCode)) return {};
  if (!removed.Place.IsOrphan()) PublishItemRemoved(context, removed.Place.GetParentOrEquipmentId(), item.Id());
  context.ItemsManager().Remove(item.Id());
  return removed;
}

int32_t TakeUnits(Item& item, int32_t count, ItemsOperationContext& context) {
  const ParentCache place(item, context, ItemSlotAccess::ForEveryone);
  if (place.IsOrphan()) {
    _log.Error("Can't remove an orphan item {Item}", item);
    return 0;
  }
  // A copy, because the id is still needed after the item may have left its place, and a reference
  // into the item might not last through Remove.
  const core::UniqueId id = item.Id();
  bool isTakenOut = false;
  const int32_t taken = ItemUtils::RemoveItem(item, count, [&] {
    ErrorCodes errorCode = ErrorCodes::None;
    // The assignment is intended: it notes for the code below whether the item really left its
    // place, and hands the same answer to RemoveItem.
    return isTakenOut = place.RemoveFromParent(context, errorCode);
  });
  // If only a part of the units was taken, the callback hasn't taken the item out and it stays
  // registered. The container counts as changed in both cases.
  if (isTakenOut) context.ItemsManager().Remove(id);
  if (taken > 0) PublishContainerChanged(context, place.GetParentOrEquipmentId());
  return taken;
}

// --- Events

namespace {

// Works for events that can be created empty and have both a ContainerItemId and an ItemId.
template <class Event>
void PublishContainerEvent(ItemsOperationContext& context, const core::UniqueId& containerId,
                           const core::UniqueId& itemId) {
  Event eventArgs;
  eventArgs.ContainerItemId = containerId;
  eventArgs.ItemId = itemId;
  context.EventPublisher().Publish(std::move(eventArgs));
}

}  // namespace

void PublishItemAdded(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId) {
  PublishContainerEvent<ItemAddedEventArgs>(context, containerId, itemId);
}

void PublishItemRemoved(ItemsOperationContext& context, const core::UniqueId& containerId,
                        const core::UniqueId& itemId) {
  PublishContainerEvent<ItemRemovedEventArgs>(context, containerId, itemId);
}

void PublishItemMoved(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId) {
  PublishContainerEvent<ItemMovedEventArgs>(context, containerId, itemId);
}

void PublishContainerChanged(ItemsOperationContext& context, const core::UniqueId& containerId) {
  context.EventPublisher().Publish(ContainerChangedEventArgs(containerId));
}

void PublishItemChanged(ItemsOperationContext& context, const core::UniqueId& itemId) {
  ItemChangedEventArgs eventArgs;
  eventArgs.ItemId = itemId;
  context.EventPublisher().Publish(std::move(eventArgs));
}

void PublishItemConditionChanged(ItemsOperationContext& context, const core::UniqueId& itemId, float changeAmount) {
  ItemConditionChangedEventArgs eventArgs;
  eventArgs.ItemId = itemId;
  eventArgs.ChangeAmount = changeAmount;
  context.EventPublisher().Publish(std::move(eventArgs));
}

// Has to be called after the move, with the place from before it: the new owner is looked up from
// where the item is now, the old one from `prevPlace`.
void PublishPlayerItemTakenEventsIfNecessary(ItemsOperationContext& context, const Item& item,
                                             const ParentCache& prevPlace) {
  const Item* prevParent = context.FindItem(prevPlace.ParentId());
  // An item that lay in another item is traced through that parent; one without a parent item that
  // can be found is traced through the equipment noted in its old place.
  const Equipment* prevOwner =
      prevParent ? context.FindOwner(prevParent->Id()) : context.FindEquipment(prevPlace.EquipmentId());
  const Equipment* newOwner = context.FindOwner(item.Id());
  // Moves within one equipment, and moves to a place without an owner, aren't takings.
  if (!newOwner || newOwner == prevOwner) return;
  const std::optional<int32_t> playerId = context.FindPlayerIdByEquipment(newOwner);
  if (!playerId) return;
  const auto publish = [&](const Item& taken, const Item* fromParent) {
    ItemTakenServerOnlyEventArgs eventArgs;
    eventArgs.PlayerId = *playerId;
    eventArgs.ItemId = taken.Id();
    // The two origin fields stay unset when the item came from no equipment or from no parent
    // item.
    if (prevOwner) eventArgs.FromEquipmentId = prevOwner->Id();
    if (fromParent) eventArgs.FromParentId = fromParent->Id();
    eventArgs.Quantity = ItemUtils::GetQuantity(taken);
    context.EventPublisher().Publish(std::move(eventArgs));
  };
  publish(item, prevParent);
  const IItemStatusProvider* statuses = context.GetItemStatusProvider(*playerId);
  // The contents of a container are announced only if the new owner's player has inspected it, so
  // that the events don't tell of things the player hasn't seen.
  if (!item.IsContainer() || !ItemUtils::IsInspected(item, statuses)) return;
  // Each of these items names its present parent as its origin, since it moved along inside it. A
  // nested container that isn't inspected is left out.
  for (const Item& inside : item.Container()->GetItems(true))
    if (!inside.IsContainer() || ItemUtils::IsInspected(inside, statuses)) publish(inside, inside.Parent());
}

void PublishConfirmedItemMove(ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  if (const IAccount* account = context.GetAccount(player))
    context.EventPublisher().Publish(HackConfirmedItemMoveEventArgs(account->GetId()));
}

void MarkItemAsParticipatingInContinuousOperation(ItemsOperationContext& context, Item* item,
                                                  std::optional<ContinuousOperationDto> operation) {
  if (!item) return;
  // The item must have a BaseComponent; only a null item is tolerated.
  item->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(std::move(operation));
  PublishItemChanged(context, item->Id());
}

// --- The rest

std::optional<float> GetAttributeValue(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                       AttributeId attributeId) {
  const IAttributesDataProvider* attributes = context.GetAttributesDataProvider(player);
  // An empty result may mean that the player has no attribute provider, so callers can't tell this
  // from a missing value.
  return attributes ? attributes->GetAttributeHost().TryGetFloatValue(attributeId) : std::nullopt;
}

bool IsEmptyContainer(const Item& item) {
  // Something that can't hold items counts as empty, and so does an item with slots, even when the
  // slots are filled.
  return !item.IsContainer() || GetSlots(item) || item.Container()->ItemsCount() == 0;
}

bool IsSessionEntranceRestrictedByItem(const IItemsFilter* filter, const Equipment& equipment, Item*& blockingItem) {
  // Reset first, so that the caller finds null whenever the result is false. If several items
  // match, the first one gathered is reported.
  blockingItem = nullptr;
  if (!filter) return false;
  const auto items = core::StackPool<Item*>::Get();
  equipment.GatherItems(*items, true);
  for (Item* item : *items) {
    if (!filter->IsCompatible(*item)) continue;
    blockingItem = item;
    return true;
  }
  return false;
}

const GameplayConstantsData* GetGameplayConstants(const ItemsOperationContext& context) {
  const auto* repository = context.GetLoadableRepositoryManager().GetRepository<IGameplayConstantsDataRepository>();
  // The result points into the repository's own data, so the caller must not delete it. The same
  // goes for the settings that GetInteractionSettings takes from it.
  return repository ? &repository->GetData() : nullptr;
}

const InteractionSettingsData* GetInteractionSettings(const ItemsOperationContext& context) {
  const GameplayConstantsData* constants = GetGameplayConstants(context);
  return constants ? &constants->InteractionSettings : nullptr;
}

float GetSpawnDelayDuration(const ItemsOperationContext& context) {
  if (const GameplayConstantsData* constants = GetGameplayConstants(context))
    return constants->ItemSettings.SpawnDynamicItemDelay;
  _log.Error("Can't find GameplayConstantsDataRepository");
  // Without the constants the spawn still gets a usable delay, and the log tells why it differs
  // from the design data.
  return 0.15f;
}

}  // namespace items::Utils
