#pragma once

#include "core/events/GameEventArgs.h"
#include "items/model/Item.h"

// What screens tell each other and the client's services. Those that quests know of stand in meta/events and
// meta/guidance.
namespace ui {

// The last message box, or other modal screen, is gone.
class AllPopupMessageClosedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AllPopupMessageClosedEventArgs)
};

class ItemSelectedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemSelectedEventArgs)
  explicit ItemSelectedEventArgs(items::ItemPtr selectedItem) : SelectedItem(std::move(selectedItem)) {}
  items::ItemPtr SelectedItem;  // null: nothing is selected any more
};

class ItemDragStartedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemDragStartedEventArgs)
  explicit ItemDragStartedEventArgs(items::ItemPtr draggableItem) : DraggableItem(std::move(draggableItem)) {}
  items::ItemPtr DraggableItem;
};

// Wherever it went.
class ItemDragFinishedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemDragFinishedEventArgs)
  explicit ItemDragFinishedEventArgs(items::ItemPtr draggableItem) : DraggableItem(std::move(draggableItem)) {}
  items::ItemPtr DraggableItem;
};

}  // namespace ui
