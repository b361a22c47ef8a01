/*
 * Shows a long list with few cells. ShowCells works out which entries are in view and gives entry
 * i to the cell i modulo the number of cells, so scrolling by one line refills only the cells of
 * the line that left. Reload, Added and Removed clear the cells, let Resize read the count and set
 * the content's length, and then fill the cells again. The index in each cell tells whether the
 * source has filled it, which keeps SetCell and ClearCell in pairs.
 */
#include "engine/ui/RecyclingScrollView.h"

#include "engine/scene/Template.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void RecyclingScrollView::Describe(TypeBuilder<RecyclingScrollView>& t) {
  t.Base<ScrollView>();
  t.Field("cellTemplate", &RecyclingScrollView::_cellTemplate);
  t.Field("cellsPerLine", &RecyclingScrollView::_cellsPerLine);
  t.Field("spacing", &RecyclingScrollView::_spacing);
}

void RecyclingScrollView::SetCellTemplate(Ref<SceneObject> cell) {
  _cellTemplate = cell;
}

// --- The list

void RecyclingScrollView::Reload(IRecyclingSource* source) {
  StopMovement();
  // Has to come before the source changes, because the former source clears the cells that it
  // filled.
  ClearAll();
  _source = source;
  Resize();
  SetNormalizedPosition({0, 1});
  // Moving the content leads here only if its bounds have changed, so the cells are filled
  // explicitly.
  ShowCells();
}

void RecyclingScrollView::Added(int) {
  Refill();
}
void RecyclingScrollView::Removed(int) {
  Refill();
}

void RecyclingScrollView::Refill() {
  ClearAll();
  Resize();
  ShowCells();
}

void RecyclingScrollView::ClearAll() {
  for (Cell& cell : _cells) Clear(cell);
}

void RecyclingScrollView::Clear(Cell& cell) {
  SceneObject* object = cell.object.Get();
  // Resets the index in any case, so that a second call doesn't reach the source.
  if (std::exchange(cell.shows, -1) >= 0 && object && _source) _source->ClearCell(*object);
}

// --- Cells

// Returns the distance from one cell to the next.
Vec2 RecyclingScrollView::Pitch() const {
  const SceneObject* cell = _cellTemplate.Get();
  const RectTransform* rect = cell ? RectTransform::Of(*cell) : nullptr;
  return (rect ? rect->Size() : Vec2()) + _spacing;
}

// Returns how far the view is from the content's start.
float RecyclingScrollView::Scrolled() const {
  const Rect content = ContentBounds(), view = Viewport().LocalRect();
  return Direction() == Axis::X ? view.x - content.x : content.Max().y - view.Max().y;
}

void RecyclingScrollView::Resize() {
  _count = _source ? std::max(_source->Count(), 0) : 0;
  const Axis axis = Direction();
  // Rounds up: 7 entries with 3 per line make 3 lines. With a pitch of 50 and a spacing of 10 they
  // are 140 long, as no spacing follows the last line.
  const int lines = (_count + PerLine() - 1) / PerLine();
  const float length = std::max(static_cast<float>(lines) * Along(Pitch(), axis) - Along(_spacing, axis), 0.0f);
  // The content stays where it is, as far as there is still something to see.
  const float most = std::max(length - Viewport().Size(axis), 0.0f);
  if (RectTransform* content = Content()) content->SetInset(axis, -std::clamp(Scrolled(), 0.0f, most), length);
}

void RecyclingScrollView::OnRectChanged() {
  ShowCells();
  // Cells that go on showing the same element follow the template, which may stretch with the view.
  for (const Cell& cell : _cells)
    if (const SceneObject* object = cell.object.Get(); object && cell.shows >= 0) Place(*object, cell.shows);
}

void RecyclingScrollView::ShowCells() {
  const Axis axis = Direction();
  const float pitch = Along(Pitch(), axis);
  if (!Content() || pitch <= 0) return;
  // One line more than fits, since lines can be cut off at both ends: a view of 100 with a pitch
  // of 40 gets 3 + 1 lines.
  const int lines = static_cast<int>(std::ceil(Viewport().Size(axis) / pitch)) + 1;
  MakeCells(static_cast<size_t>(std::min(lines * PerLine(), _count)));
  if (_cells.empty()) return;

  const int most = static_cast<int>(_cells.size());
  const int all = (_count + PerLine() - 1) / PerLine();
  // The window stops at the end of the list: with 10 lines and cells for 4, the first line is at
  // most 6.
  const int firstLine = std::clamp(static_cast<int>(Scrolled() / pitch), 0, std::max(all - most / PerLine(), 0));
  const int first = firstLine * PerLine();
  const int end = std::min(first + most, _count);
  for (Cell& cell : _cells) {
    if (cell.shows < first || cell.shows >= end) Clear(cell);
    // Cells are left over only when the window has fewer entries than there are cells; those
    // without an entry are hidden.
    if (SceneObject* object = cell.object.Get(); object && end - first < most) object->SetActive(cell.shows >= 0);
  }
  for (int i = first; i < end; ++i) {
    Cell& cell = _cells[static_cast<size_t>(i % most)];
    SceneObject* object = cell.object.Get();
    if (!object || cell.shows == i) continue;
    Clear(cell);
    cell.shows = i;
    Place(*object, i);
    object->SetActive(true);
    if (_source) _source->SetCell(*object, i);
  }
}

// Only adds cells, never removes any. A new number changes which cell an entry uses: entry 5 is in
// cell 1 of 4, but in cell 5 of 6.
void RecyclingScrollView::MakeCells(size_t count) {
  const SceneObject* original = _cellTemplate.Get();
  if (count <= _cells.size() || !original) return;
  ClearAll();  // the cells will show other indices
  while (_cells.size() < count) _cells.push_back({Instantiate(*original, &Content()->Object()), -1});
}

void RecyclingScrollView::Place(const SceneObject& cell, int i) const {
  RectTransform* rect = RectTransform::Of(cell);
  if (!rect) return;
  const Axis along = Direction(), across = along == Axis::X ? Axis::Y : Axis::X;
  const Vec2 pitch = Pitch(), size = pitch - _spacing;
  rect->SetInset(along, static_cast<float>(i / PerLine()) * Along(pitch, along), Along(size, along));
  rect->SetInset(across, static_cast<float>(i % PerLine()) * Along(pitch, across), Along(size, across));
}

}  // namespace engine
