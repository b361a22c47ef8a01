/*
 * Shows one grid of cells with item views above it, turns pointer positions into cells, and marks
 * targets while an item is dragged. Initialize has to run before AddItemView, because it creates
 * the pool that item views come from. Drops and clicks go on to EventHandler; the kind of
 * highlighting comes from HighlightingDataProvider, and this class applies it to views and cells.
 * What was marked is remembered in lists, so that the Disable methods can reset it. If
 * OverrideHighlightingHandler is set, it gets the highlighting calls instead.
 */
#include "ui/items/views/containers/ItemsContainerView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/utils/CheckUtils.h"
#include "engine/render/Camera.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/containers/SlotItemsContainer.h"
#include "ui/items/views/containers/VisualGridView.h"

namespace ui {

void ItemsContainerView::Describe(engine::TypeBuilder<ItemsContainerView>& t) {
  t.Base<BaseView>().Implements<DraggableItemController::IDropItemHandler>().Implements<IHighlightingHandler>();
  t.Implements<engine::IPointerHandler>().Implements<engine::IInjectable>();
  t.Field("_itemViewTemplate", &ItemsContainerView::_itemViewTemplate);
  t.Field("_cellTemplate", &ItemsContainerView::_cellTemplate);
  t.Field("_visualGridView", &ItemsContainerView::_visualGridView);
  t.Field("_itemViewsRoot", &ItemsContainerView::_itemViewsRoot);
  t.Field("_outlineBorderView", &ItemsContainerView::_outlineBorderView);
}

// Fails early if a required reference is missing. _outlineBorderView is left out because it is
// optional: the methods that use it cope with null.
void ItemsContainerView::OnCreate() {
  const std::string& name = Object().Name();
  core::CheckUtils::ReferenceExistOrThrow(_itemViewTemplate, "_itemViewTemplate", name);
  core::CheckUtils::ReferenceExistOrThrow(_cellTemplate, "_cellTemplate", name);
  core::CheckUtils::ReferenceExistOrThrow(_visualGridView, "_visualGridView", name);
  core::CheckUtils::ReferenceExistOrThrow(_itemViewsRoot, "_itemViewsRoot", name);
}

void ItemsContainerView::InjectFrom(engine::Scope& scope) {
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
}

void ItemsContainerView::Initialize(int32_t width, int32_t height, const ItemContainsChecker& checker) {
  // The pool is made on the first call and kept when the view is set up again for another
  // container.
  if (!_itemViewsPool) _itemViewsPool.emplace(_itemViewTemplate);
  SetOutlineBorderVisible(false);
  ClearItemViewsWithIgnored(checker);
  SetGridSize(width, height);
}

// --- The grid

void ItemsContainerView::SetGridSize(int32_t width, int32_t height) {
  VisualGridView& grid = *_visualGridView;
  const engine::Vec2 cellSize = GetCellRectTransform().Size();
  const items::ItemSize size = {width, height};
  // Setting the same size again does no work. The grid is rebuilt only if the size of a cell or
  // the number of cells differs.
  if (grid.CellSize() == cellSize && grid.GridSize() == size) return;
  // Both values have to be set before the forced update, and the rectangle comes last because its
  // size is calculated from the grid.
  grid.SetCellSize(cellSize);
  grid.SetGridSize(size);
  grid.ForceUpdateGrid();
  engine::RectTransform::Of(Object())->SetSize(VisualGridSize());  // the area where pointers hit the grid
}

int32_t ItemsContainerView::ContainerWidth() const {
  return _visualGridView->GridSize().Width;
}
int32_t ItemsContainerView::ContainerHeight() const {
  return _visualGridView->GridSize().Height;
}

bool ItemsContainerView::ContainsPosition(items::Cell position) const {
  // The upper bounds are exclusive: in a grid 4 wide and 2 high, {3, 1} is inside and {4, 1} is
  // not.
  return position.I >= 0 && position.I < ContainerWidth() && position.J >= 0 && position.J < ContainerHeight();
}

engine::Vec2 ItemsContainerView::VisualGridSize() const {
  return _visualGridView->CalculateGridRectSize();
}
engine::Vec2 ItemsContainerView::CalculateGridSizeFor(int32_t width, int32_t height) const {
  return _visualGridView->CalculateGridRectSizeFor(width, height);
}

const engine::RectTransform& ItemsContainerView::GetCellRectTransform() const {
  return *engine::RectTransform::Of(_cellTemplate->Root());
}
engine::RectTransform* ItemsContainerView::GetCellRectTransform(items::Cell position) const {
  const GridCellView* cell = _visualGridView->TryGetCellView(position.I, position.J);
  return cell ? engine::RectTransform::Of(cell->Object()) : nullptr;
}

void ItemsContainerView::SetLockedStateForCells(const ItemAtCellContainsChecker& checker) const {
  _visualGridView->SetLockedStateForCells([&checker](int32_t column, int32_t row) {
    // An empty checker answers false for each cell, so passing one unlocks the grid.
    return checker && checker({column, row});
  });
}

void ItemsContainerView::SetOutlineBorderVisible(bool visible) const {
  if (BaseView* border = _outlineBorderView.Get()) border->SetVisible(visible);
}

engine::Vec2 ItemsContainerView::GetOutlineBorderSize() const {
  const BaseView* border = _outlineBorderView.Get();
  // The size delta counts both sides, so half of it is the thickness at one side: a delta of 6
  // gives 3.
  return border ? engine::RectTransform::Of(border->Object())->SizeDelta() * 0.5f : engine::Vec2();
}

// --- Item views

ItemView& ItemsContainerView::AddItemView() {
  const VisualGridView& grid = *_visualGridView;
  auto& itemView = _itemViewsPool->Instantiate<ItemView>(_itemViewsRoot->Object());
  itemView.SetCellSize(grid.CellSize().x, grid.Spacing().x);
  // The list holds plain pointers. The pool creates and destroys the views, so a view has to leave
  // this list when it goes back to the pool.
  _itemViews.push_back(&itemView);
  return itemView;
}

ItemView* ItemsContainerView::GetItemView(int32_t index) const {
  return index >= 0 && index < ItemViewsCount() ? _itemViews[static_cast<size_t>(index)] : nullptr;
}

ItemView* ItemsContainerView::FindItemView(const core::UniqueId& itemId) const {
  if (itemId == core::UniqueId::Empty) return nullptr;
  // Most callers ask for all items in the order of their cells, so the search begins at the cell that was found last.
  const size_t count = _itemViews.size();
  // Visits each view at most once, in a circle: with 5 views and _lastFound at 3, the order is 3,
  // 4, 0, 1, 2. A hit returns before the increment, so the next search starts at the view just
  // found and reaches its neighbour in the second step.
  for (size_t i = 0; i < count; ++i, ++_lastFound) {
    // Wraps around at the end, and also repairs a position that lies past the end because views
    // were removed since the last search.
    if (_lastFound >= count) _lastFound = 0;
    ItemView* itemView = _itemViews[_lastFound];
    if (itemView->IsVisible() && itemView->ItemId() == itemId) return itemView;
  }
  return nullptr;
}

void ItemsContainerView::RemoveItemView(ItemView& itemView) {
  std::erase(_itemViews, &itemView);
  _itemViewsPool->Destroy(itemView.Object());
  itemView.Clear();  // last: its handler first has to hear that a drag from here is over
}

void ItemsContainerView::ClearItemViewsWithIgnored(const ItemContainsChecker& checker) {
  // Runs backwards because RemoveItemView erases from the list: after index 2 is removed, indices
  // 1 and 0 still point to the views not yet visited.
  for (int32_t i = ItemViewsCount() - 1; i >= 0; --i) {
    ItemView& itemView = *GetItemView(i);
    // With a checker, views without an item are kept and the checker is not asked about them.
    // Without a checker, nothing is kept.
    const bool isKept = checker && (itemView.ItemId() == core::UniqueId::Empty || checker(itemView.ItemId()));
    if (!isKept) RemoveItemView(itemView);
  }
}

void ItemsContainerView::SetItemViewPosition(ItemView& itemView, items::Cell position) const {
  _visualGridView->MoveToCell(*engine::RectTransform::Of(itemView.Object()), position);
}

// --- The pointer

std::optional<engine::Vec2> ItemsContainerView::ToLocal(const engine::PointerEvent& e) const {
  // The point is relative to the grid's pivot in the upper left corner, with y growing upwards, so
  // rows further down have a more negative y. The callers negate y for this reason.
  return engine::RectTransform::Of(_visualGridView->Object())->ScreenToLocal(e.position, e.pressCamera.Get());
}

items::Cell ItemsContainerView::ConvertToCellPosition(const engine::PointerEvent& e) const {
  const std::optional<engine::Vec2> point = ToLocal(e);
  if (!point) return items::Cell::None;
  const VisualGridView& grid = *_visualGridView;
  // One step is a cell and the gap after it. Shifting by half a gap splits each gap between its
  // two neighbours. With cells of 100 and gaps of 4, the step is 104: x = 101 gives 103 / 104,
  // column 0, and x = 102 gives 104 / 104, column 1. For y = -150, it is 152 / 104, row 1.
  const engine::Vec2 step = grid.CellSize() + grid.Spacing();
  const float halfGap = grid.Spacing().x / 2;
  // Needs floor, as a cast alone rounds towards zero: x = -10 in the same grid gives -8 / 104,
  // which has to become column -1, outside the grid, and not column 0.
  return {static_cast<int32_t>(std::floor((point->x + halfGap) / step.x)),
          static_cast<int32_t>(std::floor((halfGap - point->y) / step.y))};
}

ItemsContainerView::CellCorner ItemsContainerView::GetPointerNearestAnchor(const engine::PointerEvent& e) const {
  const items::Cell cell = ConvertToCellPosition(e);
  const std::optional<engine::Vec2> point = ToLocal(e);
  // Without a point on the grid there is no quarter to choose, so the upper left one is the
  // fallback.
  if (cell == items::Cell::None || !point) return CellCorner::TopLeft;
  const VisualGridView& grid = *_visualGridView;
  const engine::Vec2 place = {static_cast<float>(cell.I), static_cast<float>(cell.J)};
  const engine::Vec2 middle =
      grid.CellSize() * 0.5f + (grid.CellSize() + grid.Spacing()) * place - grid.Spacing() * 0.5f;
  // Both comparisons count a pointer exactly on the middle line as upper or left.
  const bool isLower = -point->y > middle.y;
  if (point->x <= middle.x) return isLower ? CellCorner::BottomLeft : CellCorner::TopLeft;
  return isLower ? CellCorner::BottomRight : CellCorner::TopRight;
}

void ItemsContainerView::OnDropItem(engine::PointerEvent& e, items::Item& item) {
  // Without a handler, the drop is ignored.
  if (EventHandler) EventHandler->OnDropItemInContainer(e, item);
}

// Takes presses, too, and does nothing with them: otherwise an object behind the grid would get them.
void ItemsContainerView::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  // A click that belongs to a drag is not passed on, so dragging an item does not also count as
  // clicking the container.
  if (kind == engine::Pointer::Click && EventHandler && !e.isDragging) EventHandler->OnClickInContainer(e);
}

