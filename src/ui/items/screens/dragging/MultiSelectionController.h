#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"
#include "ui/framework/data/Property.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"

namespace items {
class IItemsManager;
}

namespace ui {

// Lets the player select any number of items in an existing grid, and counts the units of the selected items.
class MultiSelectionController final : public IItemSelectionController {
 public:
  // All arguments have to outlive the controller. `selectedItem` is null while nothing is selected.
  MultiSelectionController(items::IItemsManager& itemsManager, Property<items::ItemPtr>& selectedItem,
                           Property<int32_t>& quantity)
      : _itemsManager(itemsManager), _selectedItem(selectedItem), _quantity(quantity) {}

  const std::vector<core::UniqueId>& GetSelectedIds() const { return _selectedItems; }
  items::Item* InteractionItem() const override;  // the first selected item

  // The three functions for resetting all clear the selection. The cells keep their marks.
  void ResetSelection() override;
  void ResetInteractionItem() override { ResetSelection(); }
  void StopInteraction() override { ResetSelection(); }

  void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction, bool& playSound) override;
  void ResetClick(engine::PointerEvent& e, ItemView& itemView) override;

 private:
  bool Deselect(ItemView& itemView);
  void UpdateQuantity();

  items::IItemsManager& _itemsManager;
  Property<items::ItemPtr>& _selectedItem;  // the item may be sold while the screen shows it
  Property<int32_t>& _quantity;
  std::vector<core::UniqueId> _selectedItems;
};

}  // namespace ui
