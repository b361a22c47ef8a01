#pragma once

#include <cstdint>
#include <span>

#include "ui/items/views/containers/ItemsContainerView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class LayoutElement;
}

namespace ui {

// A grid for items from different places. The items aren't turned.
struct LooseItemsGrid {
  ItemsContainerView& View;
  engine::LayoutElement& Element;  // gets the size of the grid
  int32_t Width = 0;               // the number of columns
  bool HasSpareRows = false;       // true: at least ten rows; false: only the occupied rows
};
// Places the items in their order, each at the first free place. Leaves out items that are wider than the grid.
void ShowLooseItems(const LooseItemsGrid& grid, std::span<items::Item* const> items,
                    ItemView::IEventsHandler& eventsHandler, ItemView::IClickEventsHandler& clickEventsHandler,
                    battle::IPhotoStudio& photoStudio);

}  // namespace ui
