/*
 * Takes a body part out of the equipment, puts it into a container and equips the default body
 * part in its place, if there is one. Check gathers what the removal needs in a Removal and
 * refuses bad requests; the client stops there, while the server goes on to Remove, which does the
 * work and takes it back on failure. The response names the slot, the container and the exact
 * place, so the client repeats the move without searching for a place for the part. Items in slots
 * that the default part locks have to move into the container too.
 */
#include "items/operations/body/UninstallBodyPartItemOperation.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/BodyComponents.h"
#include "items/containers/ItemsContainer.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/BodyPartInstallationsUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

// --- The request

namespace {

const engine::Logger kRequestLog = engine::Logger::Get("UninstallBodyPartItemOperationRequest");

// Returns the destination if the item fits into it, else a module in its slots into which the item fits, else null.
Item* FindItemDestination(Item& destination, const Item& item, ItemPlacement& placement) {
  // Writes to placement only on success, so after a null result the caller's placement is
  // unchanged.
  const auto fits = [&](const Item& container) {
    const std::optional<ItemPlacement> found = container.Container()->AddItemCheck(item);
    if (found) placement = *found;
    return found.has_value();
  };
  if (fits(destination)) return &destination;
  if (!GetSlots(destination)) return nullptr;
  // The first module with room wins. Modules without slots of their own are passed over, even if
  // they are containers.
  for (Item& module : destination.Container()->GetItems(true))
    if (GetSlots(module) && fits(module)) return &module;
  return nullptr;
}

}  // namespace

// What Check has found out, for use by Remove. Check sets the items and the equipment, CheckSlot
// the slot and the default part, and CheckSpace the placement. The raw pointers own nothing, so a
// Removal should not outlive the call that made it.
struct UninstallBodyPartItemOperationRequest::Removal {
  Item* part = nullptr;
  Equipment* equipment = nullptr;
  int32_t slotIndex = -1;
  // First the requested container; CheckSpace may replace it with a module inside that container.
  Item* destination = nullptr;
  ItemPlacement placement;
  // Empty when the account has no default parts; the slot then stays empty after the removal.
  std::optional<core::UniqueId> defaultBodyPartTemplateId;
};

void UninstallBodyPartItemOperationRequest::Describe(engine::TypeBuilder<UninstallBodyPartItemOperationRequest>& t) {
  t.TypeId("UninstallBodyPartItemOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &UninstallBodyPartItemOperationRequest::ItemId);
  t.Field("DestinationContainerId", &UninstallBodyPartItemOperationRequest::DestinationContainerId);
  t.Field("Position", &UninstallBodyPartItemOperationRequest::Position);
  t.Field("Rotate", &UninstallBodyPartItemOperationRequest::Rotate);
}

std::string UninstallBodyPartItemOperationRequest::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationContainer: " + DestinationContainerId.ToString() + " Position: " + Position.ToLogText();
}

// Runs the same check as ExecuteLocally and drops the result. The check moves no items, but it can
// set ErrorCode and clear Position.
bool UninstallBodyPartItemOperationRequest::CanExecute(ItemsOperationContext& context,
                                                       const core::ConnectionIdPtr& owner) {
  return Check(context, owner, false).has_value();
}

// Moves nothing yet: on the client, the body part leaves its slot when the response arrives.
bool UninstallBodyPartItemOperationRequest::ExecuteLocally(ItemsOperationContext& context,
                                                           const core::ConnectionIdPtr& owner) {
  return Check(context, owner, false).has_value();
}

std::optional<UninstallBodyPartItemOperationRequest::Removal> UninstallBodyPartItemOperationRequest::Check(
    ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError) {
  // CheckSlot dereferences the account without a test of its own and relies on this line.
  if (!context.GetAccount(sender)) return std::nullopt;
  Removal removal;
  removal.part = context.FindItem(ItemId);
  removal.destination = context.FindItem(DestinationContainerId);
  removal.equipment = context.FindOwner(ItemId);
  const Item* destination = removal.destination;
  // The destination must not be the part itself, because an item can't be put inside itself.
  if (!removal.part || !destination || !destination->IsContainer() || destination == removal.part ||
      !removal.equipment) {
    if (logError) {
      kRequestLog.Error("Invalid arguments: ItemId {ItemId} Item {Item} Destination {Destination}", ItemId,
                        removal.part, destination);
    }
    return std::nullopt;
  }
  // Refused without a log entry or an ErrorCode, even when logError is set.
  if (removal.part->IsLocked() || !destination->Container()->IsInspected()) return std::nullopt;
  // The order matters: CheckSlot finds the default body part, and CheckSpace needs it to know
  // which slots will be locked.
  if (!CheckSlot(context, sender, logError, removal) || !CheckSpace(context, logError, removal)) return std::nullopt;
  return removal;
}

