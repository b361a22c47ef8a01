/*
 * Switches the effects in a list on and off by index. Play and Stop both look the effect up with
 * FindVisual and then prefer its EffectStateAnimation, which is asked to change only when it isn't
 * in the wanted state yet; effects without one are simply activated or deactivated. StopOnDeath
 * runs the marked entries through Stop.
 */
#include "battle/stage/effects/VisualFxController.h"

#include "battle/stage/effects/EffectStateAnimation.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void VisualFxController::VisualFx::Describe(engine::TypeBuilder<VisualFx>& t) {
  t.Field("Visual", &VisualFx::Visual);
  t.Field("StopOnDeath", &VisualFx::StopOnDeath);
  t.Field("AlwaysIdentityOrientation", &VisualFx::AlwaysIdentityOrientation);
}
void VisualFxController::Describe(engine::TypeBuilder<VisualFxController>& t) {
  t.Base<engine::Component>();
  t.Field("_visuals", &VisualFxController::_visuals);
  t.Method("OnAnimationPlayVisual", &VisualFxController::OnAnimationPlayVisual);
  t.Method("OnAnimationStopVisual", &VisualFxController::OnAnimationStopVisual);
}

// A negative index becomes a huge size_t, so the one comparison rejects it too: with 3 effects, -1
// fails i < 3 just as 3 does.
engine::SceneObject* VisualFxController::FindVisual(int32_t index) const {
  const auto i = static_cast<size_t>(index);
  return i < _visuals.size() ? _visuals[i].Visual.Get() : nullptr;
}

void VisualFxController::Play(int32_t index) {
  engine::SceneObject* visual = FindVisual(index);
  if (!visual) return;
  // Done before the state check, so an effect that is already enabled is turned back as well.
  if (_visuals[static_cast<size_t>(index)].AlwaysIdentityOrientation) visual->GetTransform().SetRotation({});
  if (auto* animation = visual->Find<EffectStateAnimation>()) {
    if (animation->CurrentState() != EffectStateAnimation::State::Enabled) animation->PlayEnable();
  } else {
    visual->SetActive(true);
  }
}

void VisualFxController::Stop(int32_t index) {
  engine::SceneObject* visual = FindVisual(index);
  if (!visual) return;
  if (auto* animation = visual->Find<EffectStateAnimation>()) {
    if (animation->CurrentState() != EffectStateAnimation::State::Disabled) animation->PlayDisable();
  } else {
    visual->SetActive(false);
  }
}

void VisualFxController::StopOnDeath() {
  for (size_t i = 0; i < _visuals.size(); ++i)
    if (_visuals[i].StopOnDeath) Stop(static_cast<int32_t>(i));
}

}  // namespace battle
