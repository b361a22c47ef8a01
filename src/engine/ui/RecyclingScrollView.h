#pragma once

#include <algorithm>
#include <vector>

#include "engine/ui/ScrollView.h"

namespace engine {

// The data for the cells of a RecyclingScrollView.
class IRecyclingSource {
 public:
  virtual ~IRecyclingSource() = default;
  virtual int Count() = 0;
  virtual void SetCell(SceneObject& cell, int i) = 0;
  // Called before a cell is filled again, and when it is hidden.
  virtual void ClearCell(SceneObject& cell) = 0;
};

// A scroll view for long lists: only has cells for the visible lines and one more, and reuses them. Scrolls vertically,
// or horizontally if that is the only enabled direction; with several cells per line it is a grid. Cells are copies of
// a template, which is an inactive object of the same file or a prototype, and have its size.
class RecyclingScrollView final : public ScrollView {
 public:
  ENGINE_TYPE(RecyclingScrollView)

  // Scrolls to the start and fills all cells from the source, which has to live until the next call; null shows an
  // empty list.
  void Reload(IRecyclingSource* source);
  // Call these when the source has one entry more or less: fills the visible cells again.
  void Added(int i);
  void Removed(int i);

  void SetCellTemplate(Ref<SceneObject> cell);
  void SetCellsPerLine(int count) { _cellsPerLine = count; }
  void SetSpacing(Vec2 spacing) { _spacing = spacing; }
  size_t CellCount() const { return _cells.size(); }

  void OnRectChanged() override;
  void OnDestroy() override { _source = nullptr; }

 protected:
  void OnScrolled() override { ShowCells(); }

 private:
  struct Cell {
    Ref<SceneObject> object;
    int shows;  // the index of the entry; -1: none
  };

  Axis Direction() const { return Scrolls(Axis::Y) ? Axis::Y : Axis::X; }
  int PerLine() const { return std::max(_cellsPerLine, 1); }
  Vec2 Pitch() const;
  float Scrolled() const;
  void Resize();
  void Refill();
  void ShowCells();
  void MakeCells(size_t count);
  void ClearAll();
  void Clear(Cell& cell);
  void Place(const SceneObject& cell, int i) const;

  Ref<SceneObject> _cellTemplate;
  int _cellsPerLine = 1;
  Vec2 _spacing;
  IRecyclingSource* _source = nullptr;
  int _count = 0;
  std::vector<Cell> _cells;  // entry i always uses the cell with the index i modulo their number
};

}  // namespace engine
