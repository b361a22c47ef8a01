/*
 * Keeps the ids of the tapped items in the order of the taps, and publishes two values derived
 * from them: the first item and the total number of units. A tap on a selected item takes it out
 * again, so code that changes the list also has to bring both properties up to date.
 */
#include "ui/items/screens/dragging/MultiSelectionController.h"

#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace ui {

items::Item* MultiSelectionController::InteractionItem() const {
  return _selectedItems.empty() ? nullptr : _itemsManager.Find(_selectedItems.front());
}

void MultiSelectionController::ResetSelection() {
  _selectedItems.clear();
  _selectedItem.OnNext(nullptr);
  _quantity.OnNext(0);
}

void MultiSelectionController::OnItemClick(engine::PointerEvent&, ItemView& itemView, bool, bool&) {
  if (Deselect(itemView)) return;
  _selectedItems.push_back(itemView.ItemId());
  if (!_selectedItem.Value())
    if (items::Item* item = InteractionItem()) _selectedItem.OnNext(item->shared_from_this());
  UpdateQuantity();
  itemView.SetSelected(true);
}

void MultiSelectionController::ResetClick(engine::PointerEvent&, ItemView& itemView) {
  Deselect(itemView);
}

bool MultiSelectionController::Deselect(ItemView& itemView) {
  if (std::erase(_selectedItems, itemView.ItemId()) == 0) return false;
  itemView.SetSelected(false);
  // Publishes only if the first item has changed: with A, B and C selected, deselecting A
  // publishes B, while deselecting C publishes no item.
  if (items::Item* first = InteractionItem(); first != _selectedItem.Value().get())
    _selectedItem.OnNext(first ? first->shared_from_this() : nullptr);
  UpdateQuantity();
  return true;
}

void MultiSelectionController::UpdateQuantity() {
  int32_t quantity = 0;
  for (const core::UniqueId& itemId : _selectedItems)
    if (const items::Item* item = _itemsManager.Find(itemId)) quantity += items::ItemUtils::GetQuantity(*item);
  _quantity.OnNext(quantity);
}

}  // namespace ui
