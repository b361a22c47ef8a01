#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

// Sizes and places that follow from what is shown. Elements tell how large they would like to be, groups place their
// children accordingly, fitters size their own object. Whoever changes what a layout depends on marks it; marked ones
// are worked out once a frame, just before drawing:
//
//   (1) widths are measured, children first; (2) widths are set, parents first; (3), (4) the same for heights.

namespace engine {

// Canvas units; a negative one says nothing.
struct LayoutSizes {
  float min = -1;
  float preferred = -1;
  float flexible = -1;  // its share of the room that is left over
};

// For components that know how large their object should be.
class ILayoutElement {
 public:
  ENGINE_INTERFACE(ILayoutElement)

  // Called when all below the object are measured. When heights are, the widths are set already.
  virtual void Measure(Axis axis) { static_cast<void>(axis); }
  virtual LayoutSizes Sizes(Axis axis) const = 0;
  // Among the components of an object, the highest one that says anything about a size decides; of equals the larger
  // size counts.
  virtual int LayoutPriority() const { return 0; }
};

// For components that size their own object by what ElementSizes says.
class ILayoutFitter {
 public:
  ENGINE_INTERFACE(ILayoutFitter)
  virtual void FitSelf(Axis axis) = 0;
};

// For components that place, and perhaps size, the children of their object.
class ILayoutGroup {
 public:
  ENGINE_INTERFACE(ILayoutGroup)
  virtual void PlaceChildren(Axis axis) = 0;
};

// What the enabled components of an object say together: never negative, and preferred never below min.
LayoutSizes ElementSizes(const RectTransform& rect, Axis axis);

// What the object depends on has changed: works out the topmost group that it hangs on by an unbroken chain of groups.
void MarkLayout(const SceneObject& object);
// At once: the rectangle and all below it.
void RebuildNow(RectTransform& rect);
// At once: everything that is marked, and the sizes of all canvases.
void UpdateCanvasesNow();

enum class Alignment : uint8_t {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};
void Describe(TypeBuilder<Alignment>& t);
// Where that is along an axis: 0 left or bottom, 0.5, 1 right or top.
float AlignedAt(Alignment alignment, Axis axis);

struct LayoutPadding {
  ENGINE_RECORD(LayoutPadding)
  float left = 0, right = 0, top = 0, bottom = 0;

  float Sum(Axis axis) const { return axis == Axis::X ? left + right : top + bottom; }
  friend bool operator==(const LayoutPadding&, const LayoutPadding&) = default;
};

// Tells sizes, which win over those that the content of the object has.
class LayoutElement final : public Component, public ILayoutElement {
 public:
  ENGINE_TYPE(LayoutElement)

  // Negative: whatever the content says.
  float Min(Axis axis) const { return Along(_min, axis); }
  float Preferred(Axis axis) const { return Along(_preferred, axis); }
  float Flexible(Axis axis) const { return Along(_flexible, axis); }
  void SetMin(Axis axis, float size) { Set(_min, axis, size); }
  void SetPreferred(Axis axis, float size) { Set(_preferred, axis, size); }
  void SetFlexible(Axis axis, float share) { Set(_flexible, axis, share); }
  // Groups pass by: the object keeps its own place.
  bool IsIgnored() const { return _isIgnored; }
  void SetIgnored(bool ignored);

  LayoutSizes Sizes(Axis axis) const override;
  int LayoutPriority() const override { return 1; }

  void OnEnable() override { MarkLayout(Object()); }
  void OnDisable() override { MarkLayout(Object()); }
  void OnAnimated() override { MarkLayout(Object()); }

 private:
  void Set(Vec2& sizes, Axis axis, float value);

  Vec2 _min = {-1, -1};
  Vec2 _preferred = {-1, -1};
  Vec2 _flexible = {-1, -1};
  bool _isIgnored = false;
};

// Gives its object the size that the content has.
class ContentFitter final : public Component, public ILayoutFitter {
 public:
  ENGINE_TYPE(ContentFitter)
  enum class Fit : uint8_t { None, Min, Preferred };

  Fit GetFit(Axis axis) const { return axis == Axis::X ? _horizontal : _vertical; }
  void SetFit(Axis axis, Fit fit);

  void FitSelf(Axis axis) override;

  void OnEnable() override { MarkLayout(Object()); }
  void OnAnimated() override { MarkLayout(Object()); }

