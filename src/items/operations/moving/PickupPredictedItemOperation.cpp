/*
 * Lets the client choose a place for an item, the server carry out the move, and the client repeat
 * it once confirmed. ExecuteLocally only fills in IsEquipOperation, SlotIndex, Position and Rotate
 * through TryGetOperation. MakeMove turns these fields into an EquipItemOperation or an
 * AddItemOperation, which ExecuteAuthoritative runs on the server and OnConfirmation runs on the
 * client as already confirmed. OnConfirmation therefore needs a successful ExecuteLocally on the
 * same object first.
 */
#include "items/operations/moving/PickupPredictedItemOperation.h"

#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/equipment/Equipment.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("PickupPredictedItemOperation");

// GetReach dereferences this for items that the client has picked up, so RegisterConfigVars has to
// run before that.
static core::ConfigVar* _predictedItemPickupRange;

void PickupPredictedItemOperation::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_predictedItemPickupRange, {"character.predicted_item_pickup_range", "40.0",
                                                     "Defines max distance of predicted dropped item pick upping"});
}

void PickupPredictedItemOperation::Describe(engine::TypeBuilder<PickupPredictedItemOperation>& t) {
  t.TypeId("PickupPredictedItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &PickupPredictedItemOperation::ItemId).Key(2);
  t.Field("EquipmentId", &PickupPredictedItemOperation::EquipmentId).Key(3);
  t.Field("IsEquipOperation", &PickupPredictedItemOperation::IsEquipOperation).Key(4);
  t.Field("SlotIndex", &PickupPredictedItemOperation::SlotIndex).Key(5);
  t.Field("Position", &PickupPredictedItemOperation::Position).Key(6);
  t.Field("Rotate", &PickupPredictedItemOperation::Rotate).Key(7);
}

std::string PickupPredictedItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationContainer: " + EquipmentId.ToString();
}

// --- Choosing a place

float PickupPredictedItemOperation::GetReach(const ItemsOperationContext& context, const core::UniqueId& itemId) {
  return context.IsPickedUpByClient(itemId) ? _predictedItemPickupRange->FloatValue() : 0;
}

// Prefers a slot, then tries containers in the order that the equipment gives for this item, and
// stops at the first that accepts it. The fields are overwritten while trying, so they hold a
// valid choice only when this returns true.
bool PickupPredictedItemOperation::TryGetOperation(ItemsOperationContext& context,
                                                   const core::ConnectionIdPtr& player) {
  const Equipment* equipment = context.FindEquipment(EquipmentId);
  const Item* item = context.FindItem(ItemId);
  if (!equipment || !item) return false;
  if (const auto slotIndex = equipment->CanEquipItem(*item)) {
    // MakeMove reads these two fields, so they are set before the check. If the check fails, a
    // container that accepts the item sets IsEquipOperation back to false.
    IsEquipOperation = true;
    SlotIndex = *slotIndex;
    if (MakeMove(context, false)->CanExecute(context, player)) return true;
  }
  for (const int32_t slotIndex : equipment->GetSlotsOrderForItem(*item))
    if (TryGetValidOperation(context, player, *item, *equipment, slotIndex)) return true;
  return false;
}

bool PickupPredictedItemOperation::TryGetValidOperation(ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr& player, const Item& item,
                                                        const Equipment& equipment, int32_t slotIndex) {
  const Item* container = equipment.IsValidSlotIndex(slotIndex) ? equipment.GetItemFromSlot(slotIndex) : nullptr;
  if (!container || !container->IsContainer()) return false;
  // A trial operation without a position: its CanExecute reports in place where the item would go,
  // which can be another container than the one in the slot.
  AddItemOperation add(ItemId, container->Id());
  add.SetMaxLootingDistance(GetReach(context, ItemId));
  ItemsContainerUtils::NestedPlacement place;
  if (!add.CanExecute(context, player, place)) return false;
  IsEquipOperation = false;
  SlotIndex = slotIndex;
  // Position refers to the container in the slot. A cell of a nested container would be misread
  // there, so None is stored instead.
  const bool isDirectlyInside = place.ContainerId == container->Id();
  Position = isDirectlyInside ? place.Placement.Position : Cell::None;
  // Rotate is a change, not the final state: an item that is already rotated and fits rotated
  // gives false, while an unrotated one that fits rotated gives true.
  Rotate = isDirectlyInside && place.Placement.IsRotated != item.IsRotated();
  return true;
}

std::unique_ptr<AbstractItemOperation> PickupPredictedItemOperation::MakeMove(const ItemsOperationContext& context,
                                                                              bool isConfirmed) const {
  const float maxDistance = isConfirmed ? -1 : GetReach(context, ItemId);
  if (IsEquipOperation) {
    auto equip = std::make_unique<EquipItemOperation>(ItemId, EquipmentId, SlotIndex);
    equip->SkipCanExecute = isConfirmed;
    equip->SetMaxLootingDistance(maxDistance);
    return equip;
  }
  // Only the slot index is stored, so the container is looked up again on each call, and whichever
  // container is in the slot at that moment is used.
  const Equipment* equipment = context.FindEquipment(EquipmentId);
  const Item* container =
      equipment && equipment->IsValidSlotIndex(SlotIndex) ? equipment->GetItemFromSlot(SlotIndex) : nullptr;
  if (!container || !container->IsContainer()) return nullptr;
  auto add = std::make_unique<AddItemOperation>(ItemId, container->Id(), Position, Rotate, isConfirmed);
  add->SetMaxLootingDistance(maxDistance);
  return add;
}

// Chooses on a temporary operation, so that asking doesn't overwrite the place already chosen in
// this one.
bool PickupPredictedItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return PickupPredictedItemOperation(ItemId, EquipmentId).TryGetOperation(context, owner);
}

// --- Picking up

bool PickupPredictedItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  _isChosen = TryGetOperation(context, owner);
  return _isChosen;
}

ItemOperationPtr PickupPredictedItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                    const core::ConnectionIdPtr& sender) {
  // A null move, when the slot holds no container on the server, is answered like a refused one.
  const auto move = MakeMove(context, false);
  return Respond(move && !IsRefusal(move->ExecuteAuthoritative(context, sender).get()));
}

void PickupPredictedItemOperation::OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  if (!_isChosen) throw engine::InvalidOperation("Can't confirm not executed operation. Call ExecuteLocally first.");
  // Made as confirmed, so GetReach isn't asked again and the equip operation skips its CanExecute.
  // A failure here is only logged, since the server has already made the move.
  const auto move = MakeMove(context, true);
  if (move && move->ExecuteLocally(context, owner))
    move->OnConfirmation(context, owner);
  else
    kLog.Error("Can't repeat what the server did: {Operation}", *this);
}

}  // namespace items
