/*
 * Each way into the operation runs Plan first, which looks up the item and destination, applies
 * the rules and settles the final cell. The checks stop there, while Execute goes on to take the
 * item out of its place, Put adds it to the container and the events follow. Two ParentCache
 * members remember where the item was and where it went; RevertLocally needs both, and a filled
 * first one marks the operation as executed. ExecuteLocally can be undone, whereas
 * ExecuteAuthoritative answers the sender with success or failure.
 */
#include "items/operations/moving/AddItemOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountComponent.h"
#include "items/account/IAccount.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/components/AccessComponents.h"
#include "items/components/BodyComponents.h"
#include "items/components/ContainerComponents.h"
#include "items/components/UsageComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("AddItemOperation");

// Working data of one call, with plain pointers that aren't kept afterwards. The destination
// starts as the requested container, but FindPlace may replace it with a module inside, so later
// steps must read it from here and not from DestinationContainerId.
struct AddItemOperation::Move {
  Item* item = nullptr;
  Item* destination = nullptr;
  ItemPlacement placement;
};

// The looting distance and the former place have no field here, so whoever runs the operation has
// to set them through their setters.
void AddItemOperation::Describe(engine::TypeBuilder<AddItemOperation>& t) {
  t.TypeId("AddItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &AddItemOperation::ItemId).Key(2);
  t.Field("DestinationContainerId", &AddItemOperation::DestinationContainerId).Key(3);
  t.Field("ReplacedItemId", &AddItemOperation::ReplacedItemId).Key(4);
  t.Field("Position", &AddItemOperation::Position).Key(5);
  t.Field("Rotate", &AddItemOperation::Rotate).Key(6);
  t.Field("SkipCanExecute", &AddItemOperation::SkipCanExecute).Key(7);
}

std::string AddItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationContainer: " + DestinationContainerId.ToString() + " Position: " + Position.ToLogText() +
         " Rotate: " + (Rotate ? "True" : "False");
}

// --- Checks

bool AddItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Move move;
  return Plan(context, owner, Rules::Check, move);
}

// The placement is written only on success. Its id can be that of a module instead of
// DestinationContainerId, when the free slot was found further inside.
bool AddItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner,
                                  ItemsContainerUtils::NestedPlacement& placement) {
  Move move;
  if (!Plan(context, owner, Rules::Check, move)) return false;
  placement = {move.destination->Id(), move.placement};
  return true;
}

// Fills the move without touching the items, though a refusal can set ErrorCode. Rules::Ignore
// skips the use, ownership, requirement and distance checks, but both items must still exist and a
// missing position is still searched for. A given position isn't tested for room here: that shows
// only when Put adds the item.
bool AddItemOperation::Plan(ItemsOperationContext& context, const core::ConnectionIdPtr& player, Rules rules,
                            Move& move) {
  move.item = context.FindItem(ItemId);
  move.destination = context.FindItem(DestinationContainerId);
  const Item* item = move.item;
  const Item* destination = move.destination;
  if (item && item == destination) return false;  // a bag was dropped on itself
  if (!item || !destination || !destination->IsContainer()) {
    if (rules == Rules::Check) return false;  // screens also ask for things that are only pictures
    kLog.Error(
        "Invalid arguments (ItemId={ItemId};Item={Item};DestinationId={DestinationId};Destination={Destination})",
        ItemId, item, destination ? std::optional(destination->Id()) : std::nullopt, destination);
    return false;
  }
  // Rotate toggles the current state. An upright item that can be rotated becomes rotated, a
  // rotated one turns back to upright, and one that can't be rotated ends upright. Without Rotate
  // the item keeps its state.
  move.placement = {Position, Rotate ? ItemUtils::CanBeRotated(*item) && !item->IsRotated() : item->IsRotated()};

  const bool logError = rules == Rules::CheckAndLog;
  if (rules != Rules::Ignore && Utils::IsInUse(context, *item)) {
    ErrorCode = ErrorCodes::IsInUse;
    return false;
  }
  if (rules != Rules::Ignore &&
      (!CheckEnds(context, logError, move) || !CheckRequirements(context, player, logError, move)))
    return false;
  // The search overwrites the whole placement, including the rotation worked out above, which is
  // why Rotate counts only with a given position.
  if (Position == Cell::None && !FindPlace(context, move)) return false;
  if (rules == Rules::Ignore) return true;
  // The first requirements check saw the requested container. If the search chose a module
  // instead, the item has to meet the requirements for that module as well.
  if (move.destination != destination && !CheckRequirements(context, player, logError, move)) return false;
  return CheckDistance(context, player, logError, move);
}

