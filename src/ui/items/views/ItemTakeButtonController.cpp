/*
 * Connects the take button of an item's view to the player's equipment. CanTake tells the view
 * whether taking would work, and Take does it on a click; both try equipping, then stacking, then
 * adding. The subscriptions made by InitializeFrom last until Clear.
 */
#include "ui/items/views/ItemTakeButtonController.h"

#include "battle/services/IUiManager.h"
#include "items/equipment/Equipment.h"
#include "items/operations/AddItemOperation.h"
#include "items/operations/EquipItemOperation.h"
#include "items/operations/MoveStackableItemOperation.h"
#include "ui/items/views/ItemsInteractionManager.h"

namespace ui {

void ItemTakeButtonController::InitializeFrom(const items::ItemPtr& item, ItemViewData& view) {
  // Holds its own copy of the item pointer but only a reference to the view, so Clear has to run
  // before the view goes.
  const auto update = [this, item, &view] { view.HasEnoughSpaceToTake.OnNext(CanTake(*item)); };
  view.HasEnoughSpaceUpdate = _itemChanged.Subscribe(update);
  // Gives the view its first value without waiting for a change.
  update();
  view.CanTake.OnNext(!_isShop.Value());
  // Keyed by the view's address; a second call for the same view replaces the earlier click
  // subscription.
  _clicks[&view] = view.Take.Subscribe([this, item](const Unit&) { Take(*item); });
}

void ItemTakeButtonController::Clear(ItemViewData& view) {
  view.HasEnoughSpaceUpdate.End();
  _clicks.erase(&view);
}

bool ItemTakeButtonController::CanTake(items::Item& item) const {
  if (!_equipment || item.Id().IsEmpty() || _equipment->ContainsItem(item.Id())) return false;
  const auto can = [&]<class T>(std::type_identity<T>) {
    bool hasOperation = false, hasReverseOperation = false;
    items::ErrorInfo errorInfo;
    return _itemsInteractionManager.CanInteract<T>(_equipment, &item, hasOperation, hasReverseOperation, errorInfo);
  };
  return can(std::type_identity<items::EquipItemOperation>()) ||
         can(std::type_identity<items::MoveStackableItemOperation>()) ||
         can(std::type_identity<items::AddItemOperation>());
}

void ItemTakeButtonController::Take(items::Item& item) const {
  items::ErrorInfo errorInfo;
  const bool isTaken =
      _itemsInteractionManager.Interact<items::EquipItemOperation>(_equipment, &item, errorInfo, {}, {}) ||
      _itemsInteractionManager.Interact<items::MoveStackableItemOperation>(_equipment, &item, errorInfo, {}, {}) ||
      _itemsInteractionManager.Interact<items::AddItemOperation>(_equipment, &item, errorInfo, {}, {});
  // Reached after all three attempts; the message shows what they left in errorInfo.
  if (!isTaken) _uiManager.ShowMessageBox(errorInfo, true);
}

}  // namespace ui
