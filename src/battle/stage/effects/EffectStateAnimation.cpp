/*
 * Plays one clip when an effect is switched on and another when it is switched off, and can remove
 * the object once the second has ended. SetState starts the clip and turns updates on only if a
 * removal has to be awaited. OnUpdate then watches the clip and hands the object to ObjectsPool.
 */
#include "battle/stage/effects/EffectStateAnimation.h"

#include "battle/stage/scene/ObjectsPool.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<EffectStateAnimation::State>& t) {
  using enum EffectStateAnimation::State;
  t.Value("None", None).Value("Enabled", Enabled).Value("Disabled", Disabled);
}

void EffectStateAnimation::Describe(engine::TypeBuilder<EffectStateAnimation>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_animation", &EffectStateAnimation::_animation);
  t.Field("_enableAnimationName", &EffectStateAnimation::_enableAnimationName);
  t.Field("_disableAnimationName", &EffectStateAnimation::_disableAnimationName);
  t.Field("_destroyAfterDisableAnimation", &EffectStateAnimation::_destroyAfterDisableAnimation);
  t.Field("_currentState", &EffectStateAnimation::_currentState);
}

void EffectStateAnimation::SetState(bool enable) {
  _currentState = enable ? State::Enabled : State::Disabled;
  // Switching on again before the clip has ended turns updates off, which cancels the pending
  // removal.
  SetEnabled(!enable && _destroyAfterDisableAnimation);  // OnUpdate waits for the clip's end
  enable ? PlayEnable() : PlayDisable();
}

void EffectStateAnimation::PlayEnable() {
  _animation->Play(_enableAnimationName);
}
void EffectStateAnimation::PlayDisable() {
  _animation->Play(_disableAnimationName);
}

void EffectStateAnimation::OnUpdate() {
  // Covers updates that SetState didn't ask for, such as those of a component that begins enabled
  // in state None.
  if (!_destroyAfterDisableAnimation || _currentState != State::Disabled) return SetEnabled(false);
  if (_animation->IsPlaying(_disableAnimationName)) return;
  // The state is cleared and updates stop before the object is given away, so that if it comes
  // back from a pool it doesn't remove itself again.
  _currentState = State::None;
  SetEnabled(false);
  ObjectsPool::DestroyObject(Object());
}

}  // namespace battle
