/*
 * Puts the player's equipment and a victim's side by side, with one selection that covers both.
 * InitializeFrom stores the two equipments and hands them to the slot and visual controllers. Each
 * opening then registers both with the selection, sets up the action list and control panel and
 * refreshes what is shown. Closing resets the selection and detaches the action list but keeps the
 * equipments, so the screen can open again. Shutdown hides the screen, clears the controllers and
 * forgets both equipments.
 */
#include "ui/hud/CharacterLootingController.h"

#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/equipment/Equipment.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/character/OverallWeightController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemControlPanelController.h"

namespace ui {

void CharacterLootingController::Describe(engine::TypeBuilder<CharacterLootingController>& t) {
  using Self = CharacterLootingController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_characterEquipmentController", &Self::_characterEquipmentController);
  t.Field("_characterVisualController", &Self::_characterVisualController);
  t.Field("_victimEquipmentController", &Self::_victimEquipmentController);
  t.Field("_victimVisualController", &Self::_victimVisualController);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_itemControlPanelController", &Self::_itemControlPanelController);
  t.Field("_overallWeightController", &Self::_overallWeightController);
  t.Field("_overrideOwnerItemInformationPosition", &Self::_overrideOwnerItemInformationPosition);
  t.Field("_overrideVictimItemInformationPosition", &Self::_overrideVictimItemInformationPosition);
}

void CharacterLootingController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemActionListController);
}

void CharacterLootingController::InitializeFrom(const items::IAttributesDataProvider& attributesDataProvider,
                                                const core::UniqueId& ownerCharacterTemplateId,
                                                items::Equipment& ownerEquipment,
                                                const core::UniqueId& victimCharacterTemplateId,
                                                items::Equipment& victimEquipment) {
  // Kept as pointers until Shutdown, so both equipments have to live that long. They are set
  // before the controllers below, since the selection's lookup reads them.
  _ownerEquipment = &ownerEquipment;
  _victimEquipment = &victimEquipment;
  _overallWeightController->InitializeFrom(attributesDataProvider);
  ItemSelectionController& selection = *_itemSelectionController;
  selection.InitializeFrom(
      [this](const core::UniqueId& itemId) {
        // The player's own equipment is searched first, and the victim's only when that finds
        // nothing. The result is null when neither has the item.
        items::Item* item = _ownerEquipment->FindItem(itemId);
        return item ? item : _victimEquipment->FindItem(itemId);
      },
      nullptr, {.EnableClickInteraction = true});
  // The access differs by side: the player's slots are used as their owner's, the victim's as
  // another character's. Both share one selection, so an item picked on one side is known to the
  // other.
  _characterEquipmentController->InitializeFrom(ownerEquipment, items::ItemSlotAccess::ForOwner, selection);
  _victimEquipmentController->InitializeFrom(victimEquipment, items::ItemSlotAccess::ForOthers, selection);
  _characterVisualController->InitializeFrom(&ownerEquipment, ownerCharacterTemplateId, false);
  _victimVisualController->InitializeFrom(&victimEquipment, victimCharacterTemplateId, true);
}

void CharacterLootingController::Shutdown() {
  // One pointer stands for both, as they are set and emptied together. A repeated call ends here.
  if (!_ownerEquipment) return;
  SetVisible(false);
  _characterEquipmentController->Clear();
  _victimEquipmentController->Clear();
  _overallWeightController->Shutdown();
  _characterVisualController->Shutdown();
  _victimVisualController->Shutdown();
  _itemControlPanelController->Shutdown();
  // Comes last because the selection's lookup uses both pointers without a check, and the steps
  // above may still ask for items.
  _ownerEquipment = _victimEquipment = nullptr;
}

void CharacterLootingController::SetVisible(bool value) {
  // The parts are switched before the screen itself. The two character visuals aren't among them,
  // so a change to their visibility has to be made elsewhere.
  _characterEquipmentController->SetVisible(value);
  _victimEquipmentController->SetVisible(value);
  _overallWeightController->SetVisible(value);
  _itemControlPanelController->SetVisible(value);
  AbstractController::SetVisible(value);
}

void CharacterLootingController::OnAfterOpen() {
  // Opening before InitializeFrom, or after Shutdown, leaves the parts untouched.
  if (!_ownerEquipment) return;
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(selection, {});
  // The list starts hidden, so one left open earlier doesn't appear before an item is selected.
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  // The selection would otherwise keep the entries of the last opening: after two openings it
  // would hold four equipments instead of two.
  selection.ClearEquipments();
  // Each side has its own place for the item information.
  selection.AddEquipment(_ownerEquipment, _overrideOwnerItemInformationPosition.Get(), false);
  selection.AddEquipment(_victimEquipment, _overrideVictimItemInformationPosition.Get(), true);
  // Set up after the selection knows both equipments. The victim's is passed as an option, while
  // the player's is the panel's main equipment.
  _itemControlPanelController->InitializeFrom(*_ownerEquipment, selection, _itemActionListController,
                                              {.VictimEquipment = _victimEquipment});
  // The contents may have changed while the screen was closed, so slots and visuals of both sides
  // are refreshed on each opening.
  _characterEquipmentController->Refresh();
  _victimEquipmentController->Refresh();
  _characterVisualController->Refresh();
  _victimVisualController->Refresh();
}

void CharacterLootingController::OnBeforeClose() {
  // The selection is reset while the action list is still attached. Detaching comes last, and
  // OnAfterOpen attaches the list again.
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  _itemSelectionController->SetItemActionList(nullptr);
}

}  // namespace ui