bool UninstallBodyPartItemOperationRequest::CheckSlot(ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& sender, bool logError,
                                                      Removal& removal) {
  const Equipment& equipment = *removal.equipment;
  // The slot is looked up in the equipment, since the request names just the item.
  removal.slotIndex = equipment.GetSlotIndexForItem(ItemId);
  if (!equipment.IsValidSlotIndex(removal.slotIndex) || !equipment.IsBodyPartSlot(removal.slotIndex)) {
    if (logError)
      kRequestLog.Error("Slot is not support body part installation (SlotIndex={SlotIndex})", removal.slotIndex);
    return false;
  }
  const auto isLocked = [&](EquipmentSlotType slotType) {
    const Item* bodyPart = equipment.GetItemFromSlot(slotType);
    return bodyPart && bodyPart->IsLocked();
  };
  // One locked body part blocks the removal of the others as well, not just its own.
  if (std::ranges::any_of(equipment.Settings().BodyPartSlots, isLocked)) {
    ErrorCode = ErrorCodes::CantUninstallBodyPartDuringInstallation;
    return false;
  }

  const auto* defaultParts =
      BodyPartInstallationsUtils::FindDefaultBodyPartTemplateIds(context.ItemsManager(), *context.GetAccount(sender));
  // Without a list of default parts, the part may go and nothing replaces it.
  if (!defaultParts) return true;
  // A default part can't be uninstalled, since it is what would fill the slot again.
  if (std::ranges::find(*defaultParts, removal.part->TemplateId()) != defaultParts->end()) {
    ErrorCode = ErrorCodes::IsDefaultBodyPart;
    return false;
  }
  removal.defaultBodyPartTemplateId = EquipmentUtils::TryGetDefaultBodyPartTemplateId(context.ItemsManager(), equipment,
                                                                                      *defaultParts, removal.slotIndex);
  // When there is a list but it has no part for this slot, the removal is refused, so that the
  // slot doesn't stay empty.
  return removal.defaultBodyPartTemplateId.has_value();
}

bool UninstallBodyPartItemOperationRequest::CheckSpace(ItemsOperationContext& context, bool logError,
                                                       Removal& removal) {
  Item& part = *removal.part;
  const auto refuse = [&] {
    ErrorCode = ErrorCodes::NotEnoughSpace;
    return false;
  };

  // Items in slots that the new body part locks: they have to leave these slots.
  std::vector<Item*> extraItems;
  // The default part is not created until Remove, so its template has to tell which slots it will
  // lock.
  const Item* defaultPart = removal.defaultBodyPartTemplateId
                                ? context.ItemsManager().TryGetTemplate(*removal.defaultBodyPartTemplateId)
                                : nullptr;
  if (const auto* modifier = defaultPart ? defaultPart->GetComponent<EquipmentSlotModifierComponent>() : nullptr) {
    for (const auto& [slotType, lockState] : modifier->SlotsLockState()) {
      Item* item = lockState == EquipmentSlotLockState::Locked ? removal.equipment->GetItemFromSlot(slotType) : nullptr;
      // The part itself is left out, because its space is counted separately below.
      if (item && item != &part) extraItems.push_back(item);
    }
  }

  std::vector<core::UniqueId> fittingIds;
  // A requested position makes sense just in a grid. For another kind of container the cast gives
  // null, and the search below chooses the place.
  const auto* grid = dynamic_cast<const ItemsContainer*>(removal.destination->Container());
  if (Position != Cell::None && grid) {
    // Rotate asks for a turn, not for a final state: an unrotated part that can be rotated becomes
    // rotated, and a rotated one becomes unrotated. Without Rotate the part keeps its rotation.
    removal.placement = {Position, Rotate ? ItemUtils::CanBeRotated(part) && !part.IsRotated() : part.IsRotated()};
    // The cells of the part in its new rotation. The extra items are tested with these cells
    // taken, or they could be given the place where the part is about to go.
    const std::pair<Cell, ItemSize> reserved[] = {{Position, part.GetSize(removal.placement.IsRotated)}};
    const bool fits = grid->CanFit(Position, reserved[0].second) &&
                      (extraItems.empty() || grid->CanAddItems(extraItems, fittingIds, true, reserved));
    return fits || refuse();
  }

  // Without a usable position, the part goes into the destination or into one of its modules.
  removal.destination = FindItemDestination(*removal.destination, part, removal.placement);
  if (!removal.destination) {
    // The search also runs when no position was asked for, and then a failure is not logged.
    if (Position != Cell::None && logError) {
      kRequestLog.Error(
          "Can't override requested position for an item "
          "(ItemId={ItemId};DestinationContainerId={DestinationContainerId})",
          ItemId, DestinationContainerId);
    }
    return false;
  }
  // The place is now in removal.placement. This changes the request itself, so a later Check of
  // the same object goes straight to the search.
  Position = Cell::None;
  // The part and the extra items are tested together, because items that fit one by one may not
  // fit at once. With room for a single item, the part alone passes, but the part and one extra
  // item end in NotEnoughSpace.
  extraItems.insert(extraItems.begin(), &part);
  return removal.destination->Container()->CanAddItems(extraItems, fittingIds, true) || refuse();
}

