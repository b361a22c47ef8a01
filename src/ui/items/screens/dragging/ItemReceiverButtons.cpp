/*
 * Implements the buttons that receive an item from a drop or from a tap while one is held. Both
 * ways lead from the view to ProcessReceivedItem, where each button checks the item again, because
 * the highlighting doesn't block anything. On success, the buttons that run an operation
 * themselves call StopInteraction on the shared selection controller, so that the item is no
 * longer held. InitializeFrom has to run before a button can receive items, since it connects the
 * view with the selection and the button.
 */
#include "ui/items/screens/dragging/ItemReceiverButtons.h"

#include <utility>

#include "battle/client/services/IUiManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

using items::AddItemOperation;
using items::MoveStackableItemOperation;
using UninstallBodyPart = items::UninstallBodyPartItemOperationRequest;
using Highlighting = HighlightingView::Highlighting;

void ItemReceiverButton::Describe(engine::TypeBuilder<ItemReceiverButton>& t) {
  t.Base<AbstractController>().Implements<IHighlightingHandler>();
  t.Field("_view", &ItemReceiverButton::_view);
  t.Field("_highlighting", &ItemReceiverButton::_highlighting);
}

void ItemReceiverButton::InitializeFrom(ItemSelectionController& selection) {
  _selection = &selection;
  // The button registers itself as the view's listener, so the view's drops and taps arrive in
  // ProcessReceivedItem of the derived class.
  View().InitializeFrom(selection, *this);
}

void ItemReceiverButton::SetHighlighting(Highlighting highlighting) const {
  // The highlighting view is optional; a button without one still works but doesn't light up.
  if (HighlightingView* view = _highlighting.Get()) view->SetHighlighting(highlighting);
}

// --- PutToContainerButtonController

void PutToContainerButtonController::Describe(engine::TypeBuilder<PutToContainerButtonController>& t) {
  t.Base<ItemReceiverButton>();
}

void PutToContainerButtonController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemsInteractionManager, _uiManager);
}

void PutToContainerButtonController::InitializeFrom(items::Item* container, ItemSelectionController& selection) {
  ItemReceiverButton::InitializeFrom(selection);
  // Holds a share of the container, which therefore stays alive until the button is hidden or gets
  // another one.
  _container = container ? container->shared_from_this() : nullptr;
}

void PutToContainerButtonController::SetVisible(bool value) {
  // After hiding, SetVisible(true) alone doesn't bring the button back: InitializeFrom has to
  // supply a container again.
  if (!value) _container = nullptr;
  AbstractController::SetVisible(_container != nullptr);
}

bool PutToContainerButtonController::CanTake(items::Item& item, items::Item& target, items::ErrorInfo& refusal) const {
  // Both flags are shared by the checks below, each of which gets them by reference.
  bool hasOperation = false, hasReverseOperation = false;
  const auto can = [&]<class T>(std::type_identity<T>) {
    return _itemsInteractionManager->CanInteract<T>(&item, &target, hasOperation, hasReverseOperation, refusal);
  };
  if (can(std::type_identity<MoveStackableItemOperation>()) || can(std::type_identity<UninstallBodyPart>()))
    return true;
  // Has to be read before the AddItemOperation check, which gets the same variable. A set flag
  // here means that an operation applied but was refused, and then adding the item is not tried.
  const bool isWornBodyPart = hasOperation;  // which can't go another way
  return !isWornBodyPart && can(std::type_identity<AddItemOperation>());
}

items::Item* PutToContainerButtonController::FindTarget(items::Item& item, items::ErrorInfo& refusal) const {
  // Clears what an earlier call may have left, so that an early return gives null with no error.
  refusal = {};
  if (!_container || !_container->IsContainer() || _container->HasComponent<items::ShopTemplateComponent>() ||
      items::ItemUtils::ContainsAmongParents(item, _container->Id()))
    return nullptr;
  // The container itself comes first; the containers directly listed in it are tried only when it
  // refuses.
  if (CanTake(item, *_container, refusal)) return _container.get();
  for (items::Item& inside : _container->Container()->GetItems(false)) {
    // A fresh refusal for each candidate, so that one container's error isn't taken for the next
    // one's. Example: the stash refuses, its first page reports NotEnoughSpace and its second page
    // accepts; the second page is returned. If no page accepts, the caller gets NotEnoughSpace
    // instead of the stash's own error.
    items::ErrorInfo insideRefusal;
    if (inside.IsContainer() && CanTake(item, inside, insideRefusal)) return &inside;
    // The stash itself takes nothing but its pages.
    if (insideRefusal.ErrorCode == items::ErrorCodes::NotEnoughSpace) refusal = insideRefusal;
  }
  return nullptr;
}

