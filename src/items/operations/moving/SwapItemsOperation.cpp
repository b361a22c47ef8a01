/*
 * Plans a swap as a list of steps: both items are taken from their places, then each one goes to
 * the other's former place or is dropped. FindSides orders the pair so that the first item sits in
 * an equipment slot, and PutFirst and PutSecond rely on that. Both CanExecute functions use
 * CollectOperations as their test, so a swap is judged by the same rules that build it. Dropped
 * items are also kept in _drops until OnSuccess, which announces them and then the swap itself.
 */
#include "items/operations/moving/SwapItemsOperation.h"

#include <utility>

#include "core/events/EventBus.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemoveFromParentOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"

namespace items {

// Filled by FindSides before any step is added, so it keeps describing where the item came from,
// whatever the steps do later.
struct SwapItemsOperation::Side {
  Item* item = nullptr;
  ParentCache place;
  Equipment* equipment = nullptr;  // the equipment that has the item in a slot, or null

  bool IsInContainer() const { return !place.ParentId().IsEmpty(); }
  bool IsBodyPart() const { return item->HasComponent<BodyPartComponent>(); }
  bool IsFramePart() const {
    const auto* bodyPart = item->GetComponent<BodyPartComponent>();
    return bodyPart && bodyPart->IsFramePart();
  }
};

void SwapItemsOperation::Describe(engine::TypeBuilder<SwapItemsOperation>& t) {
  t.TypeId("SwapItemsOperation").Base<CompositeOperation>().Mark(core::kSentByClients);
  t.Field("TargetItemId", &SwapItemsOperation::TargetItemId).Key(2);
  t.Field("OriginItemId", &SwapItemsOperation::OriginItemId).Key(3);
  t.Field("ForceDropItem", &SwapItemsOperation::ForceDropItem).Key(4);
}

// Collects into a temporary operation, so the steps and drops gathered for the question never mix
// with those of an operation that will run.
bool SwapItemsOperation::CanExecute(const core::UniqueId& originItemId, const core::UniqueId& targetItemId,
                                    ItemsOperationContext& context) {
  // ForceDropItem doesn't matter here: it changes nothing about what is possible.
  return SwapItemsOperation(originItemId, targetItemId, false).CollectOperations(context, nullptr);
}

bool SwapItemsOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return CanExecute(OriginItemId, TargetItemId, context);
}

// Finds both items and their places. The first one is in an equipment slot, if possible in the player's own.
bool SwapItemsOperation::FindSides(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                   Side& first, Side& second) const {
  const auto find = [&](const core::UniqueId& itemId, Side& side) {
    side.item = context.FindItem(itemId);
    if (!side.item) return false;
    side.place = ParentCache(*side.item, context, ItemSlotAccess::ForEveryone);
    side.equipment = context.FindEquipment(side.place.EquipmentId());
    return true;
  };
  if (OriginItemId == TargetItemId || !find(OriginItemId, first) || !find(TargetItemId, second)) return false;
  // If only one item is in a slot, that one is first. If both are, the origin stays first only
  // when its equipment belongs to the asking player; otherwise the target takes its place. Two
  // empty player ids compare as equal.
  const bool isOriginFirst =
      first.equipment && (!second.equipment || context.FindPlayerIdByConnectionId(player) ==
                                                   context.FindPlayerIdByEquipment(first.equipment));
  if (!isOriginFirst) std::swap(first, second);
  // Null after the ordering means that neither item is in a slot, and such a pair can't be swapped
  // here.
  return first.equipment != nullptr;
}

bool SwapItemsOperation::CollectOperations(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Side first, second;
  // Drops of an earlier collection must go, or OnSuccess would announce them again.
  _drops.clear();
  if (!FindSides(context, owner, first, second)) return false;
  if (first.item->IsBroken() || second.item->IsBroken()) return false;
  // Between two places of one body, both things would just fall to the ground: limbs, too, without being cut off.
  if (first.equipment == second.equipment && context.IsPlayerDead(context.FindPlayerIdByEquipment(first.equipment)))
    return false;
  // Otherwise a container could end up inside itself: swapping a worn backpack with a thing in it
  // would put the backpack into its own contents. The reverse can't happen, as the first item is
  // directly in a slot.
  if (ItemUtils::IsSameOrInside(second.item, *first.item)) return false;
  if (Utils::IsInteractingWithShop(*first.item, second.item, nullptr)) return false;
  // Both removals come before either placement, so that each item finds the other's place free.
  AddOperation(std::make_shared<RemoveFromParentOperation>(first.item->Id()));
  AddOperation(std::make_shared<RemoveFromParentOperation>(second.item->Id()));
  return PutFirst(context, owner, first, second) && PutSecond(context, owner, first, second);
}

