/*
 * Keeps the take button of a tile in step with the room in the player's loadout. The check runs
 * once when the tile is set up and again whenever the change event is raised; a click ends the
 * selection, then takes the item and shows the error if that fails.
 */
#include "ui/items/views/interactions/ItemTakeButtonController.h"

#include "battle/client/services/IUiManager.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

void ItemTakeButtonController::InitializeFrom(const items::ItemPtr& item, ItemViewData& view) {
  const auto update = [this, item, &view] { view.HasEnoughSpaceToTake.OnNext(CanTake(*item)); };
  // The subscription lives in the tile and captures a reference to it, so Clear has to end it.
  view.HasEnoughSpaceUpdate = _itemChanged.Subscribe(update);
  update();
  view.CanTake.OnNext(!_isShop.Value());
  _clicks[&view] = view.Take.Subscribe([this, item](const Unit&) { Take(*item); });
}

void ItemTakeButtonController::Clear(ItemViewData& view) {
  view.HasEnoughSpaceUpdate.End();
  _clicks.erase(&view);
}

bool ItemTakeButtonController::CanTake(items::Item& item) const {
  // A body stands for a whole loadout, so it can't be taken like an item.
  const bool isBody = item.HasComponent<items::EquipmentContainerProvider>();
  return _equipment && !isBody && !item.Id().IsEmpty() && !_equipment->ContainsItem(item.Id()) &&
         _itemsInteractionManager.CanTake(_equipment, &item);
}

void ItemTakeButtonController::Take(items::Item& item) const {
  _selection.Value()->ResetSelection();
  items::ErrorInfo errorInfo;
  if (!_itemsInteractionManager.Take(_equipment, &item, errorInfo)) _uiManager.ShowMessageBox(errorInfo, true);
}

}  // namespace ui
