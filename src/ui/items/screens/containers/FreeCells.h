#pragma once

#include <span>

#include "engine/scene/Ref.h"
#include "ui/items/views/containers/ItemsContainerView.h"

namespace ui {

class PageItemsContainerController;

// For screens that bring things into the stash: these go to its free cells only, never onto what is there.
class FreeCells final : public ItemsContainerView::IHighlightingDataProvider {
 public:
  // Of the stash, as long as it is open. Null: there are none.
  void SetStash(PageItemsContainerController* stash);
  // To where one of these would go, as far up as there is room.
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