// Sends the first item to where the second was: into its container, into its slot, or to the
// ground if the second lay in the world. With a dead owner of that slot, a body part is dropped,
// and so is anything else if ForceDropItem is set.
bool SwapItemsOperation::PutFirst(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                  const Side& first, const Side& second) {
  if (second.IsInContainer()) {
    auto add = std::make_shared<AddItemOperation>(first.item->Id(), second.place.ParentId());
    // Names the item that is about to leave, as the check below runs during planning, when the
    // second item may still fill the room.
    add->ReplacedItemId = second.item->Id();
    add->SkipCanExecute = true;
    add->SetFormerPlace(first.place);
    const bool isAllowed = add->CanExecute(context, player);
    AddOperation(std::move(add));
    return isAllowed;
  }
  const bool isInSlot = second.equipment != nullptr;
  if (isInSlot && !(context.IsPlayerDead(context.FindPlayerIdByEquipment(second.equipment)) &&
                    (first.IsBodyPart() || ForceDropItem)))
    return PutIntoSlotOf(context, player, first, second, ItemSlotAccess::ForOthers);
  // Reached only when the first item won't get a slot or a container. The frame part that matters
  // is the one in the dead character's slot, or the first item itself if the second lay in the
  // world.
  if (isInSlot ? second.IsFramePart() : first.IsFramePart()) {
    if (!Utils::SwapBodyPartsToFrameEnabled()) return false;
    if (first.IsFramePart()) return true;  // the part isn't dropped: it can't exist without a body
  }
  Drop(std::make_shared<DropItemOperation>(first.item->Id(), first.equipment->Id()));
  return true;
}

// Sends the second item into the first one's slot, or drops it when the slot's owner is dead and
// the item is a body part or ForceDropItem is set. The drop starts from the second item's own
// former place.
bool SwapItemsOperation::PutSecond(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                   const Side& first, const Side& second) {
  if (context.IsPlayerDead(context.FindPlayerIdByEquipment(first.equipment)) &&
      (second.IsBodyPart() || ForceDropItem)) {
    Drop(std::make_shared<DropItemOperation>(second.item->Id(), second.place.GetParentOrEquipmentId()));
    return true;
  }
  if (second.IsBodyPart()) {
    if (ItemUtils::IsWornOut(*second.item)) return false;
    // A body part may only replace something in a body part slot, so it can't end up in a slot for
    // gear.
    if (!first.equipment->IsBodyPartSlot(first.equipment->GetSlotIndexForItem(first.item->Id()))) return false;
  }
  // ForOwner here and ForOthers in PutFirst follow from FindSides, which prefers the player's own
  // equipment for the first side.
  return PutIntoSlotOf(context, player, second, first, ItemSlotAccess::ForOwner);
}

// Equips the moved item in the slot of the replaced one and clears the slots that it locks. If it
// locks two slots, and one holds the replaced item and the other a third item, only the third is
// dropped. Outside a battle session that case fails with NotEnoughSpace instead.
bool SwapItemsOperation::PutIntoSlotOf(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                       const Side& moved, const Side& replaced, ItemSlotAccess access) {
  const Equipment& equipment = *replaced.equipment;
  auto equip = std::make_shared<EquipItemOperation>(moved.item->Id(), equipment.Id(),
                                                    equipment.GetSlotIndexForItem(replaced.item->Id()));
  equip->IgnoreBusyCheck = true;
  equip->AccessOverride = access;
  equip->SkipCanExecute = true;
  equip->SetFormerPlace(moved.place);
  const bool isAllowed = equip->CanExecute(context, player);

  if (const auto* modifier = moved.item->GetComponent<EquipmentSlotModifierComponent>()) {
    for (const auto& [slotType, lockState] : modifier->SlotsLockState()) {
      const Item* occupant = equipment.GetItemFromSlot(slotType);
      if (lockState != EquipmentSlotLockState::Locked || !occupant || occupant == moved.item ||
          occupant == replaced.item)
        continue;
      if (!context.IsBattleSession()) {
        ErrorCode = ErrorCodes::NotEnoughSpace;
        return false;
      }
      Drop(std::make_shared<DropItemOperation>(occupant->Id()));
    }
  }
  // Added after the drops, so the slots to be locked are empty by the time the item is equipped.
  AddOperation(std::move(equip));
  return isAllowed;
}

// Adds a step that drops an item. It is announced only in OnSuccess, as a later step may still fail.
void SwapItemsOperation::Drop(std::shared_ptr<DropItemOperation> operation) {
  operation->SetIsStep();
  _drops.push_back(operation);
  AddOperation(std::move(operation));
}

void SwapItemsOperation::OnSuccess(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  for (const auto& drop : _drops) drop->Announce(context);
  // A connection without a player is reported as player -1.
  context.EventPublisher().Publish(
      ItemsSwapEvent(context.FindPlayerIdByConnectionId(owner).value_or(-1), OriginItemId, TargetItemId));
}

}  // namespace items