// --- Highlighting

void ItemsContainerView::DisableHighlighting() {
  DisableOutlineHighlighters();
  DisableOverlayHighlighters();
}

void ItemsContainerView::DisableOverlayHighlighters() {
  if (OverrideHighlightingHandler) return OverrideHighlightingHandler->DisableOverlayHighlighters();
  // The exchange empties the member before the loop, so a second call finds nothing left to reset.
  for (const GridCellView* cell : std::exchange(_overlayHighlightedCells, {}))
    cell->SetBackgroundHighlighting(Highlighting::Normal);
  if (ItemView* itemView = std::exchange(_overlayHighlightedItemView, nullptr))
    itemView->SetOverlayHighlighting(Highlighting::Normal);
}

void ItemsContainerView::UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) {
  if (OverrideHighlightingHandler) return OverrideHighlightingHandler->UpdateOverlayHighlighters(e, item);
  // Checking the handler is enough for the provider, too, because the two are set together or not
  // at all.
  if (!EventHandler) return;
  items::Cell position;
  items::ItemSize size;
  core::UniqueId itemAtCellId;
  // The provider fills the last three arguments. They decide below whether one item view or a
  // range of cells is marked.
  const Highlighting highlighting = HighlightingDataProvider->GetHighlighting(e, item, position, size, itemAtCellId);
  // The old marks have to go before the members are overwritten; otherwise nothing would remember
  // them and they would stay visible.
  DisableOverlayHighlighters();
  // An empty id finds no view, and so does the id of an item without a visible view here. In both
  // cases the range of cells is marked instead.
  _overlayHighlightedItemView = FindItemView(itemAtCellId);
  if (_overlayHighlightedItemView) return _overlayHighlightedItemView->SetOverlayHighlighting(highlighting);
  _overlayHighlightedCells = _visualGridView->GetCellRange(position, size);
  for (const GridCellView* cell : _overlayHighlightedCells) cell->SetBackgroundHighlighting(highlighting);
}

