#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

// Sizes and positions that depend on the content. Elements report the sizes that they need, groups place their children
// accordingly, and fitters set the size of their own object. Code that changes a value on which a layout depends has to
// call MarkLayout; marked layouts are updated once a frame, just before drawing:
//
// (1) widths are measured, children first; (2) widths are set, parents first; (3) and (4) do the same for heights.

namespace engine {

// In canvas units. A negative value means that the element doesn't specify the size.
struct LayoutSizes {
  float min = -1;
  float preferred = -1;
  float flexible = -1;  // the element's share of the remaining space
};

// For components that know the size that their object needs.
class ILayoutElement {
 public:
  ENGINE_INTERFACE(ILayoutElement)

  // Called when all objects below are measured. When heights are measured, the widths are already set.
  virtual void Measure(Axis axis) { static_cast<void>(axis); }
  virtual LayoutSizes Sizes(Axis axis) const = 0;
  // If several components of an object specify a size, the one with the highest priority is used; for equal priorities
  // the larger size.
  virtual int LayoutPriority() const { return 0; }
};

// For components that set the size of their own object to ElementSizes.
class ILayoutFitter {
 public:
  ENGINE_INTERFACE(ILayoutFitter)
  virtual void FitSelf(Axis axis) = 0;
};

// For components that place the children of their object, and may set the children's sizes.
class ILayoutGroup {
 public:
  ENGINE_INTERFACE(ILayoutGroup)
  virtual void PlaceChildren(Axis axis) = 0;
};

// The combined sizes of an object's enabled components: never negative, and `preferred` is at least `min`.
LayoutSizes ElementSizes(const RectTransform& rect, Axis axis);

// Call it after changes that affect the object's layout: marks the topmost of the adjacent groups above the object.
void MarkLayout(const SceneObject& object);
// Updates the layout of the rectangle and of all objects below at once.
void RebuildNow(RectTransform& rect);
// Updates all marked layouts and the sizes of all canvases at once.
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
// The position along an axis: 0 for left or bottom, 0.5 for the middle, 1 for right or top.
float AlignedAt(Alignment alignment, Axis axis);

struct LayoutPadding {
  ENGINE_RECORD(LayoutPadding)
  float left = 0, right = 0, top = 0, bottom = 0;

  float Sum(Axis axis) const { return axis == Axis::X ? left + right : top + bottom; }
  friend bool operator==(const LayoutPadding&, const LayoutPadding&) = default;
};

// Specifies sizes that replace those of the object's content.
class LayoutElement final : public Component, public ILayoutElement {
 public:
  ENGINE_TYPE(LayoutElement)

  // Negative: the size of the content is used.
  float Min(Axis axis) const { return Along(_min, axis); }
  float Preferred(Axis axis) const { return Along(_preferred, axis); }
  float Flexible(Axis axis) const { return Along(_flexible, axis); }
  void SetMin(Axis axis, float size) { Set(_min, axis, size); }
  void SetPreferred(Axis axis, float size) { Set(_preferred, axis, size); }
  void SetFlexible(Axis axis, float share) { Set(_flexible, axis, share); }
  // Whether groups ignore the object, which then keeps its own position.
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

// Sets the size of its object to that of the content.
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

// The base of rows, columns and grids.
class LayoutGroup : public Component, public ILayoutElement, public ILayoutGroup {
 public:
  ENGINE_TYPE(LayoutGroup)

  const LayoutPadding& Padding() const { return _padding; }
  void SetPadding(const LayoutPadding& padding);
  // The position of the children when there is more space than they need.
  Alignment ChildAlignment() const { return _alignment; }
  void SetChildAlignment(Alignment alignment);

  LayoutSizes Sizes(Axis axis) const override { return axis == Axis::X ? _width : _height; }

  void OnEnable() override { MarkLayout(Object()); }
  void OnDisable() override { MarkLayout(Object()); }
  void OnRectChanged() override;
  void OnChildrenChanged() override { MarkLayout(Object()); }
  void OnAnimated() override { MarkLayout(Object()); }

 protected:
  // The children that take part in the layout, in the order of the tree.
  const std::vector<RectTransform*>& GatherChildren();
  const std::vector<RectTransform*>& Children() const { return _children; }
  void SetSizes(Axis axis, const LayoutSizes& sizes) { (axis == Axis::X ? _width : _height) = sizes; }
  // The size without the padding.
  float Room(Axis axis) const;
  // The start position for children that fill that length, from the left or from the top.
  float StartOf(Axis axis, float filled) const;

 private:
  LayoutPadding _padding;
  Alignment _alignment = Alignment::UpperLeft;
  LayoutSizes _width, _height;
  std::vector<RectTransform*> _children;  // only valid while a layout is being updated
};

// Places the children in a row from left to right, or in a column from top to bottom. If there isn't enough space for
// the preferred sizes, all children shrink by the same fraction between preferred and min; additional space is given to
// flexible children, or is distributed by the alignment.
class LinearGroup : public LayoutGroup {
 public:
  ENGINE_TYPE(LinearGroup)

  float Spacing() const { return _spacing; }
  void SetSpacing(float spacing);
  // Whether the group also sets the sizes of its children.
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

// Places the children in cells of equal size, row by row.
class GridGroup final : public LayoutGroup {
 public:
  ENGINE_TYPE(GridGroup)
  enum class Constraint : uint8_t { AsManyAsFit, FixedColumns, FixedRows };

  Vec2 CellSize() const { return _cellSize; }
  void SetCellSize(Vec2 size);
  Vec2 Spacing() const { return _spacing; }
  void SetSpacing(Vec2 spacing);
  Constraint GetConstraint() const { return _constraint; }
  // `count` is the number of columns or rows; ignored without a constraint.
  void SetConstraint(Constraint constraint, int count = 1);
  int ConstraintCount() const { return _count; }
  // The number of columns in the last layout.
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
