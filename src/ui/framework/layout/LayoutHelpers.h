#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/scene/EventList.h"
#include "engine/ui/Layout.h"

// Components that derive an object's size from others, in ways that the engine's layout doesn't offer.
namespace ui {

// Gives its object the size of the content and, if wanted, at least the size of the parent.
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

// Gives its own size to the objects above it, up to a root, whenever the size changes.
class ChangeSizeOfParent final : public engine::Component {
 public:
  ENGINE_TYPE(ChangeSizeOfParent)
  void OnRectChanged() override;

 private:
  bool _vertical = true;
  bool _horizontal = true;
  bool _changeParentLayoutElement = false;         // sets the least size of its own layout element instead
  engine::Ref<engine::RectTransform> _rootParent;  // the last parent to change; by default up to the canvas
};

// Raises an event when the size of its object has changed.
class OnRectTransformChangeExpose final : public engine::Component {
 public:
  ENGINE_TYPE(OnRectTransformChangeExpose)
  engine::EventList& OnRectTransformChange() { return _onRectTransformChange; }
  void OnRectChanged() override { _onRectTransformChange.Raise(); }

 private:
  engine::EventList _onRectTransformChange;
};

// A part of a screen that can be expanded from a least height to the height of its content.
class MinMaxLayoutController final : public engine::Component {
 public:
  ENGINE_TYPE(MinMaxLayoutController)

  void SetExpanded(bool expanded);
  // Does nothing if the height is right, unless `force` is true.
  void RecalculateSize(bool force);
  engine::EventList& OnLayoutUpdated() { return _onLayoutUpdated; }

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  float _minHeight = 0;
  engine::Ref<engine::LayoutElement> _layoutElement;
  engine::Ref<OnRectTransformChangeExpose> _watchFor;  // belongs on the content
  float _contentPadding = 0;
  bool _autoExpand = true;  // follows the height of the content; otherwise, only calls change the height
  engine::EventList _onLayoutUpdated;

  bool _expanded = true;
};

}  // namespace ui
