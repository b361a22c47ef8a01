/*
 * Puts a body part into a slot of the account's own equipment and puts away the part that was
 * there. Check applies the rules and describes the change without making it; Install carries it
 * out and takes the recorded moves back if a step fails. The client predicts through
 * ExecuteLocally, and the server runs the same Execute through ExecuteAuthoritative. `_movedItems`
 * and `_formerContainerId` outlast the call, so that RevertLocally can undo the move and announce
 * it.
 */
#include "items/operations/body/InstallBodyPartItemOperation.h"

#include <algorithm>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/BodyPartInstallationsUtils.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("InstallBodyPartItemOperation");

// Refers to live items and equipment, so it is good only for the Execute call that got it from
// Check.
struct InstallBodyPartItemOperation::Installation {
  Item& part;
  Equipment& equipment;
  IItemsContainer* inventory;
  Item* displacedPart;  // null for an empty slot
  bool isDisplacedPartDestroyed;
};

void InstallBodyPartItemOperation::Describe(engine::TypeBuilder<InstallBodyPartItemOperation>& t) {
  t.TypeId("InstallBodyPartItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &InstallBodyPartItemOperation::ItemId);
  t.Field("DestinationEquipmentId", &InstallBodyPartItemOperation::DestinationEquipmentId);
  t.Field("SlotIndex", &InstallBodyPartItemOperation::SlotIndex);
}

std::string InstallBodyPartItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationEquipment: " + DestinationEquipmentId.ToString() + " SlotIndex: " + std::to_string(SlotIndex);
}

// --- Checks

bool InstallBodyPartItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return Check(context, owner, false).has_value();
}

// Moves nothing and sets at most ErrorCode. Some refusals, such as a battle session or a lack of
// space, aren't logged even with `logError`.
std::optional<InstallBodyPartItemOperation::Installation> InstallBodyPartItemOperation::Check(
    ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError) {
  if (context.IsBattleSession()) return std::nullopt;
  const IAccount* account = context.GetAccount(player);
  Item* item = context.FindItem(ItemId);
  Equipment* equipment = context.FindEquipment(DestinationEquipmentId);
  if (!account || !item || !equipment || account->GetEquipment() != equipment) {
    if (logError) {
      kLog.Error("Invalid arguments (Account={Account};ItemId={ItemId};Item={Item},Destination={Destination})",
                 account ? std::optional(account->GetId()) : std::nullopt, ItemId, item, DestinationEquipmentId);
    }
    return std::nullopt;
  }
  const auto* bodyPart = item->GetComponent<BodyPartComponent>();
  if (!bodyPart || bodyPart->IsFramePart()) {
    if (logError) {
      kLog.Error("Item is not body part of part of frame body (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
                 ItemId, item->TemplateId());
    }
    ErrorCode = ErrorCodes::NotCompatibleEquipmentSlot;
    return std::nullopt;
  }
  if (ItemUtils::IsWornOut(*item)) {
    if (logError) {
      kLog.Error("Item can not be install bacuse of broken condition (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
                 ItemId, item->TemplateId());
    }
    ErrorCode = ErrorCodes::BodyPartIsBroken;
    return std::nullopt;
  }
  if (!CheckSlot(*equipment, *item, logError)) return std::nullopt;
  if (!item->HasParent()) {
    ErrorCode = ErrorCodes::None;
    return std::nullopt;
  }

  Item* displaced = equipment->GetItemFromSlot(SlotIndex);
  const auto* defaultParts =
      BodyPartInstallationsUtils::FindDefaultBodyPartTemplateIds(context.ItemsManager(), *account);
  // Default parts are free, so a displaced one needs no room and is removed instead of stored.
  // Without a list of defaults the displaced part is kept.
  const bool isDestroyed =
      displaced && defaultParts && std::ranges::find(*defaultParts, displaced->TemplateId()) != defaultParts->end();
  if (displaced && !isDestroyed) {
    // The displaced part takes over the rotation and, if it fits, the place of the new one;
    // otherwise another place in the same container will do. The new part still lies there during
    // this check, hence its id in CanFit.
    const IItemsContainer& container = *item->Parent()->Container();
    if (!container.CanFit(container.GetItemPosition(*item), displaced->GetSize(item->IsRotated()), ItemId) &&
        !container.AddItemCheck(*displaced)) {
      ErrorCode = ErrorCodes::NotEnoughSpace;
      return std::nullopt;
    }
  }
  return Installation{*item, *equipment, account->GetInventory(), displaced, isDestroyed};
}

bool InstallBodyPartItemOperation::CheckSlot(const Equipment& equipment, const Item& item, bool logError) const {
  const auto refuse = [&](std::string_view reason) {
    if (logError) kLog.Error(reason, SlotIndex);
    return false;
  };
  if (!equipment.IsValidSlotIndex(SlotIndex)) return refuse("Invalid slot index (SlotIndex={SlotIndex})");
  if (!equipment.IsBodyPartSlot(SlotIndex))
    return refuse("Slot is not support body part installation (SlotIndex={SlotIndex})");
  if (!equipment.IsSlotAvailable(SlotIndex)) return refuse("Slot is unavailable (SlotIndex={SlotIndex})");
  // A locked item, or one that the slot doesn't accept, is refused without a log entry.
  return !item.IsLocked() && equipment.IsAcceptItemInSlot(item, SlotIndex);
}

