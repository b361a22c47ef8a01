#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/base/FunctionRef.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/scene/Template.h"
#include "items/model/Cell.h"
#include "ui/framework/style/HighlightingView.h"

namespace engine {
class Image;
class RectTransform;
}  // namespace engine

namespace ui {

// One cell of a VisualGridView.
class GridCellView final : public BaseView {
 public:
  ENGINE_TYPE(GridCellView)
  using Highlighting = HighlightingView::Highlighting;

  void SetBackgroundHighlighting(Highlighting highlighting) const;
  void SetOutlineHighlighting(Highlighting highlighting) const;
  void SetLockedState(bool locked) const;

 private:
  engine::Ref<HighlightingView> _backgroundHighlightingView;
  engine::Ref<HighlightingView> _outlineHighlightingView;
  engine::Ref<BaseView> _lockedView;  // covers the cell while it is locked
};

// The cells behind items: those of a container, or a small diagram of an item's size. The view has the size of its
// grid. Changes are shown in the next frame, or at once with ForceUpdateGrid. Cells and lines are reused.
class VisualGridView final : public BaseView {
 public:
  ENGINE_TYPE(VisualGridView)

  struct Sides {
    ENGINE_RECORD(Sides)
    float left = 0, right = 0, top = 0, bottom = 0;

    friend bool operator==(const Sides&, const Sides&) = default;
  };

  const Sides& Padding() const { return _padding; }
  void SetPadding(const Sides& padding);
  items::ItemSize GridSize() const { return _gridSize; }
  void SetGridSize(items::ItemSize size);
  engine::Vec2 CellSize() const { return _cellSize; }
  void SetCellSize(engine::Vec2 size);
  engine::Vec2 Spacing() const { return _spacing; }
  void SetSpacing(engine::Vec2 spacing);

  void ForceUpdateGrid();

  engine::Vec2 CalculateGridRectSize() const { return CalculateGridRectSizeFor(_gridSize.Width, _gridSize.Height); }
  engine::Vec2 CalculateGridRectSizeFor(int32_t width, int32_t height) const;

  // Returns null if the grid has no such cell.
  GridCellView* TryGetCellView(int32_t column, int32_t row) const;
  // The cells of the range that the grid has, row by row. Valid until the next call.
  const std::vector<GridCellView*>& GetCellRange(items::Cell start, items::ItemSize size);
  // Shows a diagram with `side` cells in each direction. Marks the item's cells, starting in the upper left corner.
  void ShowItemSize(int32_t side, items::ItemSize size);
  // Moves an object, whose pivot is in its middle, over the grid: its upper left corner goes to that of the cell.
  void MoveToCell(engine::RectTransform& rect, items::Cell position) const;
  void SetLockedStateForCells(engine::FunctionRef<bool(int32_t column, int32_t row)> isLocked) const;

  void OnUpdate() override;

 private:
  template <class T>
  void Set(T& field, const T& value);
  void UpdateLines();
  void UpdateCells();

  Sides _padding;
  items::ItemSize _gridSize;
  engine::Vec2 _cellSize;
  engine::Vec2 _spacing;
  engine::AssetRef<engine::Template> _cellTemplate;
  bool _generateLines = false;
  engine::Color _lineColor;
  float _lineThickness = 1;  // pixels

  std::vector<engine::Ref<GridCellView>> _cells;  // column c of row r has the index c + r * columns
  std::vector<engine::Ref<engine::Image>> _lines;
  std::vector<GridCellView*> _cachedFoundCellViews;
  float _scaleFactor = 0;  // the canvas scale for which the lines were drawn
  bool _isDirty = true;
};

}  // namespace ui