// Rules about the two places themselves, before any cell is searched. Most refusals here leave
// ErrorCode untouched, so a caller can get false without a reason.
bool AddItemOperation::CheckEnds(const ItemsOperationContext& context, bool logError, const Move& move) {
  const Item& item = *move.item;
  if (Utils::IsInteractingWithShop(*move.item, move.destination, logError ? &kLog : nullptr)) return false;
  const Equipment* equipment = context.FindOwner(ItemId);
  // Stays -1 when nobody owns the item or it isn't directly in an equipment slot, and the slot
  // rules are then skipped.
  const int32_t slotIndex = equipment ? equipment->GetSlotIndexForItem(ItemId) : -1;
  if (slotIndex != -1) {
    if (item.HasComponent<BodyPartComponent>() && equipment->IsBodyPartSlot(slotIndex)) {
      if (context.IsBattleSession()) ErrorCode = ErrorCodes::IsPartOfBody;
      return false;
    }
    // Inside a bag, a safe stash could be dropped after all, and nobody can pick it up.
    if (context.IsBattleSession() && equipment->IsSlotUndroppable(slotIndex)) return false;
  }
  if (!ItemUtils::IsInspected(*move.destination, nullptr)) return false;
  // Crates and machines stay where they stand.
  const bool isInWorld = context.IsBattleSession() && !item.HasParent() && !context.FindOwner(ItemId);
  if (isInWorld && !item.HasComponent<IsPickableComponent>()) return false;
  // Putting an item into the slot it already occupies is refused as pointless. In other containers
  // the same cell is allowed, since the item may be rotated on the spot.
  const bool isThere = GetSlots(*move.destination) && item.Parent() == move.destination &&
                       move.destination->Container()->GetItemPosition(item) == Position;
  return !isThere;
}

bool AddItemOperation::CheckDistance(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                     bool logError, const Move& move) const {
  // A limit of 0 is a real limit; the default of -1 switches the check off. Written as a negation,
  // the test also treats NaN as no limit.
  if (!(_maxLootingDistance >= 0)) return true;
  const Equipment* equipment = Utils::GetEquipment(context, player);
  // Without equipment for the player, the owner of the item stands in for the player.
  const std::optional<int32_t> playerId =
      context.FindPlayerIdByEquipment(equipment ? equipment : context.FindOwner(ItemId));
  for (const Item* end : {move.item, move.destination}) {
    if (Utils::IsPlayerInRangeOfItem(context, playerId, end, _maxLootingDistance)) continue;
    if (logError) kLog.Error("{ItemId} is out of looting range", end->Id());
    return false;
  }
  return true;
}

bool AddItemOperation::CheckRequirements(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                         bool logError, const Move& move) {
  // The item for the player's account is made only when there are requirements, which alone look at it.
  ItemPtr accountItem;
  const IAccount* account = context.GetAccount(player);
  if (account && move.item->HasComponent<InteractionRequirementsComponent>()) {
    if (const GameplayConstantsData* constants = Utils::GetGameplayConstants(context)) {
      const IAttributesDataProvider* attributes = context.GetAttributesDataProvider(player);
      AccountInfo info;
      info.AccountLevel = account->GetLevel();
      info.Counters = &account->GetCounters();
      info.AttributeHost = attributes ? &attributes->GetAttributeHost() : nullptr;
      accountItem = ItemUtils::CreateFakeAccountItem(info, constants, context.ItemsManager());
    }
  }
  // The account item is null when there is no account, no requirements component or no constants,
  // and the check runs all the same. It's declared outside the block above so that it lives until
  // this call.
  const ErrorInfo error = Utils::AddItemInteractionCheck(move.item, move.destination, accountItem.get());
  if (error.ErrorCode == ErrorCodes::None) return true;
  if (logError) {
    kLog.Error("Attribute requirements not met (item={Item};destination={Destination};errorCode={ErrorCode}", move.item,
               move.destination, error.ErrorCode);
  }
  SetErrorInfo(error);
  return false;
}

