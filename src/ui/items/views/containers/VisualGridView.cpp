/*
 * Draws a grid of cells, with lines between them if wanted, and finds cells by column and row. A
 * setter only stores its value and turns ticking on; OnUpdate then calls ForceUpdateGrid, which
 * resizes the view, places lines and cells, and clears the dirty flag. Cells and lines are kept in
 * vectors that grow but don't shrink: surplus objects are hidden until the grid needs them again.
 * After a change of the grid size, lookups match the layout only once ForceUpdateGrid has run,
 * because a cell's index depends on the number of columns.
 */
#include "ui/items/views/containers/VisualGridView.h"

#include <algorithm>
#include <string>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Layout.h"

namespace ui {

// --- GridCellView

void GridCellView::Describe(engine::TypeBuilder<GridCellView>& t) {
  t.Base<BaseView>();
  t.Field("_backgroundHighlightingView", &GridCellView::_backgroundHighlightingView);
  t.Field("_outlineHighlightingView", &GridCellView::_outlineHighlightingView);
  t.Field("_lockedView", &GridCellView::_lockedView);
}

// The highlighting parts and the lock are optional: if the cell has no such view, the call does
// nothing.
void GridCellView::SetBackgroundHighlighting(Highlighting highlighting) const {
  if (HighlightingView* view = _backgroundHighlightingView.Get()) view->SetHighlighting(highlighting);
}

void GridCellView::SetOutlineHighlighting(Highlighting highlighting) const {
  if (HighlightingView* view = _outlineHighlightingView.Get()) view->SetHighlighting(highlighting);
}

void GridCellView::SetLockedState(bool locked) const {
  if (BaseView* view = _lockedView.Get()) view->SetVisible(locked);
}

// --- VisualGridView

void VisualGridView::Sides::Describe(engine::TypeBuilder<Sides>& t) {
  t.Field("left", &Sides::left);
  t.Field("right", &Sides::right);
  t.Field("top", &Sides::top);
  t.Field("bottom", &Sides::bottom);
}

// Registers the settings only. Cells, lines, the last scale and the dirty flag are left out, since
// they are built up at run time.
void VisualGridView::Describe(engine::TypeBuilder<VisualGridView>& t) {
  t.Base<BaseView>().Mark(engine::Steps::kUpdate);
  t.Field("_padding", &VisualGridView::_padding);
  t.Field("_gridSize", &VisualGridView::_gridSize);
  t.Field("_cellSize", &VisualGridView::_cellSize);
  t.Field("_spacing", &VisualGridView::_spacing);
  t.Field("_cellTemplate", &VisualGridView::_cellTemplate);
  t.Field("_generateLines", &VisualGridView::_generateLines);
  t.Field("_lineColor", &VisualGridView::_lineColor);
  t.Field("_lineThickness", &VisualGridView::_lineThickness);
}

// An equal value returns early, so setting the same layout again costs no rebuild. Several changes
// before the next update share one rebuild, because each of them just raises the flag.
template <class T>
void VisualGridView::Set(T& field, const T& value) {
  if (field == value) return;
  field = value;
  _isDirty = true;
  SetTicking(true);
}
void VisualGridView::SetPadding(const Sides& padding) {
  Set(_padding, padding);
}
void VisualGridView::SetGridSize(items::ItemSize size) {
  Set(_gridSize, size);
}
void VisualGridView::SetCellSize(engine::Vec2 size) {
  Set(_cellSize, size);
}
void VisualGridView::SetSpacing(engine::Vec2 spacing) {
  Set(_spacing, spacing);
}

// There is one gap less than there are cells: 3 x 2 cells of 100 with a spacing of 10 and no
// padding give 320 x 210. The max keeps a count of 0 from subtracting a gap, so that only the
// padding is left.
engine::Vec2 VisualGridView::CalculateGridRectSizeFor(int32_t width, int32_t height) const {
  const auto length = [](int32_t count, float cell, float spacing) {
    return cell * static_cast<float>(count) + spacing * static_cast<float>(std::max(count - 1, 0));
  };
  return {_padding.left + _padding.right + length(width, _cellSize.x, _spacing.x),
          _padding.top + _padding.bottom + length(height, _cellSize.y, _spacing.y)};
}

void VisualGridView::OnUpdate() {
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  // Without a canvas there is no scale to compare, and only a changed setting causes a rebuild.
  if (_isDirty || (canvas && canvas->ScaleFactor() != _scaleFactor)) ForceUpdateGrid();
}

void VisualGridView::ForceUpdateGrid() {
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  // Has to be set before UpdateLines, which divides by it; the initial value is 0.
  _scaleFactor = canvas ? canvas->ScaleFactor() : 1;
  auto& rect = static_cast<engine::RectTransform&>(GetTransform());
  rect.SetSize(CalculateGridRectSize());
  // The parent is laid out after SetSize, so that it works with the new size. This is skipped
  // while the object is inactive.
  if (engine::RectTransform* parent = rect.ParentRect(); parent && Object().IsActiveInHierarchy())
    engine::RebuildNow(*parent);
  if (_generateLines) UpdateLines();
  UpdateCells();
  _isDirty = false;
  SetTicking(_generateLines);  // only lines depend on the canvas's scale
}

// Places the grid's lines. They are equally thin on every screen, and lie in the middle of the gap between two cells.
void VisualGridView::UpdateLines() {
  const auto columns = static_cast<size_t>(_gridSize.Width);
  const auto rows = static_cast<size_t>(_gridSize.Height);
  // A grid has one line more than it has cells in each direction. The first columns + 1 lines are
  // vertical, the rest horizontal. A reused line can change its direction when the column count
  // changes, which is why the anchors are set again on each pass.
  const size_t count = columns + rows + 2;
  while (_lines.size() < count) {
    engine::SceneObject& object =
        engine::CreateObject("Line_" + std::to_string(_lines.size()), &Object(), engine::RectTransform::StaticType());
    auto& line = object.AddComponent<engine::Image>();
    line.SetColor(_lineColor);
    line.SetCanBeHit(false);
    _lines.emplace_back(&line);
  }
  for (size_t i = 0; i < _lines.size(); ++i) _lines[i]->Object().SetActive(i < count);

  // Canvas units are divided by the scale to get pixels: at a scale of 2, a line of 1 pixel is 0.5
  // units thick.
  const float thickness = _lineThickness / _scaleFactor;
  // The outer lines lie on the edge of the cells, not in a gap, so the first and the last step
  // cross only half a gap. With 3 columns of 100, a spacing of 10 and no padding, the lines are at
  // 0, 105, 215 and 320.
  const auto step = [](size_t line, size_t last, float cell, float spacing) {
    return cell + (line == 0 || line + 1 == last ? spacing / 2 : spacing);
  };
  float x = _padding.left;
  for (size_t i = 0; i <= columns; ++i) {
    engine::RectTransform& rect = _lines[i]->GetRect();
    rect.SetAnchors({0, 0}, {0, 1});
    rect.SetAnchoredPosition({x, 0});
    rect.SetSizeDelta({thickness, 0});
    x += step(i, columns, _cellSize.x, _spacing.x);
  }
  float y = -_padding.top;
  for (size_t i = 0; i <= rows; ++i) {
    engine::RectTransform& rect = _lines[columns + 1 + i]->GetRect();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetAnchoredPosition({0, y});
    rect.SetSizeDelta({0, thickness});
    y -= step(i, rows, _cellSize.y, _spacing.y);
  }
}

void VisualGridView::UpdateCells() {
  if (!_cellTemplate) return;
  // At least one cell is made, even for an empty grid.
  const auto count = static_cast<size_t>(std::max(_gridSize.Width * _gridSize.Height, 1));
  while (_cells.size() < count) {
    engine::SceneObject* object = engine::Instantiate(*_cellTemplate, &Object());
    object->SetName("Cell_" + std::to_string(_cells.size()));
    _cells.emplace_back(object->Find<GridCellView>());
  }
  for (size_t i = 0; i < _cells.size(); ++i) _cells[i]->SetVisible(i < count);

  for (int32_t row = 0; row < _gridSize.Height; ++row) {
    for (int32_t column = 0; column < _gridSize.Width; ++column) {
      // The lookup can't return null here, since the loop above has made enough cells for the
      // whole grid. MoveToCell relies on the anchor and pivot set below, so they come first.
      auto& rect = static_cast<engine::RectTransform&>(TryGetCellView(column, row)->GetTransform());
      rect.SetAnchors({0, 1});
      rect.SetPivot({0.5f, 0.5f});
      MoveToCell(rect, {column, row});
    }
  }
}

void VisualGridView::MoveToCell(engine::RectTransform& rect, items::Cell position) const {
  const engine::Vec2 place = {static_cast<float>(position.I), static_cast<float>(position.J)};
  // Uses the object's own size, so it also works for objects that span several cells. With cells
  // of 100 and a spacing of 10, an object of 210 x 100 at column 1, row 2 gets the center (215,
  // 270); its left edge is then at 110, where column 1 begins. The y is negated because it points
  // up.
  const engine::Vec2 center = rect.Size() * 0.5f + (_cellSize + _spacing) * place;
  rect.SetAnchoredPosition({center.x, -center.y});
}

GridCellView* VisualGridView::TryGetCellView(int32_t column, int32_t row) const {
  const int32_t index = column + row * _gridSize.Width;
  return index >= 0 && static_cast<size_t>(index) < _cells.size() ? _cells[static_cast<size_t>(index)].Get() : nullptr;
}

const std::vector<GridCellView*>& VisualGridView::GetCellRange(items::Cell start, items::ItemSize size) {
  _cachedFoundCellViews.clear();
  // The range is clipped to the grid before the lookup, which checks only the index: with 4
  // columns, column 4 of row 0 has index 4, the first cell of row 1. A range of 2 x 2 from column
  // -1, row 0 yields column 0 of rows 0 and 1.
  const int32_t endColumn = std::min(start.I + size.Width, _gridSize.Width);
  const int32_t endRow = std::min(start.J + size.Height, _gridSize.Height);
  for (int32_t row = std::max(start.J, 0); row < endRow; ++row)
    for (int32_t column = std::max(start.I, 0); column < endColumn; ++column)
      if (GridCellView* cell = TryGetCellView(column, row)) _cachedFoundCellViews.push_back(cell);
  return _cachedFoundCellViews;
}

void VisualGridView::ShowItemSize(int32_t side, items::ItemSize size) {
  SetGridSize({side, side});
  // The cells are needed right away, so this can't wait for the next update.
  ForceUpdateGrid();
  for (int32_t row = 0; row < side; ++row) {
    for (int32_t column = 0; column < side; ++column) {
      // Uncovered cells are set to Normal explicitly, because reused cells may still be marked
      // from an earlier diagram. An item larger than the diagram is cut off at its edge.
      const bool isCovered = column < size.Width && row < size.Height;
      if (const GridCellView* cell = TryGetCellView(column, row))
        cell->SetBackgroundHighlighting(isCovered ? GridCellView::Highlighting::Available
                                                  : GridCellView::Highlighting::Normal);
    }
  }
}

// Asks for each cell of the current grid and writes both answers, so a cell that is no longer
// locked loses its cover.
void VisualGridView::SetLockedStateForCells(engine::FunctionRef<bool(int32_t column, int32_t row)> isLocked) const {
  for (int32_t row = 0; row < _gridSize.Height; ++row)
    for (int32_t column = 0; column < _gridSize.Width; ++column)
      if (const GridCellView* cell = TryGetCellView(column, row)) cell->SetLockedState(isLocked(column, row));
}

}  // namespace ui
