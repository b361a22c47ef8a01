#pragma once

#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"
#include "ui/fingers/FingerHintCanvas.h"

namespace engine {
class Animator;
class AnimatorController;
}  // namespace engine

namespace ui {

// The picture of a finger. Its animator has an integer "Type" and the triggers "StartDrag", "Drop", "Clicking" and
// "Reset".
class FingerHintView final : public BaseView {
 public:
  ENGINE_TYPE(FingerHintView)

  void PlayStartDragAndDrop() const { Play("StartDrag"); }
  void PlayEndDragAndDrop() const { Play("Drop"); }
  void PlayClicking() const { Play("Clicking"); }
  void PlayIdle() const { Play("Reset"); }

  // In the space of the topmost canvas.
  engine::Vec2 Position() const;
  void SetPosition(engine::Vec2 position) const;

  void OnCreate() override;

 private:
  void Play(std::string_view trigger) const;

  engine::Ref<engine::Animator> _animator;
  engine::AssetRef<engine::AnimatorController> _overrideController;  // replaces the animator's own; may be empty
  int32_t _type = 0;
};

// Drags from the first anchor to the second, again and again.
class FingerHintDragAndDropController final : public GenericController<FingerHintView>, public IFingerHintController {
 public:
  ENGINE_TYPE(FingerHintDragAndDropController)

  bool IsShown() const override { return IsVisible(); }
  void Show(bool value) override;
  void InitializeFrom(std::span<const FingerHintAnchorInfo> anchors) override;
  void ForceUpdate() override { Restart(); }
  void OnLateUpdate() override;

 private:
  void UpdatePositions();
  void Restart();
  engine::Task<> Play();

  float _pressTime = 1.4f;  // seconds, like all times
  float _moveTime = 1.6f;
  float _movePauseTime = 0.25f;
  float _dropTime = 1.1f;

  std::optional<FingerHintAnchorInfo> _origin;
  std::optional<FingerHintAnchorInfo> _target;
  engine::Vec2 _originPosition;
  engine::Vec2 _targetPosition;
  engine::Task<> _playing;
};

// Taps the first anchor.
class FingerHintShowAtPointController final : public GenericController<FingerHintView>, public IFingerHintController {
 public:
  ENGINE_TYPE(FingerHintShowAtPointController)

  bool IsShown() const override { return IsVisible(); }
  void Show(bool value) override;
  void InitializeFrom(std::span<const FingerHintAnchorInfo> anchors) override;
  void ForceUpdate() override;
  void OnLateUpdate() override { ForceUpdate(); }

 private:
  std::optional<FingerHintAnchorInfo> _anchor;
};

}  // namespace ui
