#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/scene/EventList.h"
#include "engine/ui/Layout.h"

// Sizes that follow from those of others, beyond what the engine's layout does by itself.
namespace ui {

// Gives its object the size that the content has, and if wanted at least that of the parent.
class ContentSizeFitterExtended final : public engine::Component, public engine::ILayoutFitter {
 public:
  ENGINE_TYPE(ContentSizeFitterExtended)
  enum class FitMode : uint8_t { Unconstrained, MinSize, PreferredSize, PreferredSizeButNotLessThanParent };

  FitMode HorizontalFit() const { return _horizontalFit; }
  FitMode VerticalFit() const { return _verticalFit; }
  void SetHorizontalFit(FitMode mode) { Set(_horizontalFit, mode); }
  void SetVerticalFit(FitMode mode) { Set(_verticalFit, mode); }

  void FitSelf(engine::Axis axis) override;
  void OnEnable() override { engine::MarkLayout(Object()); }
  void OnDisable() override { engine::MarkLayout(Object()); }
  void OnRectChanged() override;

 private:
  void Set(FitMode& fit, FitMode mode);

  FitMode _horizontalFit = FitMode::Unconstrained;
  FitMode _verticalFit = FitMode::Unconstrained;
};
void Describe(engine::TypeBuilder<ContentSizeFitterExtended::FitMode>& t);

// Gives the objects above it its own size whenever that changes, up to a root.
class ChangeSizeOfParent final : public engine::Component {
 public:
  ENGINE_TYPE(ChangeSizeOfParent)
  void OnRectChanged() override;

 private:
  bool _vertical = true;
  bool _horizontal = true;
  bool _changeParentLayoutElement = false;         // as the least size of its own layout element instead
  engine::Ref<engine::RectTransform> _rootParent;  // the last one; without it all up to the canvas are sized
};

// Tells others that the size of its object has changed.
class OnRectTransformChangeExpose final : public engine::Component {
 public:
  ENGINE_TYPE(OnRectTransformChangeExpose)
  engine::EventList& OnRectTransformChange() { return _onRectTransformChange; }
  void OnRectChanged() override { _onRectTransformChange.Raise(); }

 private:
  engine::EventList _onRectTransformChange;
};

// A part that can be expanded from a least height to that of its content.
class MinMaxLayoutController final : public engine::Component {
 public:
  ENGINE_TYPE(MinMaxLayoutController)

  void SetExpanded(bool expanded);
  // Does nothing while the height is right, unless it is forced.
  void RecalculateSize(bool force);
  engine::EventList& OnLayoutUpdated() { return _onLayoutUpdated; }

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  float _minHeight = 0;
  engine::Ref<engine::LayoutElement> _layoutElement;
  engine::Ref<OnRectTransformChangeExpose> _watchFor;  // on the content
  float _contentPadding = 0;
  bool _autoExpand = true;  // follows its content; else only what it is told
  engine::EventList _onLayoutUpdated;

  bool _expanded = true;
};

}  // namespace ui