 private:
  Fit _horizontal = Fit::None;
  Fit _vertical = Fit::None;
};
void Describe(TypeBuilder<ContentFitter::Fit>& t);

// The common part of rows, columns and grids.
class LayoutGroup : public Component, public ILayoutElement, public ILayoutGroup {
 public:
  ENGINE_TYPE(LayoutGroup)

  const LayoutPadding& Padding() const { return _padding; }
  void SetPadding(const LayoutPadding& padding);
  // Of the children, where there is room left.
  Alignment ChildAlignment() const { return _alignment; }
  void SetChildAlignment(Alignment alignment);

  LayoutSizes Sizes(Axis axis) const override { return axis == Axis::X ? _width : _height; }

  void OnEnable() override { MarkLayout(Object()); }
  void OnDisable() override { MarkLayout(Object()); }
  void OnRectChanged() override;
  void OnChildrenChanged() override { MarkLayout(Object()); }
  void OnAnimated() override { MarkLayout(Object()); }

 protected:
  // Those that take part, in tree order.
  const std::vector<RectTransform*>& GatherChildren();
  const std::vector<RectTransform*>& Children() const { return _children; }
  void SetSizes(Axis axis, const LayoutSizes& sizes) { (axis == Axis::X ? _width : _height) = sizes; }
  // Without the padding.
  float Room(Axis axis) const;
  // Where children start, from the left or from the top, that fill so much of the room.
  float StartOf(Axis axis, float filled) const;

 private:
  LayoutPadding _padding;
  Alignment _alignment = Alignment::UpperLeft;
  LayoutSizes _width, _height;
  std::vector<RectTransform*> _children;  // good while a layout is worked out
};

// The children in a row from left to right, or in a column from the top down. Without room for all preferred sizes,
// each gets the same fraction of its way from min to preferred; what is left over goes to those that are flexible, else
// the alignment decides.
class LinearGroup : public LayoutGroup {
 public:
  ENGINE_TYPE(LinearGroup)

  float Spacing() const { return _spacing; }
  void SetSpacing(float spacing);
  // Whether the group sizes its children, too, or only places them.
  bool SizesChildren(Axis axis) const { return axis == Axis::X ? _sizesWidths : _sizesHeights; }
  void SetSizesChildren(Axis axis, bool sizes);

  void Measure(Axis axis) override;
  void PlaceChildren(Axis axis) override;

 protected:
  explicit LinearGroup(Axis direction) : _direction(direction) {}

 private:
  LayoutSizes ChildSizes(const RectTransform& child, Axis axis) const;
  void PlaceAlong(Axis axis);
  void PlaceAcross(Axis axis);

  Axis _direction;
  float _spacing = 0;
  bool _sizesWidths = true;
  bool _sizesHeights = true;
};

class RowGroup final : public LinearGroup {
 public:
  ENGINE_TYPE(RowGroup)
  RowGroup() : LinearGroup(Axis::X) {}
};

class ColumnGroup final : public LinearGroup {
 public:
  ENGINE_TYPE(ColumnGroup)
  ColumnGroup() : LinearGroup(Axis::Y) {}
};

// The children in cells of one size, row by row.
class GridGroup final : public LayoutGroup {
 public:
  ENGINE_TYPE(GridGroup)
  enum class Constraint : uint8_t { AsManyAsFit, FixedColumns, FixedRows };

  Vec2 CellSize() const { return _cellSize; }
  void SetCellSize(Vec2 size);
  Vec2 Spacing() const { return _spacing; }
  void SetSpacing(Vec2 spacing);
  Constraint GetConstraint() const { return _constraint; }
  // `count` is that of the columns or rows; else it has no meaning.
  void SetConstraint(Constraint constraint, int count = 1);
  int ConstraintCount() const { return _count; }
  // As it was placed last.
  int ColumnCount() const { return _columns; }

  void Measure(Axis axis) override;
  void PlaceChildren(Axis axis) override;

 private:
  int CountColumns() const;

  Vec2 _cellSize = {100, 100};
  Vec2 _spacing;
  Constraint _constraint = Constraint::AsManyAsFit;
  int _count = 2;
  int _columns = 1;
};
void Describe(TypeBuilder<GridGroup::Constraint>& t);

}  // namespace engine
