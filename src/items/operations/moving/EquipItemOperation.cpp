/*
 * Moves an item from its present place into an equipment slot. Local and authoritative runs share
 * Execute, which checks the rules, detaches the item, equips it and then publishes the changes.
 * The two places it records let RevertLocally go the same way back, and a non-null
 * _initialParentCache marks the operation as executed. The event for a confirmed move is separate:
 * ExecuteAuthoritative publishes it after success, and OnConfirmation publishes it for an
 * operation that ran locally.
 */
#include "items/operations/moving/EquipItemOperation.h"

#include <utility>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("EquipItemOperation");

void EquipItemOperation::Describe(engine::TypeBuilder<EquipItemOperation>& t) {
  t.TypeId("EquipItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &EquipItemOperation::ItemId).Key(2);
  t.Field("DestinationEquipmentId", &EquipItemOperation::DestinationEquipmentId).Key(3);
  t.Field("SlotIndex", &EquipItemOperation::SlotIndex).Key(4);
  t.Field("IgnoreBusyCheck", &EquipItemOperation::IgnoreBusyCheck).Key(5);
  t.Field("SkipCanExecute", &EquipItemOperation::SkipCanExecute).Key(6);
  t.Field("AccessOverride", &EquipItemOperation::AccessOverride).Key(7);
}

std::string EquipItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationEquipment: " + DestinationEquipmentId.ToString() + " SlotIndex: " + std::to_string(SlotIndex);
}

// --- Checks

bool EquipItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // This form passes false for logError, so a refusal writes no log, but it may still set
  // ErrorCode.
  return CanExecute(context, owner, false, context.FindItem(ItemId), context.FindEquipment(DestinationEquipmentId));
}

// The null and index checks must stay first, because the later ones dereference both pointers and
// query the slot. Only some refusals set ErrorCode: an item in use, and the three cases in
// CheckSlot. The others show up only in the log, and only with logError.
bool EquipItemOperation::CanExecute(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                    bool logError, Item* item, const Equipment* destination) {
  if (!item || !destination) {
    if (logError) {
      kLog.Error("Invalid arguments: ItemId {ItemId} Item {Item} Destination {Destination}", ItemId, item,
                 destination ? std::optional(destination->Id()) : std::nullopt);
    }
    return false;
  }
  if (!destination->IsValidSlotIndex(SlotIndex)) {
    if (logError) kLog.Error("Invalid slot index {SlotIndex}", SlotIndex);
    return false;
  }
  if (Utils::IsInteractingWithShop(*item, nullptr, logError ? &kLog : nullptr)) return false;
  const ItemSlotAccess access = AccessOverride.value_or(Utils::GetSlotsAccess(context, player, destination));
  // A filled slot passes here if it is swappable, even if it isn't equippable. That doesn't make
  // it free: without IgnoreBusyCheck, CheckSlot still refuses it as busy.
  const bool isSwap = destination->IsSlotContainItem(SlotIndex) && destination->IsSlotSwappable(SlotIndex, access);
  if (!isSwap && !destination->IsSlotEquippable(SlotIndex, access)) {
    if (logError) kLog.Error("Slot {SlotIndex} is not pickable", SlotIndex);
    return false;
  }
  if (!destination->IsSlotAvailable(SlotIndex)) {
    if (logError) kLog.Error("Slot {SlotIndex} in unavailable", SlotIndex);
    return false;
  }
  if (Utils::IsInUse(context, *item)) {
    ErrorCode = ErrorCodes::IsInUse;
    return false;
  }
  // The default of -1 skips the check, while 0 still runs it. The player is the one who wears the
  // destination equipment, not the one given by the connection.
  if (_maxLootingDistance >= 0 &&
      !Utils::IsPlayerInRangeOfItem(context, context.FindPlayerIdByEquipment(destination), item, _maxLootingDistance)) {
    if (logError) kLog.Error("{ItemId} is out of looting range", ItemId);
    return false;
  }
  return CheckSlot(*item, *destination);
}

// The order decides which error is reported: a filled slot that also doesn't accept the item gives
// NotCompatibleEquipmentSlot, not EquipmentSlotIsBusy.
bool EquipItemOperation::CheckSlot(const Item& item, const Equipment& destination) {
  if (!destination.IsAcceptItemInSlot(item, SlotIndex)) {
    ErrorCode = ErrorCodes::NotCompatibleEquipmentSlot;
  } else if (IsSecondArmor(item, destination)) {
    ErrorCode = ErrorCodes::TryingToEquipSecondArmor;
  } else if (!IgnoreBusyCheck && destination.IsSlotContainItem(SlotIndex)) {
    ErrorCode = ErrorCodes::EquipmentSlotIsBusy;
  } else {
    return true;
  }
  return false;
}