// Tries the destination first, then each slot container inside it, and takes the first that
// accepts the item. For example, when a weapon has no free slot for the item but one of its
// modules does, the move ends up pointing at that module.
bool AddItemOperation::FindPlace(const ItemsOperationContext& context, Move& move) {
  // Clears a code left by an earlier run, so that only this search's result is reported.
  ErrorCode = ErrorCodes::None;
  const Item* replaced = ReplacedItemId ? context.FindItem(*ReplacedItemId) : nullptr;
  const auto fits = [&](Item& destination) {
    const std::optional<ItemPlacement> placement = destination.Container()->AddItemCheck(*move.item, replaced);
    if (!placement) return false;
    move.destination = &destination;
    move.placement = *placement;
    return true;
  };
  if (fits(*move.destination)) return true;
  const IItemsContainer& container = *move.destination->Container();
  if (!GetSlots(*move.destination)) {
    // The item was refused, so the filter alone tells the reasons apart: if it accepts the item,
    // space was the problem.
    ErrorCode = container.AddItemFilterCheck(*move.item) ? ErrorCodes::NotEnoughSpace : ErrorCodes::NotCompatibleFilter;
    return false;
  }
  for (Item& module : container.GetItems(true))
    if (GetSlots(module) && fits(module)) return true;
  ErrorCode = ErrorCodes::WeaponSlotIsBusy;
  return false;
}

// --- Moving the item

bool AddItemOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) {
  Move move;
  if (!Plan(context, player, SkipCanExecute ? Rules::Ignore : Rules::CheckAndLog, move)) return false;
  // Has to be recorded before the removal, because afterwards the item no longer knows its place.
  _initialParentCache = ParentCache(*move.item, context, Utils::GetSlotsAccess(context, player, ItemId));
  if (!_initialParentCache.RemoveFromParent(context, ErrorCode)) {
    // Emptied on failure, so the operation doesn't count as executed and may be tried again.
    _initialParentCache = {};
    return false;
  }
  if (!Put(move, isAuthority)) {
    // The item is already out at this point; without this step a failed move would leave it
    // nowhere.
    _initialParentCache.RestoreParent(context);
    _initialParentCache = {};
    return false;
  }
  _destinationParentCache = ParentCache(*move.item, context, ItemSlotAccess::ForEveryone);
  if (isAuthority) {
    // A former place set by the caller wins over the recorded one, as the item may have had no
    // parent when this operation started.
    Utils::PublishPlayerItemTakenEventsIfNecessary(
        context, *move.item, _formerPlace == ParentCache::Null ? _initialParentCache : _formerPlace);
  }
  PublishEvents(context, move.destination->Id());
  return true;
}

