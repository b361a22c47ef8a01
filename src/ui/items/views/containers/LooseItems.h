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

// A grid of things that lie in different places, or in none. They aren't turned.
struct LooseItemsGrid {
  ItemsContainerView& View;
  engine::LayoutElement& Element;  // becomes as large as the grid
  int32_t Width = 0;               // columns
  bool HasSpareRows = false;       // at least ten rows, else only those in use
};
// In that order, each at the first free place. What is wider than the grid is left out.
void ShowLooseItems(const LooseItemsGrid& grid, std::span<items::Item* const> items,
                    ItemView::IEventsHandler& eventsHandler, ItemView::IClickEventsHandler& clickEventsHandler,
                    battle::IPhotoStudio& photoStudio);

}  // namespace ui
