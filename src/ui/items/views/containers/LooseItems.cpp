/*
 * Lays out items from different places in one grid. A first pass feeds them to a size calculator,
 * which gives the items their cells and the grid its height; a second pass makes a tile for each
 * item that got a cell.
 */
#include "ui/items/views/containers/LooseItems.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/ui/Layout.h"
#include "items/containers/ItemsContainerSizeCalculator.h"
#include "items/model/Item.h"

namespace ui {

void ShowLooseItems(const LooseItemsGrid& grid, std::span<items::Item* const> items,
                    ItemView::IEventsHandler& eventsHandler, ItemView::IClickEventsHandler& clickEventsHandler,
                    battle::IPhotoStudio& photoStudio) {
  items::ItemsContainerSizeCalculator layout;
  layout.InitializeFrom(grid.Width);
  for (const items::Item* item : items) layout.AddItem(*item, false);
  const int32_t height = grid.HasSpareRows ? layout.Height() : layout.FindMinimalContainerDimensions().Height;
  ItemsContainerView& view = grid.View;
  view.Initialize(grid.Width, height, {});
  // Read only after Initialize, which gives the view its columns and rows.
  grid.Element.SetPreferred(engine::Axis::X, view.VisualGridSize().x);
  grid.Element.SetPreferred(engine::Axis::Y, view.VisualGridSize().y);
  for (const items::Item* item : items) {
    const items::Cell cell = layout.FindItemCell(item->Id());
    if (cell == items::Cell::None) continue;
    ItemView& itemView = view.AddItemView();
    itemView.EventsHandler = &eventsHandler;
    itemView.ClickEventsHandler = &clickEventsHandler;
    itemView.InitializeFrom(item, /*setupSize=*/false, /*enableClickInteraction=*/true);
    // An item may be rotated in the container it comes from. Here the tile is upright and takes
    // the unrotated size: an item of width 1 and height 3 fills one column and three rows.
    itemView.SetRotated(false);
    itemView.SetSize(item->Size().Width, item->Size().Height);
    view.SetItemViewPosition(itemView, cell);
    photoStudio.SetItemIcon(item, itemView, true);
    itemView.SetVisible(true);
  }
}

}  // namespace ui