void ItemsContainerView::DisableOutlineHighlighters() {
  if (OverrideHighlightingHandler) return OverrideHighlightingHandler->DisableOutlineHighlighters();
  // Undoes the four things that OutlineItemView sets: the outline and the three marks. A new mark
  // there needs its reset here.
  for (ItemView* itemView : std::exchange(_outlineHighlightedItemViews, {})) {
    itemView->DisableOutlineHighlighting();
    itemView->SetNoSpaceMark(false);
    itemView->SetLinkMark(false);
    itemView->SetLockedView(false);
  }
  for (const GridCellView* cell : std::exchange(_outlineHighlightedCells, {}))
    cell->SetOutlineHighlighting(Highlighting::Normal);
}

void ItemsContainerView::UpdateOutlineHighlighters(items::Item& item) {
  if (OverrideHighlightingHandler) return OverrideHighlightingHandler->UpdateOutlineHighlighters(item);
  if (!EventHandler) return;
  // Items are outlined even if the container itself cannot take the dragged item, since an item in
  // the grid can be a target of its own. Earlier outlines are not reset here, so
  // DisableOutlineHighlighters has to run before a call for another item.
  for (ItemView* itemView : _itemViews) OutlineItemView(*itemView, item);
  if (!EventHandler->CanDropItemToContainer(item, *this)) return;
  for (int32_t row = 0; row < ContainerHeight(); ++row) {
    for (int32_t column = 0; column < ContainerWidth(); ++column) {
      GridCellView* cell = _visualGridView->TryGetCellView(column, row);
      // A cell inside a range that is already outlined is not asked about again: if {0, 0} yields
      // a range 2 wide and 1 high, {1, 0} is skipped.
      if (!cell || std::ranges::find(_outlineHighlightedCells, cell) != _outlineHighlightedCells.end()) continue;
      items::ItemSize size;
      items::Cell position;
      const Highlighting highlighting =
          HighlightingDataProvider->GetOutlineHighlightingForCell(item, {column, row}, *this, size, position);
      if (highlighting != Highlighting::Normal) UpdateHighlightingForCellRange(position, size, highlighting);
    }
  }
}

