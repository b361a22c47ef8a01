#pragma once

#include <algorithm>
#include <vector>

#include "engine/ui/ScrollView.h"

namespace engine {

// The list behind a RecyclingScrollView.
class IRecyclingSource {
 public:
  virtual ~IRecyclingSource() = default;
  virtual int Count() = 0;
  virtual void SetCell(SceneObject& cell, int i) = 0;
  // Comes before a cell is filled anew, and when it isn't shown any more.
  virtual void ClearCell(SceneObject& cell) = 0;
};

// A scroll view for long lists: has cells only for what is in view and one line more, and uses them again and again.
// Scrolls downwards, or to the right when it scrolls horizontally only; several cells a line make a grid. Cells are
// copies of a template, an inactive object of the same file or a prototype, and keep its size.
class RecyclingScrollView final : public ScrollView {
 public:
  ENGINE_TYPE(RecyclingScrollView)

  // Scrolls to the start and fills all cells from the source, which has to live until the next call; null shows
  // nothing.
  void Reload(IRecyclingSource* source);
  // The source has one more, or one less: fills the cells anew, where the list is.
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
    int shows;  // -1: nothing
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
  std::vector<Cell> _cells;  // the one for i is always the same: i modulo their number
};

}  // namespace engine