bool EquipItemOperation::IsSecondArmor(const Item& item, const Equipment& destination) const {
  if (IgnoreBusyCheck) {
    // The item in the slot leaves it, so it doesn't count as the first armor.
    const EquipmentSlotType type = destination.GetSlotType(SlotIndex);
    // Only an empty Armor slot settles the question here. If it holds an item, the general check
    // below decides.
    if (type == EquipmentSlotType::AssaultVest && !destination.GetItemFromSlot(EquipmentSlotType::Armor)) return false;
    if (type == EquipmentSlotType::Armor && item.HasComponent<ArmorComponent>()) return false;
  }
  return EquipmentUtils::IsTryingEquipSecondArmor(destination, item, SlotIndex);
}

// --- Equipping the item

bool EquipItemOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                 bool isAuthority) {
  Item* item = context.FindItem(ItemId);
  Equipment* destination = context.FindEquipment(DestinationEquipmentId);
  // Always returns false, so callers can return its result directly. Only the authority logs; a
  // local run fails quietly and leaves the reason in ErrorCode, if there is one.
  const auto refuse = [&] {
    if (!isAuthority) return false;
    if (ErrorCode == ErrorCodes::TryingToEquipSecondArmor) {
      kLog.Error("Can't equip second Armor item {Item} into slot {SlotIndex} of equipment {Destination}", item,
                 SlotIndex, DestinationEquipmentId);
    } else {
      kLog.Error("Can't equip item {Item} into slot {SlotIndex} of equipment {Destination}", item, SlotIndex,
                 DestinationEquipmentId);
    }
    return false;
  };
  if (!SkipCanExecute && !CanExecute(context, player, isAuthority, item, destination)) return refuse();
  // SkipCanExecute also skips the null checks in CanExecute, so they are repeated before the
  // pointers are used.
  if (!item || !destination) return false;

  // The place and the owner must both be read before the removal, since they describe where the
  // item is now.
  const ParentCache origin(*item, context, ItemSlotAccess::ForEveryone);
  const Equipment* prevOwner = context.FindOwner(ItemId);
  if (!origin.RemoveFromParent(context, ErrorCode)) return false;
  if (!destination->EquipItem(*item, SlotIndex)) {
    // EquipItem can refuse even after the checks, or when they were skipped. The item then returns
    // to its origin, and since neither cache field has been set yet, the operation still counts as
    // not executed.
    origin.RestoreParent(context);
    return refuse();
  }
  _initialParentCache = origin;
  _destinationParentCache = ParentCache(*item, context, ItemSlotAccess::ForEveryone);

  if (isAuthority) {
    // If an earlier step took the item out, origin is only the place that step left it in, so the
    // place given to SetFormerPlace is used.
    Utils::PublishPlayerItemTakenEventsIfNecessary(context, *item,
                                                   _formerPlace == ParentCache::Null ? origin : _formerPlace);
  }
  // The parent item and the owning equipment are separate listeners' targets, and an item may have
  // one, both or neither, so each removal is published on its own condition.
  if (!origin.ParentId().IsEmpty()) Utils::PublishItemRemoved(context, origin.ParentId(), ItemId);
  if (prevOwner) Utils::PublishItemRemoved(context, prevOwner->Id(), ItemId);
  Utils::PublishItemAdded(context, DestinationEquipmentId, ItemId);
  return true;
}

bool EquipItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  CheckNotExecuted(_initialParentCache != ParentCache::Null);
  return Execute(context, owner, false);
}

bool EquipItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_initialParentCache != ParentCache::Null);
  const ParentCache from = std::exchange(_destinationParentCache, {});
  const ParentCache to = std::exchange(_initialParentCache, {});
  // The item must leave the slot before it can return. If TakeBack fails, RestoreParent isn't
  // called, so the item isn't put into a second place.
  if (!from.TakeBack(context) || !to.RestoreParent(context)) return false;
  Utils::PublishItemRemoved(context, DestinationEquipmentId, ItemId);
  // An item that had no place before the operation has no container to report the return to.
  if (!to.IsOrphan()) Utils::PublishItemAdded(context, to.GetParentOrEquipmentId(), ItemId);
  return true;
}

ItemOperationPtr EquipItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                          const core::ConnectionIdPtr& sender) {
  if (!Execute(context, sender, true)) return Failed();
  Utils::PublishConfirmedItemMove(context, sender);
  return Succeeded();
}

void EquipItemOperation::OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Utils::PublishConfirmedItemMove(context, owner);
}

}  // namespace items
