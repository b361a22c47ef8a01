/*
 * Directs attention to free places in the stash, by scrolling to one and by highlighting cells
 * under an item. The highlighting is that of the stash itself, except that occupied cells are
 * refused and its items get no outline. Without a stash, nothing scrolls and the highlighting is
 * Normal.
 */
#include "ui/items/screens/containers/FreeCells.h"

#include <optional>

#include "items/model/IItemsContainer.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"

namespace ui {

using Highlighting = HighlightingView::Highlighting;

void FreeCells::SetStash(PageItemsContainerController* stash) {
  _stash = stash;
}

// Checks each item by itself against the present contents, so two items may be given the same
// place.
void FreeCells::ScrollToFirstFor(std::span<items::Item* const> items, engine::Vec2 padding, float delay) const {
  const PageItemsContainerController* stash = _stash.Get();
  const items::IItemsContainer* container = stash ? stash->ItemsContainer() : nullptr;
  if (!container) return;
  std::optional<items::Cell> first;
  for (const items::Item* item : items) {
    const auto placement = container->AddItemCheck(*item);
    // Keeps the place with the smallest J. For 7, 3 and 3, the second item's place stays, as an
    // equal J doesn't replace it.
    if (placement && (!first || placement->Position.J < first->J)) first = placement->Position;
  }
  const engine::RectTransform* cell = first ? stash->FindCellView(*first) : nullptr;
  if (cell) stash->AutoScrollTo().ScrollToWithDelay(*cell, {.Padding = padding}, 1, delay);
}

Highlighting FreeCells::GetHighlighting(const engine::PointerEvent& e, items::Item& item, items::Cell& position,
                                        items::ItemSize& size, core::UniqueId& itemAtCellId) {
  if (!_stash) return Highlighting::Normal;
  const Highlighting highlighting =
      _stash->GetHighlightingDataProvider().GetHighlighting(e, item, position, size, itemAtCellId);
  // An item at the cell rules it out, even where the stash would allow the two to interact.
  return itemAtCellId.IsEmpty() ? highlighting : Highlighting::NotAvailable;
}

Highlighting FreeCells::GetOutlineHighlightingForItem(items::Item&, const core::UniqueId&, bool& isInvalidOperation,
                                                      bool& showLinkMark, bool& showLockedView) {
  // The flags are cleared on every call, so none is left over from another handler.
  isInvalidOperation = showLinkMark = showLockedView = false;
  return Highlighting::Normal;
}

Highlighting FreeCells::GetOutlineHighlightingForCell(items::Item& item, items::Cell cell,
                                                      const ItemsContainerView& view, items::ItemSize& size,
                                                      items::Cell& position) {
  if (!_stash) return Highlighting::Normal;
  return _stash->GetHighlightingDataProvider().GetOutlineHighlightingForCell(item, cell, view, size, position);
}

}  // namespace ui
