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

  ClampPosition Position = ClampPosition::Start;  // of the viewport, where the element ends up
  bool Animate = true;
  bool SkipIfInside = false;  // what can be seen whole stays where it is
  bool ClampToEnd = false;    // of an element that is larger than the viewport the end is shown
  engine::Vec2 Padding;       // is left free before the element
};

// Scrolls the view on its object by itself: to one of its elements, or back to its start. One way at a time: the next
// one and the player's finger end it.
class ScrollViewAutoScrollTo final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ScrollViewAutoScrollTo)

  // Whether it returns to its start whenever it is enabled, and how.
  void SetScrollByEnable(bool value) { _scrollByEnable = value; }
  void SetAnimationUsingByEnable(bool useAnimation) { _useAnimationByEnable = useAnimation; }

  // To the start, at once.
  void ResetScroll();
  bool IsInsideScroll(const engine::RectTransform& target) const;
  // Brings the layout up to date first, so that elements can have been added just before.
  void ScrollTo(const engine::RectTransform& target, ScrollToOptions options);
  // After so many frames, and then so many seconds. Only the last one that waits counts; none does while the object is
  // inactive.
  void ScrollToWithDelay(const engine::RectTransform& target, ScrollToOptions options, int frameDelay,
                         float secondsDelay);
  // The position of the content, as far as there is more to see.
  void ScrollToAnchoredPosition(engine::Vec2 value, bool animate);
  void ScrollToNormalizedPosition(engine::Vec2 value, bool animate);

  engine::PointerKinds Handles() const override { return engine::Pointer::Drag; }
  void OnPointer(engine::PointerKind, engine::PointerEvent&) override { _sequence.Kill(); }
  void OnEnable() override;

 private:
  engine::ScrollView& StopScroll();
  engine::Vec2 GetPositionAtScroll(const engine::RectTransform& target) const;  // its centre
  engine::Task<> ScrollLater(engine::Ref<const engine::RectTransform> target, ScrollToOptions options, int frameDelay,
                             float secondsDelay);

  bool _scrollByEnable = true;
  bool _useAnimationByEnable = false;
  float _animationTime = 0.5f;  // seconds

  engine::Tween _sequence;
  engine::Task<> _delayed;
};

// Shows the children of a container one after the other.
class CycleThroughAutoScroll final : public engine::Component {
 public:
  ENGINE_TYPE(CycleThroughAutoScroll)
  void OnCreate() override { _nextScrollIn = _showTime; }
  void OnStart() override { ScrollToCurrent(); }
  void OnUpdate() override;

 private:
  std::vector<const engine::SceneObject*> Children() const;  // without those that a list keeps for later
  void ScrollToCurrent() const;

  engine::Ref<ScrollViewAutoScrollTo> _autoScroll;
  engine::Ref<engine::RectTransform> _containerRoot;
  float _showTime = 0.5f;  // seconds

  float _nextScrollIn = 0;
  size_t _currentIndex = 0;
};

}  // namespace ui
