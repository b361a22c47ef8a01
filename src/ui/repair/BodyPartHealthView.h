#pragma once

#include <functional>
#include <vector>

#include "engine/tween/Tween.h"
#include "items/model/BodyPartState.h"
#include "ui/framework/data/ItemTargets.h"
#include "ui/framework/style/HighlightingView.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/repair/AbstractHealthView.h"

namespace engine {
class CanvasGroup;
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

class AbstractProgressBarView;
class BodyPartStatusEffectElementView;
class BusyIndicatorView;
class InteractionProgressController;

// One part of the body, with its name and health. Shows whether the repair kit that the player drags or holds would
// help, and the progress of a repair.
class BodyPartHealthView final : public AbstractHealthView, public IHighlightingHandler {
 public:
  ENGINE_TYPE(BodyPartHealthView)

  void InjectFrom(engine::Scope& scope) override;
  void UpdateView() override;
  void SetVisible(bool value) override;
  // Sets the status of the part, which has marks, and decides whether a repair kit helps. Marks for jammed and leaking
  // parts stand in place of the numbers.
  void SetStatus(items::BodyPartStatus status);

  // Shows a repair that seems to take that number of seconds, or less for slight damage. The animation only ends after
  // StopFakeAnimation, which reports the end of the real repair. Calls back at once for an undamaged part.
  void PlayFakeAnimation(float time, std::function<void()> callback);
  void StopFakeAnimation();

  void DisableOverlayHighlighters() override {}
  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item&) override {}
  void DisableOutlineHighlighters() override;
  void UpdateOutlineHighlighters(items::Item& item) override;

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void UpdateStyle();
  void UpdateProgressBar();
  bool TryFinishFakeAnimation();

  int32_t _bodyPartId = 0;
  engine::Ref<engine::LocalizedText> _nameStringEvent;
  engine::Ref<AbstractProgressBarView> _progress;
  engine::Ref<engine::Label> _label;
  UiStyleGroupConfig<Status> _uiStyleGroupConfig;
  engine::Ref<InteractionProgressController> _repairProgressController;
  engine::Ref<engine::CanvasGroup> _repairProgressGroup;
  engine::Ref<HighlightingView> _highlightView;
  engine::Ref<BusyIndicatorView> _busyIndicator;

  std::vector<engine::Ref<BodyPartStatusEffectElementView>> _statusEffectElementViews;  // those below this view
  items::BodyPartStatus _status = items::BodyPartStatus::Normal;
  Status _lastStateUpdate = Status::Invalid;
  int32_t _lastHealthUpdate = -1;
  int32_t _lastMaxHealthUpdate = -1;

  bool _isFinishFakeAnimation = true;
  bool _isPlayFakeAnimation = false;  // the real repair is still running
  float _animationTime = 0;
  float _animationDuration = 0;
  std::function<void()> _finishAnimationCallback;
  engine::Tween _fakeAnimationSequence;
  engine::Tween _blinking;
};

}  // namespace ui
