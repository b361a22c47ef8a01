/*
 * Displays one body part: name, numbers, bar, style and status marks, plus a progress animation
 * for repairs. UpdateView compares the current values with those last shown and writes only
 * differences. The animation has two conditions for its end, the time running out and
 * StopFakeAnimation being called; OnUpdate and StopFakeAnimation both go through
 * TryFinishFakeAnimation, which checks them and runs the callback. Ticking is on only while an
 * animation is pending. Dragging a repair kit changes the outline and dims marks, without altering
 * the stored status.
 */
#include "ui/repair/BodyPartHealthView.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "items/components/RepairComponents.h"
#include "items/model/Item.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/framework/ProgressBars.h"
#include "ui/framework/animation/BusyIndicatorView.h"
#include "ui/repair/StatusEffectViews.h"

namespace ui {

using Highlighting = HighlightingView::Highlighting;

void BodyPartHealthView::Describe(engine::TypeBuilder<BodyPartHealthView>& t) {
  t.Base<AbstractHealthView>().Implements<IHighlightingHandler>().Mark(engine::Steps::kUpdate);
  t.Field("_bodyPartId", &BodyPartHealthView::_bodyPartId);
  t.Field("_nameStringEvent", &BodyPartHealthView::_nameStringEvent);
  t.Field("_progress", &BodyPartHealthView::_progress);
  t.Field("_label", &BodyPartHealthView::_label);
  t.Field("_uiStyleGroupConfig", &BodyPartHealthView::_uiStyleGroupConfig);
  t.Field("_repairProgressController", &BodyPartHealthView::_repairProgressController);
  t.Field("_repairProgressGroup", &BodyPartHealthView::_repairProgressGroup);
  t.Field("_highlightView", &BodyPartHealthView::_highlightView);
  t.Field("_busyIndicator", &BodyPartHealthView::_busyIndicator);
}

// The base class has to run too: it fetches the thresholds, without which the status stays
// Invalid.
void BodyPartHealthView::InjectFrom(engine::Scope& scope) {
  AbstractHealthView::InjectFrom(scope);
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
}

void BodyPartHealthView::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_progress, "_progress", Object().Name());
  core::CheckUtils::ReferenceExistOrThrow(_label, "_label", Object().Name());
  if (const auto* constants = battle::LocalizationConstantsAsset::Instance())
    _nameStringEvent->SetString(constants->GetBodyPartName(_bodyPartId));
  for (auto* mark : Object().FindAllBelow<BodyPartStatusEffectElementView>()) {
    mark->SetBodyPartId(_bodyPartId);
    _statusEffectElementViews.emplace_back(mark);
  }
  // Applies the stored status to the marks that were just collected, since an earlier SetStatus
  // would have found none.
  SetStatus(_status);
  SetTicking(false);
}

void BodyPartHealthView::SetStatus(items::BodyPartStatus status) {
  using enum items::BodyPartStatus;
  _status = status;
  for (const auto& mark : _statusEffectElementViews) mark->SetVisible(mark->ContainsStatus(_bodyPartId, status));
  _label->SetEnabled(!items::HasStatus(status, Jammed) && !items::HasStatus(status, Leaking));
}

void BodyPartHealthView::SetVisible(bool value) {
  // Removes what a finished animation or a drag may have left behind. While an animation is still
  // pending, its indicators stay as they are.
  if (value && _isFinishFakeAnimation) {
    _busyIndicator->SetVisible(false);
    _highlightView->SetHighlighting(Highlighting::Normal);
    _repairProgressController->SetVisible(false);
  }
  UpdateView();
  AbstractHealthView::SetVisible(value);
}

void BodyPartHealthView::UpdateView() {
  UpdateStyle();
  UpdateProgressBar();
}

void BodyPartHealthView::UpdateStyle() {
  const Status status = GetHealthVisualizationStatus();
  if (std::exchange(_lastStateUpdate, status) != status) _uiStyleGroupConfig.SetValue(status);
}

void BodyPartHealthView::UpdateProgressBar() {
  // Both exchanges have to run before the test below. Joined in one condition with &&, a changed
  // health would skip the second one and leave an old maximum stored. The initial -1 makes the
  // first call write the text even for 0/0.
  const bool isSameHealth = std::exchange(_lastHealthUpdate, Health()) == Health();
  const bool isSameMaxHealth = std::exchange(_lastMaxHealthUpdate, MaxHealth()) == MaxHealth();
  if (isSameHealth && isSameMaxHealth) return;
  _label->SetText(std::to_string(Health()) + "/" + std::to_string(MaxHealth()));
  AbstractProgressBarView& bar = *_progress;
  // The share is scaled to the bar's own range: 30 of 40 health on a bar with a maximum of 200
  // gives 150.
  bar.SetProgress(HealthPercent() * bar.GetMaxProgress());
}

