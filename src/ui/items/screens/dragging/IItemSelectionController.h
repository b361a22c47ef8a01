#pragma once

#include "ui/items/views/item/ItemView.h"

namespace items {
class Item;
}

namespace ui {

// Decides what a tap on an item does in a screen. Can hold an item for the player: the next tap on a target then moves
// the item to that target.
class IItemSelectionController : public ItemView::IClickEventsHandler {
 public:
  virtual items::Item* InteractionItem() const = 0;  // the held item, or null

  // Clears the selection, and releases the held item.
  virtual void ResetSelection() = 0;
  // Only releases the held item.
  virtual void ResetInteractionItem() = 0;
  // Call it when the held item is being moved, or is no longer needed.
  virtual void StopInteraction() = 0;
};

}  // namespace ui
