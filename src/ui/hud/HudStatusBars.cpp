/*
 * Brings armor, stamina, the glow of automatic shooting and sprinting to their HUD widgets.
 * Stamina and glow are pushed in by a caller; both remember the last value, return early when
 * nothing has changed, and show or hide their bar through a HudFade. Armor is redrawn at each
 * call, while the sprint indicator asks its data provider in every update.
 */
#include "ui/hud/HudStatusBars.h"

#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "items/components/DurabilityComponent.h"
#include "items/model/Item.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/framework/style/Switchers.h"
#include "ui/items/views/equipment/LevelArmorView.h"

namespace ui {

// --- Armor

void HudArmorBarController::Describe(engine::TypeBuilder<HudArmorBarController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HudArmorBarController::_view);
  t.Field("_healthProgressBar", &HudArmorBarController::_healthProgressBar);
  t.Field("_durability", &HudArmorBarController::_durability);
  t.Field("_bodyArmorView", &HudArmorBarController::_bodyArmorView);
  t.Field("_group", &HudArmorBarController::_group);
}

void HudArmorBarController::InitializeFrom(const items::Item* item) const {
  const auto* durability = item ? item->GetComponent<items::DurabilityComponent>() : nullptr;
  if (durability) {
    _bodyArmorView->SetLevel(*item);
    _healthProgressBar->SetMaxProgress(durability->MaxDurability());
  } else {
    // The maximum of the bar isn't touched here; a progress of 0 is empty whatever the earlier
    // maximum was.
    _bodyArmorView->SetLevel(0, 1);
  }
  _group->SetAlpha(durability ? 1 : 0.4f);  // so that it isn't taken for broken armor
  const float value = durability ? durability->Durability() : 0;
  _healthProgressBar->SetProgress(value, false);
  // Rounded up, so that armor with a little durability left isn't shown as 0: 0.3 becomes 1, and
  // 41.2 becomes 42.
  _durability->SetText(std::to_string(static_cast<int64_t>(std::ceil(value))));
}

// --- Fades

void HudFade::To(engine::CanvasGroup& group, float alpha, float seconds) {
  // Callers may repeat the same target at every update. Without this return the fade would start
  // anew each time and hardly advance. The initial target of -1 is no valid alpha, so the first
  // call gets through.
  if (_target == alpha) return;
  // The old tween has to end first, or two of them would drive the same group.
  _tween.Kill();
  _target = alpha;
  _tween = FadeTo(group, alpha, seconds);
}

// Jumps to the alpha without a fade. The target is stored as well, so that a following To with the
// same alpha does nothing.
void HudFade::Set(engine::CanvasGroup& group, float alpha) {
  _tween.Kill();
  _target = alpha;
  group.SetAlpha(alpha);
}

// --- Stamina

void HudStaminaController::Describe(engine::TypeBuilder<HudStaminaController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HudStaminaController::_view);
  t.Field("_progressBar", &HudStaminaController::_progressBar);
  t.Field("_progressBarGroup", &HudStaminaController::_progressBarGroup);
  t.Field("_normalState", &HudStaminaController::_normalState);
  t.Field("_depletedState", &HudStaminaController::_depletedState);
  t.Field("_lackOfStaminaAnimation", &HudStaminaController::_lackOfStaminaAnimation);
  t.Field("_fadeDuration", &HudStaminaController::_fadeDuration);
  t.Field("_lowStaminaSwitcher", &HudStaminaController::_lowStaminaSwitcher);
}

void HudStaminaController::SetStamina(float current, float max, float lowLevel, bool isFull,
                                      float deltaTimeSinceLastUpdate) {
  // lowLevel takes no part in the comparison; a new level takes effect with the next change of the
  // other values.
  if (isFull == _cachedIsFull && current == _cachedCurrentValue && max == _cachedMaxValue) return;
  _progressBar->SetMaxProgress(max);
  _progressBar->SetProgress(current, _isInitialized, deltaTimeSinceLastUpdate);
  const float alpha = isFull ? 0 : 1;
  // The first value sets the alpha at once, so that the bar doesn't fade in or out when the HUD
  // appears. Later changes fade.
  if (_isInitialized) {
    _fade.To(*_progressBarGroup, alpha, _fadeDuration);
  } else {
    _fade.Set(*_progressBarGroup, alpha);
  }
  // A value equal to lowLevel already counts as low: 20 with a level of 20 gives false.
  _lowStaminaSwitcher->SetState(current > lowLevel);
  _cachedIsFull = isFull;
  _cachedCurrentValue = current;
  _cachedMaxValue = max;
  _isInitialized = true;
}