void PutToContainerButtonController::ProcessReceivedItem(items::Item& item) {
  items::ErrorInfo error;
  items::Item* target = FindTarget(item, error);
  if (!target) return _uiManager->ShowMessageBox(error, false);
  // Tries the operations in the same order as CanTake. The first that succeeds ends the chain, so
  // the item isn't moved twice.
  if (_itemsInteractionManager->Interact<MoveStackableItemOperation>(&item, target, error, {}, {}) ||
      _itemsInteractionManager->Interact<UninstallBodyPart>(&item, target, error, {}, {}) ||
      _itemsInteractionManager->Interact<AddItemOperation>(&item, target, error, {}, {}))
    _selection->StopInteraction();
}

void PutToContainerButtonController::UpdateOutlineHighlighters(items::Item& item) {
  items::ErrorInfo refusal;
  // Without a target the button keeps its normal look; it doesn't show NotAvailable.
  if (FindTarget(item, refusal)) SetHighlighting(Highlighting::Available);
}

// --- TakeButtonController

void TakeButtonController::Describe(engine::TypeBuilder<TakeButtonController>& t) {
  t.Base<ItemReceiverButton>();
}

void TakeButtonController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemsInteractionManager, _uiManager);
}

void TakeButtonController::InitializeFrom(items::Equipment* equipment, ItemSelectionController& selection) {
  ItemReceiverButton::InitializeFrom(selection);
  _equipment = equipment;
}

void TakeButtonController::SetVisible(bool value) {
  AbstractController::SetVisible(value && _equipment);
}

bool TakeButtonController::IsForTaking(items::Item& item) const {
  // Looks at the root of the item, so goods that lie inside a container of a shop are excluded as
  // well.
  return _equipment && !_equipment->ContainsItem(item.Id()) &&
         !items::ItemUtils::GetRoot(item).HasComponent<items::ShopTemplateComponent>();
}

void TakeButtonController::ProcessReceivedItem(items::Item& item) {
  // Such an item is ignored without a message.
  if (!IsForTaking(item)) return;
  items::ErrorInfo error;
  if (_itemsInteractionManager->Take(_equipment, &item, error)) {
    _selection->StopInteraction();
  } else {
    _uiManager->ShowMessageBox(error, true);
  }
}

void TakeButtonController::UpdateOutlineHighlighters(items::Item& item) {
  if (!IsForTaking(item)) return;
  const bool isAvailable = _itemsInteractionManager->CanTake(_equipment, &item);
  // An item that can't be taken also hides the button's text. DisableOutlineHighlighters has to
  // show it again, or the text would stay hidden after the drag.
  View().SetAvailable(isAvailable);
  SetHighlighting(isAvailable ? Highlighting::Available : Highlighting::NotAvailable);
}

void TakeButtonController::DisableOutlineHighlighters() {
  ItemReceiverButton::DisableOutlineHighlighters();
  View().SetAvailable(true);
}

// --- RemoveItemController

void RemoveItemController::Describe(engine::TypeBuilder<RemoveItemController>& t) {
  t.Base<ItemReceiverButton>();
  t.Field("_showInShelter", &RemoveItemController::_showInShelter);
}

void RemoveItemController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemsOperationProcessor, _itemActionListManager, _questGuidelineManager, _uiManager);
  // Decided once, at injection, so _showInShelter has to be filled in before. Later calls of
  // SetVisible only combine their value with this result.
  _canShow = _showInShelter || scope.Get<items::ItemsOperationContext>().IsBattleSession();
}

void RemoveItemController::SetVisible(bool value) {
  AbstractController::SetVisible(value && _canShow);
}

void RemoveItemController::ProcessReceivedItem(items::Item& item) {
  if (!_itemActionListManager->CheckCanBeRemoved(&item)) {
    // Only body parts get an explanation; other items that can't be removed are ignored quietly.
    if (items::EquipmentUtils::IsPartOfBody(item)) _uiManager->ShowMessageBox(items::ErrorCodes::IsPartOfBody, true);
    return;
  }
  const auto operation = std::make_shared<items::DropItemOperation>(item.Id());
  // Checked before the selection is released, so that an item refused by the guideline stays held.
  if (!_questGuidelineManager->IsCorrectGuidelineItemOperation(*operation, true)) return;
  // Releases the item before the operation runs, so no held item is left pointing at something
  // being thrown away.
  _selection->StopInteraction();
  _itemsOperationProcessor->Execute(operation);
}

void RemoveItemController::UpdateOutlineHighlighters(items::Item& item) {
  SetHighlighting(_itemActionListManager->CheckCanBeRemoved(&item) ? Highlighting::Available
                                                                   : Highlighting::NotAvailable);
}

// --- SwapItemsController

void SwapItemsController::Describe(engine::TypeBuilder<SwapItemsController>& t) {
  t.Base<ItemReceiverButton>();
}

void SwapItemsController::InitializeFrom(ItemSelectionController& selection, DropItemCallback dropItemCallback) {
  ItemReceiverButton::InitializeFrom(selection);
  _dropItemCallback = std::move(dropItemCallback);
}

void SwapItemsController::ProcessReceivedItem(items::Item& item) {
  // The callback decides about the selection; unlike the other buttons, this one doesn't call
  // StopInteraction. Without a callback, the item is ignored.
  if (_dropItemCallback) _dropItemCallback(item);
}

}  // namespace ui
