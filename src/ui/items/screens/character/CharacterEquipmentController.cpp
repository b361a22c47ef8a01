#include "ui/items/screens/character/CharacterEquipmentController.h"

#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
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
  _itemActionListController = &scope.Get<ItemActionListController>();
}

void CharacterEquipmentController::InitializeFrom(const core::UniqueId& characterTemplateId,
                                                  items::Equipment& equipment,
                                                  const items::IAttributesDataProvider& attributesDataProvider) {
  _equipment = &equipment;
  ItemSelectionController& selection = *_itemSelectionController.Get();
  _overallWeightController.Get()->InitializeFrom(attributesDataProvider);
  selection.InitializeFrom([&equipment](const core::UniqueId& itemId) { return equipment.FindItem(itemId); }, nullptr,
                           {.EnableClickInteraction = true});
  _equipmentController.Get()->InitializeFrom(equipment, items::ItemSlotAccess::ForOwner, selection);
  _characterVisualController.Get()->InitializeFrom(&equipment, characterTemplateId, false);
}

void CharacterEquipmentController::Shutdown() {
  _equipmentController.Get()->Clear();
  _overallWeightController.Get()->Shutdown();
  _characterVisualController.Get()->Shutdown();
  _itemControlPanelController.Get()->Shutdown();
  _equipment = nullptr;
}

void CharacterEquipmentController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  _itemControlPanelController.Get()->SetVisible(value);
  _overallWeightController.Get()->SetVisible(value);
  _equipmentController.Get()->SetVisible(value);
}

void CharacterEquipmentController::OnAfterOpen() {
  ItemSelectionController& selection = *_itemSelectionController.Get();
  _itemActionListController->InitializeFrom(selection, {});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  selection.ClearEquipments();
  selection.AddEquipment(_equipment, _overrideItemInformationPosition.Get(), false);
  _equipmentController.Get()->Refresh();
  _itemControlPanelController.Get()->InitializeFrom(*_equipment, selection, _itemActionListController, {});
}

void CharacterEquipmentController::OnBeforeClose() {
  _itemSelectionController.Get()->ResetSelection();
  _itemActionListController->SetVisible(false);
  _itemSelectionController.Get()->SetItemActionList(nullptr);
}

}  // namespace ui
