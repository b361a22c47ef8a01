/*
 * Splits the move of a stack into smaller operations: one for each stack that still has room, then
 * at most one that adds the rest as an item. The plan is made before any step runs, so it counts
 * the remaining units itself instead of reading them from the origin. A plan hands over its steps
 * only if it succeeds as a whole. CanExecute makes the same plan on a copy, so that this object
 * collects no steps from a mere check.
 */
#include "items/operations/moving/MoveStackableItemOperation.h"

#include <memory>
#include <utility>
#include <vector>

#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

MoveStackableItemOperation::MoveStackableItemOperation(const core::UniqueId& originItemId, const Equipment& equipment,
                                                       bool isCreatedAuthoritative)
    : OriginItemId(originItemId),
      DestinationEquipmentId(equipment.Id()),
      IsCreatedAuthoritative(isCreatedAuthoritative) {}

void MoveStackableItemOperation::Describe(engine::TypeBuilder<MoveStackableItemOperation>& t) {
  t.TypeId("MoveStackableItemOperation").Base<CompositeOperation>().Mark(core::kSentByClients);
  t.Field("TargetItemId", &MoveStackableItemOperation::TargetItemId).Key(2);
  t.Field("OriginItemId", &MoveStackableItemOperation::OriginItemId).Key(3);
  t.Field("DestinationEquipmentId", &MoveStackableItemOperation::DestinationEquipmentId).Key(4);
  t.Field("IsCreatedAuthoritative", &MoveStackableItemOperation::IsCreatedAuthoritative).Key(5);
}

// Collects the steps of the move for the items as they are now.
class MoveStackableItemOperation::Plan {
 public:
  std::vector<ItemOperationPtr> operations;

  // The origin must have a StackableComponent, as its quantity is read without a test;
  // CollectOperations makes sure of that. The plan keeps references, so it must not outlive the
  // call that creates it.
  Plan(ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Item& origin, bool skipCanExecute)
      : _context(context),
        _player(player),
        _origin(origin),
        _skipCanExecute(skipCanExecute),
        _unitsLeft(origin.GetComponent<StackableComponent>()->Quantity) {}

  bool ToItem(const Item& target) {
    FillUp(target);
    // Only stacks directly in the target are filled up, not those in containers inside it. An
    // equipment is searched at every depth that the player knows.
    if (target.IsContainer()) FillUpInside(*target.Container(), false);
    return _unitsLeft < 1 ? _isAllowed : AddRest(target);
  }

  bool ToEquipment(const Equipment& equipment) {
    // The equipment decides the order of the slots, and so which stacks are filled up first.
    for (const int32_t slotIndex : equipment.GetSlotsOrderForItem(_origin)) {
      const Item* holder = equipment.IsValidSlotIndex(slotIndex) ? equipment.GetItemFromSlot(slotIndex) : nullptr;
      if (holder && IsKnown(*holder)) FillUpInside(*holder->Container(), true);
    }
    if (_unitsLeft < 1) return _isAllowed;
    const int32_t slotIndex = equipment.FindAvailableSlotIndexForItem(_origin, true);
    const Item* holder = slotIndex == -1 ? nullptr : equipment.GetItemFromSlot(slotIndex);
    // If no slot holds an item that can take the rest, the move still succeeds as long as some
    // units could be stacked.
    return holder ? AddRest(*holder) : IsStacked() && _isAllowed;
  }

 private:
  bool IsStacked() const { return !operations.empty(); }
  // Whether the player knows the contents. Stacks that his client doesn't have can't be filled up there.
  bool IsKnown(const Item& item) const {
    // Only the authority asks for the player's own statuses; otherwise null is passed on.
    const IItemStatusProvider* statuses =
        _context.ItemsManager().IsAuthoritative() ? _context.GetItemStatusProvider(_player) : nullptr;
    return item.IsContainer() && ItemUtils::IsInspected(item, statuses);
  }