// Does the removal that Check has prepared. On success, defaultBodyPart holds the new part, or
// stays null if there is none. After a failure the moved items are taken back and the caller has
// to drop defaultBodyPart.
bool UninstallBodyPartItemOperationRequest::Remove(ItemsOperationContext& context, const core::ConnectionIdPtr& sender,
                                                   const Removal& removal, ItemPtr& defaultBodyPart) {
  Item& part = *removal.part;
  Equipment& equipment = *removal.equipment;
  IItemsContainer& container = *removal.destination->Container();
  // Remembers where the part was, so it has to be made before the part leaves its slot.
  const ParentCache formerPlace(part, context, Utils::GetSlotsAccess(context, sender, ItemId));
  // Gathered before the body part changes. Afterwards, items whose slots were locked already could
  // not be told from those whose slots this removal locks.
  const std::vector<Item*> lockedBefore = BodyPartInstallationsUtils::GatherItemsInUnavailableEquipmentSlots(equipment);
  // Keeps the part alive between its removal from the slot and its arrival in the container.
  const ItemPtr kept = part.shared_from_this();
  if (!formerPlace.RemoveFromParent(context, ErrorCode)) return false;
  MovedItems movedItems;
  // Recorded right after the removal, so that TakeBack covers the part whichever later step fails.
  movedItems.Add(part, formerPlace);

  const auto installDefaultBodyPart = [&] {
    if (!removal.defaultBodyPartTemplateId) return true;
    // Assigned before EquipItem is tried, so the clean-up below also finds a part that was created
    // but could not be equipped.
    defaultBodyPart = context.ItemsManager().Create(*removal.defaultBodyPartTemplateId);
    if (defaultBodyPart && equipment.EquipItem(*defaultBodyPart, removal.slotIndex)) return true;
    kRequestLog.Error(
        "Can't create or equip defaultBodyPart from template (TemplateId={TemplateId};SlotIndex={SlotIndex})",
        removal.defaultBodyPartTemplateId, removal.slotIndex);
    return false;
  };
  // Rotation changes the size of the part, so it has to be set before AddItem places it.
  part.SetRotated(removal.placement.IsRotated);
  // The steps stop at the first failure and depend on their order. The part takes its checked
  // place before the extra items can fill it, and the default part has to be in its slot before
  // the slots that it locks are released.
  if (container.AddItem(part, removal.placement.Position) && installDefaultBodyPart() &&
      BodyPartInstallationsUtils::ReleaseUnavailableEquipmentSlots(context, equipment, lockedBefore, &container,
                                                                   &kRequestLog, movedItems, ErrorCode))
    return true;

  // The default part has to leave the slot before TakeBack, because the old part returns to it.
  if (defaultBodyPart) {
    equipment.RemoveItem(*defaultBodyPart);
    context.ItemsManager().Erase(defaultBodyPart->Id());
  }
  movedItems.TakeBack(context);
  return false;
}

ItemOperationPtr UninstallBodyPartItemOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                             const core::ConnectionIdPtr& sender) {
  // The server checks again against its own state, this time with logging.
  const std::optional<Removal> removal = Check(context, sender, true);
  ItemPtr defaultBodyPart;
  if (!removal || !Remove(context, sender, *removal, defaultBodyPart)) return Failed();

  Utils::PublishContainerChanged(context, removal->equipment->Id());
  // Uses the id from the Removal, because the part may have gone into a module instead of the
  // container in the request.
  Utils::PublishContainerChanged(context, removal->destination->Id());
  Utils::PublishConfirmedItemMove(context, sender);

  auto response = std::make_shared<UninstallBodyPartItemOperationResponse>();
  response->OperationId = OperationId;
  if (defaultBodyPart) response->DefaultBodyPartItemDto = ItemFactory::CreateDtoWithContainerFrom(*defaultBodyPart);
  response->SlotIndex = removal->slotIndex;
  response->RemovedItemId = ItemId;
  response->DestinationContainerId = removal->destination->Id();
  // Position and rotation are sent as they were carried out, so they can differ from the request.
  response->Position = removal->placement.Position;
  response->IsRotated = removal->part->IsRotated();
  return response;
}

// --- The response

static const engine::Logger kResponseLog = engine::Logger::Get("UninstallBodyPartItemOperationResponse");