void HudStaminaController::SetDepletedState(bool isDepleted, uint32_t lackOfStaminaTick) {
  engine::SequencePlayer& flashing = *_lackOfStaminaAnimation;
  // A tick that differs from the stored one means a new lack of stamina. It is stored even while
  // the flashing plays, so a lack during a flash neither restarts it nor causes another one
  // afterwards.
  if (std::exchange(_cachedLackOfStaminaTick, lackOfStaminaTick) != lackOfStaminaTick && !flashing.IsPlaying())
    flashing.Restart();
  if (std::exchange(_cachedIsDepleted, isDepleted) == isDepleted) return;
  _depletedState->SetActive(isDepleted);
  _normalState->SetActive(!isDepleted);
  // Ends the flashing early once the stamina has recovered.
  if (!isDepleted && flashing.IsPlaying()) flashing.Complete();
}

// --- Automatic shooting

void HudWeaponGlowController::Describe(engine::TypeBuilder<HudWeaponGlowController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HudWeaponGlowController::_view);
  t.Field("_progressBar", &HudWeaponGlowController::_progressBar);
  t.Field("_progressBarGroup", &HudWeaponGlowController::_progressBarGroup);
  t.Field("_showCoolingAnimation", &HudWeaponGlowController::_showCoolingAnimation);
  t.Field("_showOnlyWhenTargetInSight", &HudWeaponGlowController::_showOnlyWhenTargetInSight);
  t.Field("_fadeDuration", &HudWeaponGlowController::_fadeDuration);
  t.Field("_backwardFadeDuration", &HudWeaponGlowController::_backwardFadeDuration);
  t.Field("_maxValue", &HudWeaponGlowController::_maxValue);
}

void HudWeaponGlowController::OnStart() {
  _progressBar->SetMaxProgress(_maxValue);
}

void HudWeaponGlowController::SetWeaponGlow(const battle::WeaponGlowData& weaponGlowData,
                                            float deltaTimeSinceLastUpdate) {
  const float glow = weaponGlowData.CurrentGlow;
  if (glow == _cachedCurrentValue) return;
  _progressBar->SetProgress(glow, true, deltaTimeSinceLastUpdate);
  // If the bar is wanted just for a target in sight, losing the target is passed to Fade as a glow
  // of 0.
  const bool isShown = weaponGlowData.HasTargetInSight || !_showOnlyWhenTargetInSight;
  // While shooting is blocked, the bar still follows the glow, but its group stays faded out.
  if (!_autoShootIsBlocked) Fade(isShown ? glow : 0, _progressBar->GetProgress());
  _cachedCurrentValue = glow;
}

void HudWeaponGlowController::Fade(float current, float previous) {
  // With the cooling animation, any glow other than 0 keeps the bar visible. Without it, the glow
  // has to rise or be full: 0.6 after 0.4 shows the bar, 0.4 after 0.6 hides it, and 1 after 1
  // keeps it.
  const bool isShown = _showCoolingAnimation ? current != 0 : current > previous || current >= 1;
  _fade.To(*_progressBarGroup, isShown ? 1 : 0, isShown ? _fadeDuration : _backwardFadeDuration);
}

void HudWeaponGlowController::SetAutoShootBlockedByHipLimitedDistance(bool blocked) {
  // Forgetting the value lets the next SetWeaponGlow past its early return, so that the bar can
  // come back after a block even if the glow is the same.
  if (std::exchange(_autoShootIsBlocked, blocked) != blocked) _cachedCurrentValue = -1;
  // Zero for both values hides the bar with either setting of _showCoolingAnimation.
  if (blocked) Fade(0, 0);
}

// --- Sprint

void ShowSprintController::Describe(engine::TypeBuilder<ShowSprintController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &ShowSprintController::_view);
}

void ShowSprintController::OnUpdate() {
  // Before InitializeFrom and after Shutdown there is no provider, and the view keeps its last
  // visibility.
  if (!_hudDataProvider) return;
  const bool isSprinting = _hudDataProvider->IsSprinting();
  if (View().IsVisible() != isSprinting) View().SetVisible(isSprinting);
}

}  // namespace ui
