#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/tween/Tween.h"

namespace engine {
class CanvasGroup;
}

namespace ui {

// Fades a part of a screen out and in again, so that its content changes unseen. A described field of whoever changes
// it, with whom it ends. One fade runs at a time: every operation that shows or hides drops the former one, with its
// call.
class FadeAnimation final {
 public:
  ENGINE_RECORD(FadeAnimation)

  FadeAnimation() = default;
  FadeAnimation(const FadeAnimation&) = delete;
  FadeAnimation& operator=(const FadeAnimation&) = delete;
  ~FadeAnimation() { Stop(); }

  bool CanAnimate() const;
  // Seconds.
  float Delay() const { return _delay; }
  float FadeTime() const { return _fadeTime; }
  float AnimationTime() const { return _delay + _fadeTime; }

  // Calls when nothing is to be seen: at once without a group. What is nearly invisible, or to be skipped, isn't faded
  // out but gone at once.
  void Play(std::function<void()> change, bool skipHideAnimation = false);
  // Only fades in, from nothing.
  void Play();
  // The part stays as it is now.
  void Stop() { _tween.Kill(); }
  void ForceHide() { Force(0); }
  void ForceShow() { Force(1); }

  // Groups elsewhere that are as visible as this one, from the next change on.
  void AddNestedCanvasGroups(std::span<engine::CanvasGroup* const> groups);
  void ClearNestedCanvasGroups() { _nestedCanvasGroups.clear(); }

 private:
  void Force(float alpha);
  void SetAlpha(float alpha) const;
  engine::Tween Fade(float alpha, engine::Ease ease) const;

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  float _delay = 0;
  float _fadeTime = 0.3f;
  engine::Ease _hideEase = engine::Ease::OutSine;
  engine::Ease _showEase = engine::Ease::InQuart;
  float _minValueAlphaForScripHideAnimation = 0.05f;
  std::vector<engine::Ref<engine::CanvasGroup>> _nestedCanvasGroups;
  engine::Tween _tween;
};

}  // namespace ui
