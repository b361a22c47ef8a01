#pragma once

#include "engine/scene/Component.h"
#include "engine/tasks/Task.h"
#include "engine/tween/Tween.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class RectTransform;
class ScrollView;
}  // namespace engine

namespace ui {

class ScrollViewRectMaskPaddingController;

struct ScrollToOptions {
  enum class ClampPosition : uint8_t { Start, Center, End };

  ClampPosition Position = ClampPosition::Start;  // the place in the viewport to which the element scrolls
  bool Animate = true;
  bool SkipIfInside = false;  // doesn't scroll if the element is entirely visible
  bool ClampToEnd = false;    // shows the end of an element that is larger than the viewport
  engine::Vec2 Padding;       // the free space before the element
};

// Scrolls the view on its object by code: to one of its elements, or back to its start. Only one movement runs at a
// time: the next one or the player's finger ends it.
class ScrollViewAutoScrollTo final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ScrollViewAutoScrollTo)

  // Whether the view returns to its start whenever it is enabled. The template sets how.
  void SetScrollByEnable(bool value) { _scrollByEnable = value; }
  void SetAnimationUsingByEnable(bool useAnimation) { _useAnimationByEnable = useAnimation; }

  // Returns to the start at once.
  void ResetScroll();
  bool IsInsideScroll(const engine::RectTransform& target) const;
  // Updates the layout first, so that elements can have been added just before.
  void ScrollTo(const engine::RectTransform& target, ScrollToOptions options);
  // Scrolls after that number of frames, and then of seconds. A new call replaces the one that is waiting. Does nothing
  // while the object is inactive.
  void ScrollToWithDelay(const engine::RectTransform& target, ScrollToOptions options, int frameDelay,
                         float secondsDelay);
  // Scrolls to this position of the content, as far as the content reaches.
  void ScrollToAnchoredPosition(engine::Vec2 value, bool animate);
  void ScrollToNormalizedPosition(engine::Vec2 value, bool animate);

  engine::PointerKinds Handles() const override { return engine::Pointer::Drag; }
  void OnPointer(engine::PointerKind, engine::PointerEvent&) override { _sequence.Kill(); }
  void OnEnable() override;

 private:
  engine::ScrollView& StopScroll();
  engine::Vec2 GetPositionAtScroll(const engine::RectTransform& target) const;  // the centre of the element
  engine::Task<> ScrollLater(engine::Ref<const engine::RectTransform> target, ScrollToOptions options, int frameDelay,
                             float secondsDelay);

  bool _scrollByEnable = true;
  bool _useAnimationByEnable = false;
  float _animationTime = 0.5f;  // seconds

  engine::Tween _sequence;
  engine::Task<> _delayed;
};

// Scrolls through the children of a container, one after the other.
class CycleThroughAutoScroll final : public engine::Component {
 public:
  ENGINE_TYPE(CycleThroughAutoScroll)
  void OnCreate() override { _nextScrollIn = _showTime; }
  void OnStart() override { ScrollToCurrent(); }
  void OnUpdate() override;

 private:
  std::vector<const engine::SceneObject*> Children() const;  // without the free elements of a list
  void ScrollToCurrent() const;

  engine::Ref<ScrollViewAutoScrollTo> _autoScroll;
  engine::Ref<engine::RectTransform> _containerRoot;
  float _showTime = 0.5f;  // seconds

  float _nextScrollIn = 0;
  size_t _currentIndex = 0;
};

}  // namespace ui
