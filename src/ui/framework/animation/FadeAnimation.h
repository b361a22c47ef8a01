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

// Fades a part of a screen out and in again, so that the player doesn't see its content change. A described field of
// the component that changes the content, and ends with that component. Only one fade runs at a time: every operation
// that shows or hides the part drops the previous fade with its callback.
class FadeAnimation final {
 public:
  ENGINE_RECORD(FadeAnimation)

  FadeAnimation() = default;
  FadeAnimation(const FadeAnimation&) = delete;
  FadeAnimation& operator=(const FadeAnimation&) = delete;
  ~FadeAnimation() { Stop(); }

  bool CanAnimate() const;
  // The delay in seconds.
  float Delay() const { return _delay; }
  float FadeTime() const { return _fadeTime; }
  float AnimationTime() const { return _delay + _fadeTime; }

  // Calls `change` when the part is invisible; at once if there is no group. With `skipHideAnimation`, or if the part
  // is nearly invisible, it disappears at once instead of fading out.
  void Play(std::function<void()> change, bool skipHideAnimation = false);
  // Only fades in, beginning with an invisible part.
  void Play();
  // Stops the fade. The part keeps its current opacity.
  void Stop() { _tween.Kill(); }
  void ForceHide() { Force(0); }
  void ForceShow() { Force(1); }

  // Adds groups in other places, which get the same opacity as this one from the next change on.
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
