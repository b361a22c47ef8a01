/*
 * Shows a body's equipment and turns the selection of an equipped part into a dissect operation.
 * InitializeFrom connects the equipment, the selection and the alert subscription, and opening the
 * screen then fills the selection, the costs and the guidelines. A selected part goes to
 * OfferToDissect, which checks the guideline and the processor before it asks the player. Consent
 * executes the operation and closes the tab bar through the callback. Shutdown undoes the
 * connection, and InitializeFrom may also be called again for another body without it.
 */
#include "ui/hud/CharacterDissectingController.h"

#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/components/DissectableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/operations/dissect/DissectItemContinuousOperation.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/screens/UiManager.h"

namespace ui {

void CharacterDissectingController::Describe(engine::TypeBuilder<CharacterDissectingController>& t) {
  using Self = CharacterDissectingController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_victimEquipmentController", &Self::_victimEquipmentController);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_overrideVictimItemInformationPosition", &Self::_overrideVictimItemInformationPosition);
  t.Field("_dissectConfirmationMessage", &Self::_dissectConfirmationMessage);
}

void CharacterDissectingController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _alertNotificationManager, _questGuidelineManager, _itemsOperationProcessor,
            _itemActionListController);
}

void CharacterDissectingController::OnCreate() {
  // The message and this class share the variable, so setting it later changes the number in the
  // text.
  _dissectConfirmationMessage.Message.Variables().Set("dissect-operation-cost", _dissectCostVariable);
}

void CharacterDissectingController::InitializeFrom(items::Equipment& victimEquipment,
                                                   std::function<void()> closeCharacterTabBarCallback) {
  _victimEquipment = &victimEquipment;
  _closeCharacterTabBarCallback = std::move(closeCharacterTabBarCallback);
  ItemSelectionController& selection = *_itemSelectionController;
  // The lookup goes through the member and not the parameter, so it follows the equipment that is
  // current when it's called.
  selection.InitializeFrom([this](const core::UniqueId& itemId) { return _victimEquipment->FindItem(itemId); }, nullptr,
                           {.AdditionalOnSelectHandler = [this](items::Item& item, bool, const auto& selectByDefault) {
                             // The normal selection comes first, so an item that isn't equipped is
                             // still selected but brings no question.
                             selectByDefault();
                             if (_victimEquipment->IsEquipped(item.Id())) OfferToDissect(item);
                           }});
  _victimEquipmentController->InitializeFrom(victimEquipment, items::ItemSlotAccess::ForOthers, selection);
  _alertNotificationManager->UnsubscribeByKey(this);  // still subscribed when this is the next body
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
}

void CharacterDissectingController::Shutdown() {
  // Makes a second call, or one before InitializeFrom, do nothing.
  if (!_victimEquipment) return;
  _alertNotificationManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _victimEquipmentController->Clear();
  _closeCharacterTabBarCallback = {};
  _victimEquipment = nullptr;
}

void CharacterDissectingController::SetVisible(bool value) {
  _victimEquipmentController->SetVisible(value);
  AbstractController::SetVisible(value);
}

bool CharacterDissectingController::CanBecomeInvisible() const {
  // The screen has to stay while a guideline needs it, or the player would lose the step being
  // shown.
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

void CharacterDissectingController::OnAfterOpen() {
  if (!_victimEquipment) return;
  ItemSelectionController& selection = *_itemSelectionController;
  // The action list comes from the scope, so it's bound to this screen's selection on each
  // opening, and OnBeforeClose detaches it.
  _itemActionListController->InitializeFrom(
      selection, {.InfoOnlyAvailableCheck = [this](const items::Item& item) { return IsUndroppable(item); }});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  // Without this, opening the screen again would add the same equipment a second time.
  selection.ClearEquipments();
  selection.AddEquipment(_victimEquipment, _overrideVictimItemInformationPosition.Get(), true);
  _victimEquipmentController->Refresh();
  RefreshDissectionCosts();
  UpdateGuidelines();
}

void CharacterDissectingController::OnBeforeClose() {
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  _itemSelectionController->SetItemActionList(nullptr);
}

bool CharacterDissectingController::IsUndroppable(const items::Item& item) const {
  // An index of -1 means that the item is in no slot. It then doesn't count as undroppable, and
  // the slot check isn't reached with that index.
  const int32_t slotIndex = _victimEquipment->GetSlotIndexForItem(item.Id());
  return slotIndex != -1 && _victimEquipment->IsSlotUndroppable(slotIndex);
}

void CharacterDissectingController::RefreshDissectionCosts() const {
  for (int32_t slotIndex = 0; slotIndex < _victimEquipment->SlotsCount(); ++slotIndex) {
    const EquipSlotView* slot = _victimEquipmentController->GetSlotView(slotIndex);
    // The equipment may have slots for which this screen has no view.
    if (!slot) continue;
    const items::Item* item =
        _victimEquipment->IsSlotDissectable(slotIndex) ? _victimEquipment->GetItemFromSlot(slotIndex) : nullptr;
    const auto* dissectable = item ? item->GetComponent<items::DissectableComponent>() : nullptr;
    // Slots without a dissectable item are given an empty value instead of being skipped, so a
    // number from an earlier item doesn't stay. A part with 3 segments left shows 3.
    slot->ItemView().SetDissectionCost(dissectable ? std::optional(dissectable->CurrentSegmentsCount()) : std::nullopt);
  }
}

void CharacterDissectingController::UpdateGuidelines() {
  // Alerts can change while the screen is hidden. Nothing is lost by returning, as OnAfterOpen
  // calls this again.
  if (!_victimEquipment || !IsVisible()) return;
  // The old guideline of this screen is dropped first, so it can't remain when the equipment has
  // none to follow now.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _victimEquipmentController->UpdateGuidelines(*this);
}

void CharacterDissectingController::OfferToDissect(const items::Item& item) {
  const auto operation =
      std::make_shared<items::DissectItemContinuousOperation>(item.Id(), /*blockTillPreparationFinished=*/true);
  // Comes before CanExecute, so an operation that the guideline refuses gets no error box from
  // here.
  if (!_questGuidelineManager->IsCorrectGuidelineItemOperation(*operation, true)) return;
  if (!_itemsOperationProcessor->CanExecute(*operation))
    return _uiManager->ShowMessageBox(operation->GetErrorInfo(), true);
  // Has to be set before the box is shown, as the question contains this number.
  _dissectCostVariable->Set(item.GetComponent<items::DissectableComponent>()->CurrentSegmentsCount());
  // The handler shares ownership of the operation, which keeps it alive until the player answers.
  // The one executed is the one that was checked above.
  _uiManager->ShowMessageBox(
      _dissectConfirmationMessage,
      [this, operation] {
        _itemsOperationProcessor->Execute(operation);
        // Calls a copy, because closing may lead to Shutdown, which empties the member while the
        // function would still be running.
        if (const auto close = _closeCharacterTabBarCallback) close();
      },
      true);
  UpdateGuidelines();
}

}  // namespace ui