  void FillUpInside(const IItemsContainer& container, bool recursively) {
    for (const Item* item : ItemsContainerUtils::GetItemsRowByRow(container)) {
      // Tested before each item, since a nested container may have used up the units in the
      // meantime.
      if (_unitsLeft < 1) return;
      FillUp(*item);
      if (recursively && IsKnown(*item)) FillUpInside(*item->Container(), true);
    }
  }

  void FillUp(const Item& item) {
    // The origin can lie in the container that is searched and must not be stacked onto itself.
    // The second test also guarantees the component that is read next.
    if (&item == &_origin || !Utils::HasStackItemsOperation(_origin, item)) return;
    const auto& stack = *item.GetComponent<StackableComponent>();
    if (stack.Quantity >= stack.StackCapacity()) return;
    // May go below zero, so the callers test for less than 1. With 50 units and a stack of 40 out
    // of 60, 30 are left; a next stack of 10 out of 60 has room for 50 and brings the count to
    // -20.
    _unitsLeft -= stack.StackCapacity() - stack.Quantity;
    Add(std::make_shared<StackItemsOperation>(_origin.Id(), item.Id(), _skipCanExecute), !_skipCanExecute);
  }

  bool AddRest(const Item& target) {
    const bool isStacked = IsStacked();
    // A target that can't take the rest makes the move fail only if nothing was stacked before or
    // a step was refused.
    if (!Utils::HasAddToContainerOperation(_origin, target) || !target.Container()->AddItemCheck(_origin))
      return isStacked && _isAllowed;
    // Checked here only as the first step of the plan. After stacking steps, the origin would
    // still have its full quantity at this point, as none of them has run yet.
    Add(std::make_shared<AddItemOperation>(_origin.Id(), target.Id(), Cell::None, false, _skipCanExecute),
        !_skipCanExecute && !isStacked);
    return _isAllowed;
  }

  void Add(ItemOperationPtr operation, bool isChecked) {
    // One refusal is enough to make the whole plan fail, whatever the later checks say. The
    // refused step is still listed, but then the list is never used.
    if (isChecked) _isAllowed = operation->CanExecute(_context, _player) && _isAllowed;
    operations.push_back(std::move(operation));
  }

  ItemsOperationContext& _context;
  const core::ConnectionIdPtr& _player;
  const Item& _origin;
  const bool _skipCanExecute;
  int32_t _unitsLeft;
  bool _isAllowed = true;
};

static bool IsStack(const Item* item) {
  return item && item->HasComponent<StackableComponent>();
}

bool MoveStackableItemOperation::CollectOperations(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  const Item* origin = context.FindItem(OriginItemId);
  if (!IsStack(origin)) return false;
  // The rules are skipped only while executing locally what a server has started. Both conditions
  // are needed: the copy in CanExecute never has the second flag, so it checks the rules.
  Plan plan(context, owner, *origin, IsCreatedAuthoritative && _isExecutingLocally);
  if (DestinationEquipmentId.IsEmpty()) {
    const Item* target = context.FindItem(TargetItemId);
    if (!target || !plan.ToItem(*target)) return false;
  } else {
    const Equipment* equipment = context.FindEquipment(DestinationEquipmentId);
    if (!equipment || !plan.ToEquipment(*equipment)) return false;
  }
  // Reached only by a successful plan, so a failed one leaves no steps behind.
  for (ItemOperationPtr& operation : plan.operations) AddOperation(std::move(operation));
  return true;
}

bool MoveStackableItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // Making the plan is the whole check: later steps can be checked only once the earlier ones are done.
  MoveStackableItemOperation copy(OriginItemId, TargetItemId, IsCreatedAuthoritative);
  // The constructor above doesn't take the equipment. Any further field that planning depends on
  // has to be copied here too.
  copy.DestinationEquipmentId = DestinationEquipmentId;
  return copy.CollectOperations(context, owner);
}

bool MoveStackableItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // Has to be set before the base class runs, because CollectOperations reads it.
  _isExecutingLocally = true;
  return CompositeOperation::ExecuteLocally(context, owner);
}

void MoveStackableItemOperation::OnSuccess(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  if (!DestinationEquipmentId.IsEmpty()) Utils::PublishContainerChanged(context, DestinationEquipmentId);
}

}  // namespace items
