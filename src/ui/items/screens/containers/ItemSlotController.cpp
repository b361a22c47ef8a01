/*
 * Binds one slot of a slot container to its view and turns drops and taps on it into item
 * operations. Injection comes first, then InitializeFrom picks the container and the slot, and
 * SetItem shows the item and works out its lock. OnDropItem and ClickInSlot both end in
 * DropItemInSlot, which adds the item to the slot cell or, if it doesn't fit there, asks
 * CanAddItem whether the installed item can take it. The highlighting methods ask CanAddItem too,
 * and change nothing but the view.
 */
#include "ui/items/screens/containers/ItemSlotController.h"

#include "battle/client/services/IUiManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

using items::ErrorCodes;
using Highlighting = HighlightingView::Highlighting;

void ItemSlotController::Describe(engine::TypeBuilder<ItemSlotController>& t) {
  t.Base<AbstractController>().Implements<DraggableItemController::IDropItemHandler, IHighlightingHandler>();
  t.Field("_view", &ItemSlotController::_view);
}

void ItemSlotController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemsOperationProcessor, _itemsInteractionManager, _uiManager, _questGuidelineManager);
  // Registration can come before InitializeFrom, while _itemsContainer is still null. The defaults
  // keep the highlighting methods away from it: with _enableInteraction false the Update methods
  // don't reach CanAddItem, and with _isLocked false DisableOutlineHighlighters doesn't reach
  // GetItemInSlot.
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
}

void ItemSlotController::InitializeFrom(IItemSelectionController& itemSelectionController,
                                        items::SlotItemsContainer& itemsContainer, int32_t slotType,
                                        const engine::LocalizedString& slotName,
                                        const engine::AssetRef<engine::Sprite>& slotIcon, bool enableInteraction) {
  _itemSelectionController = &itemSelectionController;
  _itemsContainer = &itemsContainer;
  _slotType = slotType;
  _slotCell = itemsContainer.GetPositionForSlotType(slotType);
  _enableInteraction = enableInteraction;
  // The lock belongs to the item shown before. SetItem has to follow to work it out for the new
  // slot.
  _isLocked = false;
  View().InitializeFrom(*this, itemSelectionController);
  View().SetInfo(slotName, slotIcon);
  View().SetGuidelineVisible(false);
}

void ItemSlotController::SetItem(items::Item* item) {
  if (item) View().SetItem(*item, _enableInteraction);
  _isLocked = IsLocked(item);
  View().SetLockedView(_isLocked);
}

bool ItemSlotController::IsLocked(const items::Item* item) const {
  if (!item || !item->Parent()) return false;
  items::ErrorInfo error;
  // Probes the lock without moving anything, by asking whether the item could be added to the
  // parent that it already has. Only a refusal to remove it counts as a lock; any other error
  // leaves the slot unlocked. CanInteract has to stay on the left of the &&, because it fills the
  // error that the right side reads.
  return !_itemsInteractionManager->CanInteract(
             std::make_shared<items::AddItemOperation>(item->Id(), item->Parent()->Id()), error) &&
         error.ErrorCode == ErrorCodes::NotMetConditionsForRemove;
}

// --- Installing

void ItemSlotController::OnDropItem(engine::PointerEvent&, items::Item& item) {
  DropItemInSlot(&item);
}

void ItemSlotController::ClickInSlot() {
  if (!_enableInteraction) return;
  items::Item* held = _itemSelectionController->InteractionItem();
  if (held && held == _itemsContainer->Owner()) return;
  // Takes shared ownership before StopInteraction, so that the item is still valid for
  // DropItemInSlot even if the selection lets go of it.
  const items::ItemPtr item = held ? held->shared_from_this() : nullptr;
  _itemSelectionController->StopInteraction();
  DropItemInSlot(item.get());
}