// --- The installation

bool InstallBodyPartItemOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                           bool isAuthority) {
  // The rules are checked anew here, since items may have moved after an earlier CanExecute.
  const std::optional<Installation> installation = Check(context, player, isAuthority);
  if (installation && Install(context, *installation, isAuthority)) {
    PublishEvents(context);
    return true;
  }
  if (isAuthority) {
    kLog.Error("Can't equip item {Item} into slot {SlotIndex} of equipment {Destination}", context.FindItem(ItemId),
               SlotIndex, DestinationEquipmentId);
  }
  return false;
}

bool InstallBodyPartItemOperation::Install(ItemsOperationContext& context, const Installation& installation,
                                           bool isAuthority) {
  const auto& [part, equipment, inventory, displacedPart, isDisplacedPartDestroyed] = installation;
  IItemsContainer& container = *part.Parent()->Container();
  // Read before the part is taken out, as it has no position in the container afterwards.
  const Cell position = container.GetItemPosition(part);
  _formerContainerId = container.OwnerId();
  // Gathered with the old body part still in place: what is locked now stays where it is, and only
  // slots locked by the change are emptied.
  const std::vector<Item*> lockedBefore = BodyPartInstallationsUtils::GatherItemsInUnavailableEquipmentSlots(equipment);

  const auto putAway = [&](Item& displaced) {
    // Rotated before SizeWithRotation is asked for below, so that the size agrees with the one
    // that Check tested.
    displaced.SetRotated(part.IsRotated());
    if (isDisplacedPartDestroyed) {
      context.ItemsManager().Remove(displaced.Id());
      return true;
    }
    // The new part is already out, so its former place can be tested without naming it.
    return container.CanFit(position, displaced.SizeWithRotation()) ? container.AddItem(displaced, position)
                                                                    : container.AddItem(displaced);
  };
  // The order matters, and the chain stops at the first failure. Both parts come out first, which
  // frees the slot for the new part and the place for the old one. Newly locked slots can be
  // judged only once the new part is in.
  const bool isInstalled =
      TakeOut(part, context) && (!displacedPart || TakeOut(*displacedPart, context)) &&
      equipment.EquipItem(part, SlotIndex) && (!displacedPart || putAway(*displacedPart)) &&
      BodyPartInstallationsUtils::ReleaseUnavailableEquipmentSlots(
          context, equipment, lockedBefore, inventory, isAuthority ? &kLog : nullptr, _movedItems, ErrorCode);
  // Also undoes a partial installation, for example when both parts are out but the new one
  // couldn't be equipped.
  if (!isInstalled) _movedItems.TakeBack(context);
  return isInstalled;
}

bool InstallBodyPartItemOperation::TakeOut(Item& item, ItemsOperationContext& context) {
  const ParentCache place(item, context, ItemSlotAccess::ForEveryone);
  // Keeps the item alive between leaving its parent and being recorded below, should the parent
  // hold the last reference.
  const ItemPtr kept = item.shared_from_this();
  if (!place.RemoveFromParent(context, ErrorCode)) return false;
  _movedItems.Add(item, place);
  return true;
}

// Also serves the revert, which changes the same two containers back.
void InstallBodyPartItemOperation::PublishEvents(ItemsOperationContext& context) const {
  Utils::PublishContainerChanged(context, _formerContainerId);
  Utils::PublishContainerChanged(context, DestinationEquipmentId);
}

bool InstallBodyPartItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // Recorded moves are the sign that the operation has been executed, here and in RevertLocally.
  CheckNotExecuted(!_movedItems.IsEmpty());
  return Execute(context, owner, false);
}

// Publishes even if some item couldn't be taken back, since others may have moved.
bool InstallBodyPartItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(!_movedItems.IsEmpty());
  const bool isReverted = _movedItems.TakeBack(context);
  PublishEvents(context);
  return isReverted;
}

// The event about changed body parts is published only here, after success; the client's
// prediction doesn't send it.
ItemOperationPtr InstallBodyPartItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                    const core::ConnectionIdPtr& sender) {
  if (!Execute(context, sender, true)) return Failed();
  Utils::PublishConfirmedItemMove(context, sender);
  EquippedBodyPartsChangedEventArgs changed;
  changed.Equipment = context.FindEquipment(DestinationEquipmentId);
  context.EventPublisher().Publish(std::move(changed));
  return Succeeded();
}

void InstallBodyPartItemOperation::OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Utils::PublishConfirmedItemMove(context, owner);
  context.EventPublisher().Publish(core::RequestUpdateAutoRepairEventArgs());  // the meta side has repaired the part
}

}  // namespace items
