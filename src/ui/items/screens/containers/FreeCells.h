#pragma once

#include <span>

#include "engine/scene/Ref.h"
#include "ui/items/views/containers/ItemsContainerView.h"

namespace ui {

class PageItemsContainerController;

// For screens that bring items into the stash: lets the player drop them only on free cells, never on other items.
class FreeCells final : public ItemsContainerView::IHighlightingDataProvider {
 public:
  // Sets the open stash. Null: there are no free cells.
  void SetStash(PageItemsContainerController* stash);
  // Scrolls to the place where the first of the items would go, which is as far up as there is room.
  void ScrollToFirstFor(std::span<items::Item* const> items, engine::Vec2 padding, float delay) const;

  HighlightingView::Highlighting GetHighlighting(const engine::PointerEvent& e, items::Item& item,
                                                 items::Cell& position, items::ItemSize& size,
                                                 core::UniqueId& itemAtCellId) override;
  HighlightingView::Highlighting GetOutlineHighlightingForItem(items::Item& item,
                                                               const core::UniqueId& destinationItemId,
                                                               bool& isInvalidOperation, bool& showLinkMark,
                                                               bool& showLockedView) override;
  HighlightingView::Highlighting GetOutlineHighlightingForCell(items::Item& item, items::Cell cell,
                                                               const ItemsContainerView& view, items::ItemSize& size,
                                                               items::Cell& position) override;

 private:
  engine::Ref<PageItemsContainerController> _stash;
};

}  // namespace ui