void ItemSlotController::DropItemInSlot(items::Item* item) {
  if (!item) {
    _isLocked = false;
    return View().SetLockedView(false);
  }
  // Past this test only cartridges can go on. For an empty slot CanAddItem needs the same CanFit
  // that has just failed, and for a busy slot it allows nothing but loading, so Target is set
  // whenever Interact is reached.
  if (!_itemsContainer->CanFit(_slotCell, *item)) {
    const Check check = CanAddItem(*item);
    if (!check.CanAdd) return _uiManager->ShowMessageBox(check.Error, false);
    items::ErrorInfo error;
    if (_itemsInteractionManager->Interact(item, check.Target, error, ShowFailedResult(*_uiManager),
                                           ShowError(*_uiManager)))
      SetItem(GetItemInSlot());
    return;
  }
  const auto operation = std::make_shared<items::AddItemOperation>(item->Id(), _itemsContainer->OwnerId(), _slotCell);
  if (!_questGuidelineManager->IsCorrectGuidelineItemOperation(*operation, true)) return;
  // Execute runs only if CanExecute agrees. A failure of either one ends in the same message, with
  // the error taken from the operation.
  if (_itemsOperationProcessor->CanExecute(*operation) && _itemsOperationProcessor->Execute(operation)) {
    SetItem(GetItemInSlot());
  } else {
    _uiManager->ShowMessageBox(operation->GetErrorInfo(), true);
  }
}

ItemSlotController::Check ItemSlotController::CanAddItem(items::Item& item) const {
  Check check;
  items::Item* owner = _itemsContainer->Owner();
  items::Item* installed = GetItemInSlot();
  if (&item == owner || &item == installed) return check;
  bool hasReverseOperation = false;
  if (!installed) {
    // CanInteract judges the item against the whole owner, so CanFit has to confirm this
    // particular slot as well.
    check.CanAdd =
        _itemsInteractionManager->CanInteract(&item, owner, check.HasOperation, hasReverseOperation, check.Error) &&
        _itemsContainer->CanFit(_slotCell, item);
    if (!check.CanAdd) return {.Error = ErrorCodes::NotMatchSlot};
  } else if (items::Utils::HasLoadCartridgesOperation(item, *installed) ||
             items::Utils::HasLoadCartridgesOperation(*installed, item)) {
    // Magazines are filled through the weapon that they sit in.
    check.Target = &items::MagazineUtils::GetFirearmOrMagazine(*installed);
    check.CanAdd = _itemsInteractionManager->CanInteract(&item, check.Target, check.HasOperation, hasReverseOperation,
                                                         check.Error);
  } else {
    // CanAdd stays false, since the slot is taken. The filter only tells whether the item is of a
    // kind that belongs here, which the outline needs.
    check.HasOperation = _itemsContainer->AddItemFilterCheck(item, _slotType);
    check.Error = ErrorCodes::WeaponSlotIsBusy;
  }
  return check;
}

// --- Highlighting

void ItemSlotController::UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item& item) {
  if (_enableInteraction)
    View().SetOverlayHighlighting(CanAddItem(item).CanAdd ? Highlighting::Action : Highlighting::NotAvailable);
}

void ItemSlotController::DisableOverlayHighlighters() {
  View().SetOverlayHighlighting(Highlighting::Normal);
}

void ItemSlotController::UpdateOutlineHighlighters(items::Item& item) {
  if (!_enableInteraction) return;
  const Check check = CanAddItem(item);
  // An item that suits a busy slot has an operation but can't be added, so it gets NotAvailable.
  // One that fails the slot's filter stays Normal, as if the slot had nothing to do with it.
  const Highlighting refused = check.HasOperation ? Highlighting::NotAvailable : Highlighting::Normal;
  View().SetOutlineHighlighting(check.CanAdd ? Highlighting::Action : refused);
  // The lock can also come from the check of the dragged item. That part isn't stored in
  // _isLocked, so DisableOutlineHighlighters can return to the slot's own state.
  View().SetLockedView(_isLocked || check.Error.ErrorCode == ErrorCodes::NotMetConditionsForRemove ||
                       check.Error.ErrorCode == ErrorCodes::NotMetConditionsForAdd);
}

void ItemSlotController::DisableOutlineHighlighters() {
  View().SetOutlineHighlighting(Highlighting::Normal);
  View().SetLockedView(_isLocked && GetItemInSlot());
}

}  // namespace ui