bool AddItemOperation::Put(const Move& move, bool isAuthority) {
  Item& item = *move.item;
  IItemsContainer& container = *move.destination->Container();
  const bool isSlotContainer = GetSlots(*move.destination);
  _grownWeaponId = {};
  if (isSlotContainer && item.HasComponent<ParentResizeComponent>()) {
    // The new module makes the weapon larger, so the container around it needs room.
    if (Item* outer = ItemUtils::GetClosestContainerNot<SlotItemsContainer>(*move.destination)) {
      // Climbs from the destination to the item lying directly in the outer container, as that is
      // the one whose cells change. For a module going onto a mount on a weapon in a backpack, it
      // steps from the mount to the weapon and stops there.
      Item* weapon = move.destination;
      while (weapon->Parent() != outer) weapon = weapon->Parent();
      const ItemSize size = ItemUtils::CalculateSizeWithExtension(
          *weapon, ItemUtils::GetSizeExtensionFromChildrenWithItem(*weapon, item));
      if (!outer->Container()->ResizeItemCheck(*weapon, size)) {
        if (isAuthority) kLog.Error("Container {Destination} doesn't have space for Item {Item}", *outer, *weapon);
        ErrorCode = ErrorCodes::NotEnoughSpaceAfterResizeItem;
        return false;
      }
      // Remembered before the item is added, while the weapon still has its old cell.
      _grownWeaponId = weapon->Id();
      _grownWeaponCell = outer->Container()->GetItemPosition(*weapon);
    }
  }

  // Must come before adding, since AddItem gets only the cell and the size check below reads the
  // rotation from the item.
  item.SetRotated(move.placement.IsRotated);
  if (container.AddItem(item, move.placement.Position)) return true;
  if (!container.AddItemFilterCheck(item)) {
    ErrorCode = isSlotContainer ? ErrorCodes::NotMatchAnySlot : ErrorCodes::NotCompatibleFilter;
  } else if (!container.CanFit(move.placement.Position, item.SizeWithRotation())) {
    ErrorCode = ErrorCodes::NotEnoughSpace;
  }
  if (isAuthority) {
    kLog.Error(
        "Can't add item to valid destination "
        "(itemId={itemId};validDestinationId={validDestinationId};ErrorCode={ErrorCode})",
        ItemId, move.destination->Id(), ErrorCode);
  }
  return false;
}

void AddItemOperation::PublishEvents(ItemsOperationContext& context, const core::UniqueId& destinationId) const {
  const core::UniqueId& origin = _initialParentCache.GetParentOrEquipmentId();
  // A move within one container is reported as one event instead of a removal and an addition.
  if (origin == destinationId) {
    Utils::PublishItemMoved(context, destinationId, ItemId);
    return;
  }
  if (!origin.IsEmpty()) Utils::PublishItemRemoved(context, origin, ItemId);
  Utils::PublishItemAdded(context, destinationId, ItemId);
}

bool AddItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // A second local run would overwrite the recorded places and make the first one impossible to
  // revert.
  CheckNotExecuted(_initialParentCache != ParentCache::Null);
  return Execute(context, owner, false);
}

bool AddItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_initialParentCache != ParentCache::Null && _destinationParentCache != ParentCache::Null);
  // Both caches are emptied up front, so a revert can't run twice, even if a step below fails.
  const ParentCache from = std::exchange(_destinationParentCache, {});
  const ParentCache to = std::exchange(_initialParentCache, {});
  // The order matters: the weapon shrinks only once the item is out, and it must be back in its
  // old cell before the item returns, as it may cover the cells the item came from.
  if (!from.TakeBack(context) || !ReturnGrownWeapon(context) || !to.RestoreParent(context)) return false;
  if (!to.ParentId().IsEmpty()) Utils::PublishItemAdded(context, to.ParentId(), ItemId);
  if (!from.ParentId().IsEmpty() && from.ParentId() != to.ParentId())
    Utils::PublishItemRemoved(context, from.ParentId(), ItemId);
  return true;
}

// Moves a weapon that grew by the item back to its old cell. The weapon already has its old size again, as the item is
// out.
bool AddItemOperation::ReturnGrownWeapon(const ItemsOperationContext& context) const {
  if (_grownWeaponId.IsEmpty()) return true;
  const Item* weapon = context.FindItem(_grownWeaponId);
  if (!weapon || !weapon->HasParent()) return false;
  IItemsContainer& container = *weapon->Parent()->Container();
  const ItemSize size = weapon->SizeWithRotation();
  if (!container.CanFit(_grownWeaponCell, size, weapon->Id())) return false;
  container.UpdateItemAreaOnGrid(*weapon, size, _grownWeaponCell);
  return true;
}

ItemOperationPtr AddItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr& sender) {
  if (!Execute(context, sender, true)) return Failed();
  Utils::PublishConfirmedItemMove(context, sender);
  return Succeeded();
}

// The local run leaves this event out, because the move could still be reverted; the authority
// publishes it right after executing.
void AddItemOperation::OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Utils::PublishConfirmedItemMove(context, owner);
}

}  // namespace items
