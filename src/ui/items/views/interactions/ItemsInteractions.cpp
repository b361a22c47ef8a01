/*
 * Turns a drop of one item on another, or a wish to take an item into a loadout, into an operation
 * object. An ordered table pairs operation types with factories, and GetInteractOperation walks it
 * from the top. A factory returns null when its kind doesn't fit, so the order of the table
 * decides between several that do. Some factories first ask _itemsOperationProcessor whether a
 * battle session is running, and then refuse or choose another type. The factories only build
 * operations; starting one is left to Interact. CanTake and Take sit on top of this and try
 * several kinds in turn.
 */
#include <algorithm>

#include "items/components/FirearmComponent.h"
#include "items/components/IRepairableComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "items/operations/processing/AmbiguousItemOperation.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "items/operations/repair/RestoreConditionOperation.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

// Chooses the operation for taking an item, or for dropping an item on another one.
namespace ui {

using namespace items;

// Tells whether another item occupies a slot for this one, which explains a refusal better than missing space.
static bool IsPlaceTaken(const Equipment& equipment, const Item& item) {
  // Goes through the equipped items rather than the slots, so an empty slot never counts as taken.
  // One occupied slot that would accept the item is enough.
  return std::ranges::any_of(equipment.GetEquippedItems(), [&](const Equipment::EquippedItem& equipped) {
    return equipment.IsAcceptItemInSlot(item, equipped.slotIndex);
  });
}

// Fills up the stacks in all bags, and puts the rest where there is room. Null for things that aren't stacks.
static ItemOperationPtr MakeStackMove(const Equipment* equipment, const Item* item) {
  if (!equipment || !item || !item->HasComponent<StackableComponent>()) return nullptr;
  return std::make_shared<MoveStackableItemOperation>(item->Id(), *equipment, false);
}

bool IItemsInteractionManager::CanTake(Equipment* equipment, Item* item) const {
  // The type comes in through std::type_identity because a plain call can't name a lambda's
  // template argument, only let it be deduced. The flags and the error are dropped, as only yes or
  // no matters here.
  const auto can = [&]<class T>(std::type_identity<T>) {
    bool hasOperation = false, hasReverseOperation = false;
    ErrorInfo errorInfo;
    return CanInteract<T>(equipment, item, hasOperation, hasReverseOperation, errorInfo);
  };
  ErrorInfo stackError;
  // The order doesn't change the answer, so the special case that Take has for spare knives isn't
  // needed. Keep the three kinds in step with Take, or screens will offer something that Take
  // can't do.
  return can(std::type_identity<EquipItemOperation>()) || CanInteract(MakeStackMove(equipment, item), stackError) ||
         can(std::type_identity<AddItemOperation>());
}

// Tells whether the item is a knife, say, while the player has one at hand. In a slot, it would take the place of a
// rifle.
static bool IsSpareMeleeWeapon(const Equipment* equipment, const Item* item) {
  return equipment && item && item->HasComponent<MeleeWeaponComponent>() &&
         equipment->GetItemFromSlot(EquipmentSlotType::MeleeWeapon);
}

// Tries a slot, then stacks, then containers, and stops at the first that works. For a spare melee
// weapon the slot comes last: with a knife already in its slot, a second one goes to
// AddItemOperation first, and is equipped only if that fails.
bool IItemsInteractionManager::Take(Equipment* equipment, Item* item, ErrorInfo& errorInfo) const {
  const bool isSpare = IsSpareMeleeWeapon(equipment, item);
  const auto equip = [&] { return Interact<EquipItemOperation>(equipment, item, errorInfo, {}, {}); };
  // The move is built once, so the check and the start concern the same operation. If the check
  // refuses, Interact isn't reached.
  const auto moveStack = [&] {
    const ItemOperationPtr move = MakeStackMove(equipment, item);
    return CanInteract(move, errorInfo) && Interact(move, errorInfo, {}, {});
  };
  // The chain stops at the first success, so one call starts at most one operation; separate
  // statements could take the item twice. As isSpare is fixed beforehand, equip runs in just one
  // of its two places.
  if ((!isSpare && equip()) || moveStack() || Interact<AddItemOperation>(equipment, item, errorInfo, {}, {}) ||
      (isSpare && equip()))
    return true;
  // All attempts share errorInfo, so what is left in it may not be the most useful reason. A body
  // part is named first, even if its slot is busy too. If neither case holds, the error from the
  // attempts stays.
  if (item && EquipmentUtils::IsPartOfBody(*item))
    errorInfo = ErrorCodes::IsPartOfBody;
  else if (equipment && item && IsPlaceTaken(*equipment, *item))
    errorInfo = ErrorCodes::EquipmentSlotIsBusy;
  return false;
}

// Returns the operations in the order in which they are tried. Where raids have an operation of their own, both share a
// factory, which chooses the right one.
std::span<const ItemsInteractionManager::Interaction> ItemsInteractionManager::ItemsInteractions() {
  using Manager = ItemsInteractionManager;
  // The address of the type object is the key, so lookups match the exact type and no base class.
  // Where two entries share a factory, the result can be of the sibling type: asking for
  // LoadCartridgesOperation in a battle yields a LoadCartridgesContinuousOperation.
  static const Interaction interactions[] = {
      {&LoadCartridgesContinuousOperation::StaticType(), &Manager::GetLoadCartridgeOperation},
      {&LoadCartridgesOperation::StaticType(), &Manager::GetLoadCartridgeOperation},
      {&StackItemsOperation::StaticType(), &Manager::GetStackItemOperation},
      {&UninstallBodyPartItemOperationRequest::StaticType(), &Manager::UninstallBodyPartItemOperation},
      {&InstallBodyPartItemOperation::StaticType(), &Manager::InstallBodyPartOperation},
      {&MoveStackableItemOperation::StaticType(), &Manager::GetMoveStackableItemOperation},
      {&AddItemOperation::StaticType(), &Manager::AddToContainerOperation},
      {&SwapItemsOperation::StaticType(), &Manager::SwapOperation},
      {&RestoreConditionContinuousOperation::StaticType(), &Manager::GetConditionRestoreOperation},
      {&RestoreConditionOperation::StaticType(), &Manager::GetConditionRestoreOperation},
  };
  return interactions;
}

// Returns the operations for equipment slots. Swapping comes earlier: an equipped item is rather swapped than filled.
std::span<const ItemsInteractionManager::Interaction> ItemsInteractionManager::EquipmentInteractions() {
  // Built on the first call and kept for good, because the returned span merely points into this
  // vector.
  static const std::vector<Interaction> interactions = [] {
    const auto all = ItemsInteractions();
    std::vector<Interaction> ordered(all.begin(), all.end());
    const auto isSwap = [](const Interaction& i) { return i.type == &SwapItemsOperation::StaticType(); };
    const auto swap = std::ranges::find_if(ordered, isSwap);
    // Swapping moves from index 7 to 2, the entries at 2 to 6 shift to 3 to 7, and both repairs
    // stay at 8 and 9. Loading cartridges still comes before swapping. The swap entry has to exist
    // at index 2 or later, or the rotation leaves its valid range.
    std::rotate(ordered.begin() + 2, swap, swap + 1);
    return ordered;
  }();
  return interactions;
}

// With a concrete type, returns what the factory of that entry makes, which may be null. With
// AbstractItemOperation, returns the first operation that fits, or a choice of two if a later one
// competes with it.
ItemOperationPtr ItemsInteractionManager::GetInteractOperation(const engine::TypeInfo& type, Item& origin, Item& target,
                                                               std::span<const Interaction> interactions) const {
  const bool isAnyWanted = &type == &AbstractItemOperation::StaticType();
  ItemOperationPtr first;
  for (const Interaction& interaction : interactions) {
    if (!isAnyWanted && interaction.type != &type) continue;
    ItemOperationPtr operation = (this->*interaction.factory)(origin, target);
    // A type has one entry in the table, so nothing further down could match, and null is final.
    if (!isAnyWanted) return operation;
    // The walk goes on after the first hit to look for a rival, so factories also run when their
    // result is thrown away and mustn't change anything. Later operations are compared with the
    // first one only, and those that don't compete are dropped.
    if (!first)
      first = std::move(operation);
    else if (operation && IsConcurrentFor(operation->GetType(), first->GetType()))
      return std::make_shared<AmbiguousItemOperation>(std::move(first), std::move(operation));
  }
  return first;
}

// Outside battles, any target that passes the checks gets the plain operation. In a battle, a
// target with a FirearmComponent gets the continuous one, and a loose magazine gets null.
ItemOperationPtr ItemsInteractionManager::GetLoadCartridgeOperation(Item& origin, Item& target) const {
  const auto* magazine = target.GetComponent<MagazineComponent>();
  // A target without a magazine component passes this test; the next check decides about it.
  if (magazine && magazine->InsideWeaponOnlyMode()) return nullptr;
  if (!Utils::HasLoadCartridgesOperation(origin, target)) return nullptr;
  // In battles, a loose magazine would take half a minute that can't be broken off.
  const bool isInBattle = _itemsOperationProcessor.IsBattleSession();
  if (isInBattle && !target.HasComponent<FirearmComponent>()) return nullptr;
  if (isInBattle) return std::make_shared<LoadCartridgesContinuousOperation>(origin.Id(), target.Id());
  return std::make_shared<LoadCartridgesOperation>(origin.Id(), target.Id());
}

ItemOperationPtr ItemsInteractionManager::GetStackItemOperation(Item& origin, Item& target) const {
  if (!Utils::HasStackItemsOperation(origin, target)) return nullptr;
  return std::make_shared<StackItemsOperation>(origin.Id(), target.Id());
}

ItemOperationPtr ItemsInteractionManager::UninstallBodyPartItemOperation(Item& origin, Item& target) const {
  if (_itemsOperationProcessor.IsBattleSession() || !Utils::HasUninstallBodyPartItemOperation(origin, target))
    return nullptr;
  // The origin must sit in a body part slot of some loadout. An item without an owner, or one kept
  // elsewhere in the loadout, yields null, so that the later entries can handle the drop.
  const Equipment* equipment = _itemsOperationContext.FindOwner(origin.Id());
  if (!equipment || !equipment->IsInBodyPartSlot(origin.Id())) return nullptr;
  return std::make_shared<UninstallBodyPartItemOperationRequest>(origin.Id(), target.Id());
}

ItemOperationPtr ItemsInteractionManager::InstallBodyPartOperation(Item& origin, Item& target) const {
  if (_itemsOperationProcessor.IsBattleSession() || !Utils::HasInstallBodyPartItemOperation(origin, target))
    return nullptr;
  // The target only marks the place: the operation names the loadout and the slot index, not the
  // target itself.
  const Equipment* equipment = _itemsOperationContext.FindOwner(target.Id());
  if (!equipment) return nullptr;
  return std::make_shared<InstallBodyPartItemOperation>(origin.Id(), equipment->Id(),
                                                        equipment->GetSlotIndexForItem(target.Id()));
}

// Here the operation is built first, because the processor judges a finished object. A refusal
// counts as not fitting, so the walk goes on to AddItemOperation instead of reporting an error for
// the move.
ItemOperationPtr ItemsInteractionManager::GetMoveStackableItemOperation(Item& origin, Item& target) const {
  auto operation = std::make_shared<MoveStackableItemOperation>(origin.Id(), target.Id(), false);
  return _itemsOperationProcessor.CanExecute(*operation) ? operation : nullptr;
}

ItemOperationPtr ItemsInteractionManager::AddToContainerOperation(Item& origin, Item& target) const {
  if (!Utils::HasAddToContainerOperation(origin, target)) return nullptr;
  return std::make_shared<AddItemOperation>(origin.Id(), target.Id());
}

ItemOperationPtr ItemsInteractionManager::SwapOperation(Item& origin, Item& target) const {
  // As with stack moves, a swap that can't be executed becomes null, which lets the repair entries
  // after it have their turn.
  if (!SwapItemsOperation::CanExecute(origin.Id(), target.Id(), _itemsOperationContext)) return nullptr;
  return std::make_shared<SwapItemsOperation>(origin.Id(), target.Id(), false);
}

ItemOperationPtr ItemsInteractionManager::GetConditionRestoreOperation(Item& origin, Item& target) const {
  const auto* kit = origin.GetComponent<ConditionRestoreKitComponent>();
  if (!kit || !target.GetComponent<IRepairableComponent>()) return nullptr;
  // A kit without a filter fits everything that has a repairable component.
  if (kit->ItemsFilter() && !kit->ItemsFilter()->IsCompatible(target)) return nullptr;
  // The argument order turns round here: the item to restore comes first and the kit second, while
  // in the drop the kit is the origin.
  if (_itemsOperationProcessor.IsBattleSession())
    return std::make_shared<RestoreConditionContinuousOperation>(target.Id(), origin.Id());
  return std::make_shared<RestoreConditionOperation>(target.Id(), origin.Id());
}

}  // namespace ui