// --- Animation of instant repairs

void BodyPartHealthView::PlayFakeAnimation(float time, std::function<void()> callback) {
  if (MaxHealth() > 0 && HealthPercent() >= 1) return callback();
  // A tween left from an earlier call would go on writing _animationTime or the alpha alongside
  // the new one.
  _fakeAnimationSequence.Kill();
  _blinking.Kill();
  // The lower limit also keeps the division in OnUpdate away from zero.
  _animationDuration = std::max(time, 0.1f);
  _isFinishFakeAnimation = false;
  _isPlayFakeAnimation = true;
  _finishAnimationCallback = std::move(callback);
  // The animation starts at the share of health that the part already has, so slight damage takes
  // less time.
  const float start = HealthPercent() * _animationDuration;
  _animationTime = start;

  const InteractionProgressController& progress = *_repairProgressController;
  progress.StartInteraction(1, 1);
  // Progress is passed as a share from 0 to 1, here and in OnUpdate, not in seconds.
  progress.SetTimePassed(HealthPercent());
  _repairProgressController->SetVisible(true);
  progress.SetCancelButtonVisible(false);
  engine::CanvasGroup& group = *_repairProgressGroup;
  group.SetAlpha(0);
  constexpr float kBlinkSeconds = 0.3f;
  // Three loops fade in, out and in again within 0.9 seconds, so the group ends opaque. An even
  // number would end transparent.
  _blinking = FadeTo(group, 1, kBlinkSeconds).SetLoops(3, engine::Loop::Yoyo);
  // TryFinishFakeAnimation waits until the time is greater than the duration, which a tween that
  // stops exactly there would never reach. For half health and 4 seconds, the time runs from 2 to
  // 4.1 in 2.1 seconds.
  constexpr float kBeyondTheEnd = 0.1f;
  _fakeAnimationSequence = engine::TweenTo<float>(
                               this, [this] { return _animationTime; }, [this](float value) { _animationTime = value; },
                               _animationDuration + kBeyondTheEnd, _animationDuration - start + kBeyondTheEnd)
                               .SetEase(engine::Ease::Linear);
  SetTicking(true);
}

void BodyPartHealthView::StopFakeAnimation() {
  // The flag has to be cleared first, or the check would still wait for the repair. If time is
  // left, OnUpdate finishes the animation later.
  _isPlayFakeAnimation = false;
  TryFinishFakeAnimation();
}

void BodyPartHealthView::OnUpdate() {
  if (!TryFinishFakeAnimation())
    _repairProgressController->SetTimePassed(std::clamp(_animationTime / _animationDuration, 0.0f, 1.0f));
}

bool BodyPartHealthView::TryFinishFakeAnimation() {
  if (_isFinishFakeAnimation) return true;
  if (_animationTime <= _animationDuration) return false;
  // The time is up but the repair isn't, so the busy indicator shows until StopFakeAnimation.
  if (_isPlayFakeAnimation) {
    _busyIndicator->SetVisible(true);
    return false;
  }
  _isFinishFakeAnimation = true;
  SetTicking(false);
  _busyIndicator->SetVisible(false);
  _repairProgressController->SetVisible(false);
  _repairProgressController->SetCancelButtonVisible(true);
  // The state is settled and the member emptied before the call, so the callback can start a new
  // animation without having its ticking or its own callback undone here.
  if (const auto callback = std::exchange(_finishAnimationCallback, {})) callback();
  return true;
}

// --- Highlighting while the player drags a repair kit

void BodyPartHealthView::UpdateOutlineHighlighters(items::Item& item) {
  const auto* kit = item.GetComponent<items::RepairKitComponent>();
  if (!kit) return;
  // Repair kits restore health only to body parts that have some left.
  const auto status = Health() > 0 ? _status : _status & ~items::BodyPartStatus::Damaged;
  // A part at 0 health that is both damaged and jammed is compared as jammed only, so a kit that
  // just restores health is shown as not available.
  _highlightView->SetHighlighting(kit->IncludesOption(status) ? Highlighting::Action : Highlighting::NotAvailable);
  for (const auto& mark : _statusEffectElementViews)
    mark->SetDim(!mark->ContainsStatus(_bodyPartId, kit->GetAllOptionsMask()));
}

void BodyPartHealthView::DisableOutlineHighlighters() {
  _highlightView->SetHighlighting(Highlighting::Normal);
  for (const auto& mark : _statusEffectElementViews) mark->SetDim(false);
}

}  // namespace ui
