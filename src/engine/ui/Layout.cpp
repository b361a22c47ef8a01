/*
 * Computes the sizes that objects need and places children in rows, columns and grids. Setters and
 * component events only call MarkLayout; the work happens when the queue of UiHost runs. For an
 * axis, a group's Measure combines the sizes of its children and stores the result, and
 * PlaceChildren later divides the actual space by it. Widths have to be finished before heights,
 * because the height of a wrapped text or a grid depends on the width. The list of children
 * gathered while measuring is used again for placing, so the tree must not change in between.
 */
#include "engine/ui/Layout.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/LayoutQueue.h"
#include "engine/ui/UiHost.h"

namespace engine {

LayoutSizes ElementSizes(const RectTransform& rect, Axis axis) {
  LayoutSizes sizes;
  // Lower than usual priorities, so the first size that is specified gets taken.
  std::array priorities = {INT_MIN, INT_MIN, INT_MIN};
  for (const auto& component : rect.Object().Components()) {
    const auto* element = As<const ILayoutElement>(component.get());
    if (!element || !component->IsEnabled()) continue;
    const int priority = element->LayoutPriority();
    const LayoutSizes own = element->Sizes(axis);
    // Decides for min, preferred and flexible separately. If a LayoutElement with priority 1 only
    // sets preferred = 200 and a label with priority 0 reports min = 0 and preferred = 120, the
    // result is min = 0 and preferred = 200, in either order of the components.
    const auto take = [&](float LayoutSizes::*size, int& known) {
      // An unspecified size must not raise the known priority, or it would hide the sizes of other
      // components.
      if (own.*size < 0 || priority < known) return;
      sizes.*size = priority > known ? own.*size : std::max(sizes.*size, own.*size);
      known = priority;
    };
    take(&LayoutSizes::min, priorities[0]);
    take(&LayoutSizes::preferred, priorities[1]);
    take(&LayoutSizes::flexible, priorities[2]);
  }
  // Unspecified sizes end as 0. Min comes first, because preferred is then raised to it: 50 and 30
  // become 50 and 50.
  sizes.min = std::max(sizes.min, 0.0f);
  sizes.preferred = std::max(sizes.preferred, sizes.min);
  sizes.flexible = std::max(sizes.flexible, 0.0f);
  return sizes;
}

void MarkLayout(const SceneObject& object) {
  // Without a host there is no queue, and the call does nothing.
  if (UiHost* host = UiHost::Find()) host->Layouts().Mark(object);
}

void RebuildNow(RectTransform& rect) {
  UiHost::Current().Layouts().Rebuild(rect);
}

void UpdateCanvasesNow() {
  UiHost::Current().UpdateCanvases();
}

void Describe(TypeBuilder<Alignment>& t) {
  t.Value("UpperLeft", Alignment::UpperLeft).Value("UpperCenter", Alignment::UpperCenter);
  t.Value("UpperRight", Alignment::UpperRight).Value("MiddleLeft", Alignment::MiddleLeft);
  t.Value("MiddleCenter", Alignment::MiddleCenter).Value("MiddleRight", Alignment::MiddleRight);
  t.Value("LowerLeft", Alignment::LowerLeft).Value("LowerCenter", Alignment::LowerCenter);
  t.Value("LowerRight", Alignment::LowerRight);
}

float AlignedAt(Alignment alignment, Axis axis) {
  const int place = static_cast<int>(alignment);
  // Relies on the order of the enumerators: three per row, from the upper row down. MiddleRight is
  // 5, so x = (5 % 3) / 2 = 1 and y = 1 - (5 / 3) / 2 = 0.5, with whole-number division for the
  // row.
  return axis == Axis::X ? static_cast<float>(place % 3) / 2 : 1 - static_cast<float>(place / 3) / 2;
}

void LayoutPadding::Describe(TypeBuilder<LayoutPadding>& t) {
  t.Field("left", &LayoutPadding::left);
  t.Field("right", &LayoutPadding::right);
  t.Field("top", &LayoutPadding::top);
  t.Field("bottom", &LayoutPadding::bottom);
}

// --- Single objects

void LayoutElement::Describe(TypeBuilder<LayoutElement>& t) {
  t.Base<Component>().Implements<ILayoutElement>();
  t.Field("min", &LayoutElement::_min);
  t.Field("preferred", &LayoutElement::_preferred);
  t.Field("flexible", &LayoutElement::_flexible);
  t.Field("ignored", &LayoutElement::_isIgnored);
}

void LayoutElement::Set(Vec2& sizes, Axis axis, float value) {
  // `sizes` is one of the component's own vectors, so the exchange changes the field itself.
  if (std::exchange(Along(sizes, axis), value) != value) MarkLayout(Object());
}
void LayoutElement::SetIgnored(bool ignored) {
  if (std::exchange(_isIgnored, ignored) != ignored) MarkLayout(Object());
}

LayoutSizes LayoutElement::Sizes(Axis axis) const {
  // Negative values are passed on as they are; ElementSizes then falls back to other components.
  return {Along(_min, axis), Along(_preferred, axis), Along(_flexible, axis)};
}

void Describe(TypeBuilder<ContentFitter::Fit>& t) {
  t.Value("None", ContentFitter::Fit::None).Value("Min", ContentFitter::Fit::Min);
  t.Value("Preferred", ContentFitter::Fit::Preferred);
}

void ContentFitter::Describe(TypeBuilder<ContentFitter>& t) {
  t.Base<Component>().Implements<ILayoutFitter>();
  t.Field("horizontal", &ContentFitter::_horizontal);
  t.Field("vertical", &ContentFitter::_vertical);
}

void ContentFitter::SetFit(Axis axis, Fit fit) {
  if (std::exchange(axis == Axis::X ? _horizontal : _vertical, fit) != fit) MarkLayout(Object());
}

// The content must already be measured along this axis, since ElementSizes reads the stored sizes
// of a group on the same object.
void ContentFitter::FitSelf(Axis axis) {
  RectTransform* rect = RectTransform::Of(Object());
  if (!rect || GetFit(axis) == Fit::None) return;
  const LayoutSizes sizes = ElementSizes(*rect, axis);
  rect->SetSize(axis, GetFit(axis) == Fit::Min ? sizes.min : sizes.preferred);
}

// --- Groups

void LayoutGroup::Describe(TypeBuilder<LayoutGroup>& t) {
  t.Base<Component>().Implements<ILayoutElement>().Implements<ILayoutGroup>();
  t.Mark(Requires::kSiblings, {&RectTransform::StaticType()});
  t.Field("padding", &LayoutGroup::_padding);
  t.Field("alignment", &LayoutGroup::_alignment);
}

void LayoutGroup::SetPadding(const LayoutPadding& padding) {
  if (std::exchange(_padding, padding) != padding) MarkLayout(Object());
}
void LayoutGroup::SetChildAlignment(Alignment alignment) {
  if (std::exchange(_alignment, alignment) != alignment) MarkLayout(Object());
}

void LayoutGroup::OnRectChanged() {
  const UiHost* host = UiHost::Find();
  // During a rebuild, the layout itself changes rectangles; marking them again would request
  // another update for its own work.
  if (host && !host->Layouts().IsRebuilding()) MarkLayout(Object());
}

const std::vector<RectTransform*>& LayoutGroup::GatherChildren() {
  _children.clear();
  for (size_t i = 0; i < Object().ChildCount(); ++i) {
    const SceneObject& child = Object().Child(i);
    RectTransform* rect = RectTransform::Of(child);
    // Inactive children take no space and leave no gap.
    if (!rect || !child.IsActiveSelf()) continue;
    const auto* element = child.Find<LayoutElement>();
    // The ignored flag only counts while its LayoutElement is enabled.
    if (!element || !element->IsEnabled() || !element->IsIgnored()) _children.push_back(rect);
  }
  return _children;
}

float LayoutGroup::Room(Axis axis) const {
  // The cast relies on the RectTransform that Describe requires. The result is negative when the
  // padding is larger than the rectangle.
  return static_cast<const RectTransform&>(GetTransform()).Size(axis) - _padding.Sum(axis);
}

// Vertical positions count from the top, but AlignedAt gives 1 there, so the factor is reversed.
// With a height of 100, paddings of 10 and children filling 40, the start is 10 for upper, 30 for
// middle and 50 for lower alignment.
float LayoutGroup::StartOf(Axis axis, float filled) const {
  const float aligned = AlignedAt(_alignment, axis);
  return axis == Axis::X ? _padding.left + (Room(axis) - filled) * aligned
                         : _padding.top + (Room(axis) - filled) * (1 - aligned);
}

void LinearGroup::Describe(TypeBuilder<LinearGroup>& t) {
  t.Base<LayoutGroup>();
  t.Field("spacing", &LinearGroup::_spacing);
  t.Field("sizesWidths", &LinearGroup::_sizesWidths);
  t.Field("sizesHeights", &LinearGroup::_sizesHeights);
}
void RowGroup::Describe(TypeBuilder<RowGroup>& t) {
  t.Base<LinearGroup>();
}
void ColumnGroup::Describe(TypeBuilder<ColumnGroup>& t) {
  t.Base<LinearGroup>();
}

void LinearGroup::SetSpacing(float spacing) {
  if (std::exchange(_spacing, spacing) != spacing) MarkLayout(Object());
}
void LinearGroup::SetSizesChildren(Axis axis, bool sizes) {
  if (std::exchange(axis == Axis::X ? _sizesWidths : _sizesHeights, sizes) != sizes) MarkLayout(Object());
}

LayoutSizes LinearGroup::ChildSizes(const RectTransform& child, Axis axis) const {
  // If the group doesn't size its children, the present size serves as both min and preferred, so
  // PlaceAlong can neither shrink nor stretch the child.
  return SizesChildren(axis) ? ElementSizes(child, axis) : LayoutSizes{child.Size(axis), child.Size(axis), 0};
}

// Adds the sizes up along the direction, and takes the largest across it. Must run for widths
// first, as only that pass gathers the children. In a row, widths of 100 and 50 with a spacing of
// 10 and paddings of 5 give 170.
void LinearGroup::Measure(Axis axis) {
  LayoutSizes all = {0, 0, 0};
  const std::vector<RectTransform*>& children = axis == Axis::X ? GatherChildren() : Children();  // widths come first
  for (const RectTransform* child : children) {
    const LayoutSizes sizes = ChildSizes(*child, axis);
    if (axis == _direction) {
      all = {all.min + sizes.min, all.preferred + sizes.preferred, all.flexible + sizes.flexible};
    } else {
      all = {std::max(all.min, sizes.min), std::max(all.preferred, sizes.preferred),
             std::max(all.flexible, sizes.flexible)};
    }
  }
  // The test for empty is necessary: the size is unsigned, and 0 - 1 would wrap around to a huge
  // number.
  const float gaps = axis == _direction && !children.empty() ? _spacing * static_cast<float>(children.size() - 1) : 0;
  const float extra = gaps + Padding().Sum(axis);
  // Flexible is a share and not a length, so gaps and padding aren't added to it.
  SetSizes(axis, {all.min + extra, all.preferred + extra, all.flexible});
}

void LinearGroup::PlaceChildren(Axis axis) {
  if (axis == _direction) {
    PlaceAlong(axis);
  } else {
    PlaceAcross(axis);
  }
}

void LinearGroup::PlaceAlong(Axis axis) {
  const LayoutSizes all = Sizes(axis);
  // The full size with padding, because the measured sizes contain padding and gaps too.
  const float size = Room(axis) + Padding().Sum(axis);
  const float way = all.preferred - all.min;
  // How far the children get from min to preferred: with min = 100, preferred = 300 and a size of
  // 200, each gets half of its own difference. Below min the part is 0, and the children overflow
  // at the far end.
  const float part = way > 0 ? std::clamp((size - all.min) / way, 0.0f, 1.0f) : 1;
  const float surplus = std::max(size - all.preferred, 0.0f);
  // Space per unit of flexible: a surplus of 60 and a sum of 3 give 20, so a child with flexible =
  // 2 grows by 40.
  const float share = all.flexible > 0 ? surplus / all.flexible : 0;
  // The length that children and gaps fill if none is flexible. Flexible children use up the whole
  // room, so alignment has nothing left to distribute.
  const float start = std::min(size, all.preferred) - Padding().Sum(axis);
  float place = StartOf(axis, all.flexible > 0 ? Room(axis) : start);
  for (RectTransform* child : Children()) {
    const LayoutSizes sizes = ChildSizes(*child, axis);
    const float length = sizes.min + (sizes.preferred - sizes.min) * part + sizes.flexible * share;
    child->SetInset(axis, place, length);
    place += length + _spacing;
  }
}

// Children don't compete for space in this direction, so each is sized and aligned alone.
void LinearGroup::PlaceAcross(Axis axis) {
  const float room = Room(axis);
  for (RectTransform* child : Children()) {
    const LayoutSizes sizes = ChildSizes(*child, axis);
    const float wanted = sizes.flexible > 0 ? room : std::min(sizes.preferred, room);
    // Min wins over the room: a child with min = 120 in a room of 100 keeps 120 and sticks out, on
    // both sides if it is centred.
    const float length = std::max(wanted, sizes.min);
    child->SetInset(axis, StartOf(axis, length), length);
  }
}

// --- Grids

void Describe(TypeBuilder<GridGroup::Constraint>& t) {
  t.Value("AsManyAsFit", GridGroup::Constraint::AsManyAsFit);
  t.Value("FixedColumns", GridGroup::Constraint::FixedColumns);
  t.Value("FixedRows", GridGroup::Constraint::FixedRows);
}

void GridGroup::Describe(TypeBuilder<GridGroup>& t) {
  t.Base<LayoutGroup>();
  t.Field("cellSize", &GridGroup::_cellSize);
  t.Field("spacing", &GridGroup::_spacing);
  t.Field("constraint", &GridGroup::_constraint);
  t.Field("count", &GridGroup::_count);
}

void GridGroup::SetCellSize(Vec2 size) {
  if (std::exchange(_cellSize, size) != size) MarkLayout(Object());
}
void GridGroup::SetSpacing(Vec2 spacing) {
  if (std::exchange(_spacing, spacing) != spacing) MarkLayout(Object());
}
void GridGroup::SetConstraint(Constraint constraint, int count) {
  if (constraint == _constraint && count == _count) return;
  _constraint = constraint;
  _count = count;
  MarkLayout(Object());
}

namespace {

int Lines(int cells, int perLine) {
  // Rounds up, so a partly filled line counts: 7 cells with 3 per line need 3 lines, and no cells
  // need none. `perLine` must be at least 1.
  return (cells + perLine - 1) / perLine;
}

}  // namespace

// Returns the number of columns for the present width.
int GridGroup::CountColumns() const {
  const int cells = static_cast<int>(Children().size());
  // Prevents a division by zero in Lines for a count of 0.
  const int count = std::max(_count, 1);
  if (_constraint == Constraint::FixedColumns) return count;
  if (_constraint == Constraint::FixedRows) return std::max(Lines(cells, count), 1);
  // The last column has no gap after it, so one spacing is added to the room: cells of 100 with a
  // spacing of 10 fit three times into 320, as 330 / 110 = 3.
  const float pitch = _cellSize.x + _spacing.x;
  // A hair more room, so that rounding doesn't cost a column.
  const float fitting = pitch > 0 ? (Room(Axis::X) + _spacing.x + 0.001f) / pitch : 1;
  // Clamped before the conversion, because a float beyond the range of int has no defined result.
  // More columns than cells would shift the alignment.
  return static_cast<int>(std::clamp(fitting, 1.0f, static_cast<float>(std::max(cells, 1))));
}

void GridGroup::Measure(Axis axis) {
  // Gathers for both axes, unlike LinearGroup.
  const int cells = static_cast<int>(GatherChildren().size());
  const auto length = [&](int count) {
    return Padding().Sum(axis) + static_cast<float>(count) * Along(_cellSize, axis) +
           static_cast<float>(std::max(count - 1, 0)) * Along(_spacing, axis);
  };
  if (axis == Axis::Y) {
    // CountColumns reads the width, which has to be set by now.
    const float height = length(Lines(cells, CountColumns()));
    return SetSizes(axis, {height, height, -1});
  }
  if (_constraint == Constraint::AsManyAsFit) {
    // The width isn't known yet, so a roughly square grid is preferred, with one column as the
    // minimum: 7 cells ask for 3 columns.
    const int square = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(cells))));
    return SetSizes(axis, {length(std::min(cells, 1)), length(square), -1});
  }
  // With fixed columns or rows, the count doesn't depend on the width, so it can be used before
  // the width is set.
  const float width = length(CountColumns());
  SetSizes(axis, {width, width, -1});
}

void GridGroup::PlaceChildren(Axis axis) {
  _columns = CountColumns();
  const int cells = static_cast<int>(Children().size());
  // Only occupied columns are aligned: 2 cells with 5 fixed columns form a block of 2.
  const int count = axis == Axis::X ? std::min(_columns, std::max(cells, 1)) : Lines(cells, _columns);
  const float size = Along(_cellSize, axis);
  const float pitch = size + Along(_spacing, axis);
  // The pitch includes a gap after the last cell, which is taken off again.
  const float start = StartOf(axis, static_cast<float>(count) * pitch - Along(_spacing, axis));
  for (int i = 0; i < cells; ++i) {
    // With 3 columns, cell 4 lies in column 4 % 3 = 1 and row 4 / 3 = 1, counted from 0.
    const int line = axis == Axis::X ? i % _columns : i / _columns;
    Children()[static_cast<size_t>(i)]->SetInset(axis, start + static_cast<float>(line) * pitch, size);
  }
}

}  // namespace engine