void UninstallBodyPartItemOperationResponse::Describe(engine::TypeBuilder<UninstallBodyPartItemOperationResponse>& t) {
  t.TypeId("UninstallBodyPartItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("DefaultBodyPartItemDto", &UninstallBodyPartItemOperationResponse::DefaultBodyPartItemDto);
  t.Field("SlotIndex", &UninstallBodyPartItemOperationResponse::SlotIndex);
  t.Field("RemovedItemId", &UninstallBodyPartItemOperationResponse::RemovedItemId);
  t.Field("DestinationContainerId", &UninstallBodyPartItemOperationResponse::DestinationContainerId);
  t.Field("Position", &UninstallBodyPartItemOperationResponse::Position);
  t.Field("IsRotated", &UninstallBodyPartItemOperationResponse::IsRotated);
}

// Repeats the server's removal on the client: checks first, then the part, the default part and
// the items in locked slots, and the events at the end.
bool UninstallBodyPartItemOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                            const core::ConnectionIdPtr& owner) {
  const IAccount* account = context.GetAccount(owner);
  const auto accountId = account ? std::optional(account->GetId()) : std::nullopt;
  Equipment* equipment = account ? account->GetEquipment() : nullptr;
  if (!equipment) {
    kResponseLog.Error("Can't find equipment for account (AccountId={AccountId};Owner={Owner})", accountId,
                       owner != nullptr);
    return false;
  }
  const Item* destination = context.FindItem(DestinationContainerId);
  if (!destination || !destination->IsContainer()) {
    kResponseLog.Error("Can't find inventory for account (AccountId={AccountId};InventoryId={InventoryId})", accountId,
                       DestinationContainerId);
    return false;
  }
  // The slot must still hold the part that the server has removed. Otherwise the two sides differ,
  // and the client stops before it changes anything.
  const Item* installed = equipment->IsValidSlotIndex(SlotIndex) ? equipment->GetItemFromSlot(SlotIndex) : nullptr;
  if (!installed || installed->Id() != RemovedItemId) {
    kResponseLog.Error("Can't remove item from equipment (AccountId={AccountId};InventoryId={InventoryId})", accountId,
                       DestinationContainerId);
    return false;
  }

  // Taken before the part leaves its slot, as in Remove.
  const std::vector<Item*> lockedBefore =
      BodyPartInstallationsUtils::GatherItemsInUnavailableEquipmentSlots(*equipment);
  const ItemPtr removed = equipment->RemoveItemFromSlot(SlotIndex);
  IItemsContainer& container = *destination->Container();
  removed->SetRotated(IsRotated);
  if (!container.AddItem(*removed, Position)) {
    kResponseLog.Error(
        "Can't add item to container "
        "(AccountId={AccountId};ContainerId={ContainerId};ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
        accountId, DestinationContainerId, RemovedItemId, removed->TemplateId());
    return false;
  }
  // Comes before the release below, because the new part decides which slots are locked.
  if (DefaultBodyPartItemDto && !InstallDefaultBodyPart(context, *equipment)) return false;
  MovedItems movedItems;
  // The response doesn't list the extra items, so the client finds places for them itself, in the
  // container that already holds the removed part.
  if (!BodyPartInstallationsUtils::ReleaseUnavailableEquipmentSlots(context, *equipment, lockedBefore, &container,
                                                                    nullptr, movedItems, ErrorCode)) {
    movedItems.TakeBack(context);
    return false;
  }
  Utils::PublishContainerChanged(context, DestinationContainerId);
  Utils::PublishContainerChanged(context, equipment->Id());
  Utils::PublishConfirmedItemMove(context, owner);
  return true;
}

// Needs a filled DefaultBodyPartItemDto, which the caller checks.
bool UninstallBodyPartItemOperationResponse::InstallDefaultBodyPart(ItemsOperationContext& context,
                                                                    Equipment& equipment) const {
  const ItemDto& dto = DefaultBodyPartItemDto->Item;
  // Built from the server's DTO instead of the template, so the part has the same id on both
  // sides.
  const ItemPtr bodyPart =
      ItemFactory::CreateOrUpdateInstance(context.ItemsManager(), *DefaultBodyPartItemDto, /*registration=*/true);
  if (!bodyPart) {
    kResponseLog.Error("Can't create default body part item from dto (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
                       dto.Id, dto.TemplateId);
    return false;
  }
  if (equipment.EquipItem(*bodyPart, SlotIndex)) return true;
  kResponseLog.Error(
      "Can't equip default body part item (ItemId={ItemId};ItemTemplateId={ItemTemplateId};EquipmentId={EquipmentId})",
      dto.Id, dto.TemplateId, equipment.Id());
  return false;
}

}  // namespace items
