#pragma once

#include "ui/items/views/item/ItemView.h"

namespace items {
class Item;
}

namespace ui {

// Decides what a tap on the item cells of a screen does. It may hold an item for the player, which a tap on a target
// then puts there.
class IItemSelectionController : public ItemView::IClickEventsHandler {
 public:
  virtual items::Item* InteractionItem() const = 0;  // the one that is held, or null

  // Nothing is selected any more.
  virtual void ResetSelection() = 0;
  // Only lets go of the item that is held.
  virtual void ResetInteractionItem() = 0;
  // What was held is on its way, or isn't wanted any more.
  virtual void StopInteraction() = 0;
};

}  // namespace ui