void ItemsContainerView::OutlineItemView(ItemView& itemView, items::Item& draggedItem) {
  bool isInvalidOperation = false, showLinkMark = false, showLockedView = false;
  const Highlighting highlighting = HighlightingDataProvider->GetOutlineHighlightingForItem(
      draggedItem, itemView.ItemId(), isInvalidOperation, showLinkMark, showLockedView);
  // This is what the dragged item itself contains, not the container it lies in. It is null for an
  // item that is no container.
  const items::IItemsContainer* contents = draggedItem.Container();
  const bool isGrid = contents && !items::GetSlots(draggedItem);
  const bool isContained = contents && contents->FindItem(itemView.ItemId(), true);
  itemView.SetLockedView(showLockedView);
  itemView.SetOutlineHighlighting(highlighting);
  // A dragged item with a grid of its own, one without slots, shows no link marks on other items.
  itemView.SetLinkMark(showLinkMark && !isGrid);
  // An item that already lies inside the dragged one gets no mark for missing space, even if the
  // operation is invalid.
  itemView.SetNoSpaceMark(isInvalidOperation && !isContained);
  _outlineHighlightedItemViews.push_back(&itemView);
}

// Highlights a range of cells. Cells that another range has highlighted stay as they are.
void ItemsContainerView::UpdateHighlightingForCellRange(items::Cell position, items::ItemSize size,
                                                        Highlighting highlighting) {
  for (GridCellView* cell : _visualGridView->GetCellRange(position, size)) {
    if (std::ranges::find(_outlineHighlightedCells, cell) != _outlineHighlightedCells.end()) continue;
    // Recording the cell both protects it from later ranges and lets DisableOutlineHighlighters
    // find it.
    _outlineHighlightedCells.push_back(cell);
    cell->SetOutlineHighlighting(highlighting);
  }
}

}  // namespace ui
