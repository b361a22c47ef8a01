/*
 * Binds one character's equipment to the slots, the figure, the weight and the control panel, and
 * keeps the quest guidelines on the slots up to date. InitializeFrom hands the data to the parts
 * and subscribes to changes; opening then connects the selection with the item action list and the
 * control panel, and closing takes the list away again. The selection controller is the link
 * between the parts: the slots and the action list both work on it. Shutdown ends what
 * InitializeFrom began, and `_equipment` tells whether there is anything to end.
 */
#include "ui/items/screens/character/CharacterEquipmentController.h"

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/character/OverallWeightController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemControlPanelController.h"

namespace ui {

void CharacterEquipmentController::Describe(engine::TypeBuilder<CharacterEquipmentController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &CharacterEquipmentController::_view);
  t.Field("_equipmentController", &CharacterEquipmentController::_equipmentController);
  t.Field("_characterVisualController", &CharacterEquipmentController::_characterVisualController);
  t.Field("_itemSelectionController", &CharacterEquipmentController::_itemSelectionController);
  t.Field("_overallWeightController", &CharacterEquipmentController::_overallWeightController);
  t.Field("_itemControlPanelController", &CharacterEquipmentController::_itemControlPanelController);
  t.Field("_overrideItemInformationPosition", &CharacterEquipmentController::_overrideItemInformationPosition);
}

void CharacterEquipmentController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemActionListController, _eventManager, _alertNotificationManager, _questGuidelineManager);
}

void CharacterEquipmentController::InitializeFrom(const core::UniqueId& characterTemplateId,
                                                  items::Equipment& equipment,
                                                  const items::IAttributesDataProvider& attributesDataProvider) {
  _equipment = &equipment;
  ItemSelectionController& selection = *_itemSelectionController;
  _overallWeightController->InitializeFrom(attributesDataProvider);
  // The lookup captures the equipment by reference, so the selection can resolve ids only as long
  // as that equipment lives.
  selection.InitializeFrom([&equipment](const core::UniqueId& itemId) { return equipment.FindItem(itemId); }, nullptr,
                           {.EnableClickInteraction = true});
  _equipmentController->InitializeFrom(equipment, items::ItemSlotAccess::ForOwner, selection);
  _characterVisualController->InitializeFrom(&equipment, characterTemplateId, false);
  // InitializeFrom may run again without a Shutdown in between. Without this, each run would add
  // another handler for container changes.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) {
        // Only a change directly in the equipment counts. A change in a bag that is worn carries
        // the id of the bag and is passed over.
        if (eventArgs.ContainerItemId == _equipment->Id()) UpdateGuidelines();
      },
      this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
}

void CharacterEquipmentController::Shutdown() {
  // Nothing is bound before InitializeFrom or after an earlier Shutdown, so there is nothing to
  // release.
  if (!_equipment) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _eventManager->UnsubscribeByKey(this);
  _equipmentController->Clear();
  _overallWeightController->Shutdown();
  _characterVisualController->Shutdown();
  _itemControlPanelController->Shutdown();
  _equipment = nullptr;
}

void CharacterEquipmentController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  _itemControlPanelController->SetVisible(value);
  _overallWeightController->SetVisible(value);
  _equipmentController->SetVisible(value);
  // Runs after the visibility has changed, because UpdateGuidelines returns early for a hidden
  // screen. Showing the screen thus catches up on changes that were skipped while it was hidden.
  UpdateGuidelines();
}

bool CharacterEquipmentController::CanBecomeInvisible() const {
  // A guideline that has to be followed on this screen keeps it from being hidden.
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

void CharacterEquipmentController::UpdateGuidelines() {
  if (!_equipment || !IsVisible()) return;
  // The old guideline goes first, so that one whose slot no longer applies doesn't stay active
  // when the equipment controller sets none.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _equipmentController->UpdateGuidelines(*this);
}

void CharacterEquipmentController::OnAfterOpen() {
  // Needs InitializeFrom before it, since the equipment is dereferenced below.
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(selection, {});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  // Opening again would otherwise add the same equipment to the selection a second time.
  selection.ClearEquipments();
  selection.AddEquipment(_equipment, _overrideItemInformationPosition.Get(), false);
  _equipmentController->Refresh();
  // Comes after the action list and the selection are set up, because the panel is given both.
  _itemControlPanelController->InitializeFrom(*_equipment, selection, _itemActionListController, {});
}

void CharacterEquipmentController::OnBeforeClose() {
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  // The list comes from the scope and isn't a part of this screen, so the selection lets go of it
  // on closing; OnAfterOpen sets it again.
  _itemSelectionController->SetItemActionList(nullptr);
}

}  // namespace ui
