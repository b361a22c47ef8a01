/*
 * Entering draws a random delay and either acts at once or arms a countdown, which the updates run
 * down; leaving disarms it before an exit action can run.
 */
#include "engine/anim/StateBehaviour.h"

#include "engine/base/Random.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void StateBehaviour::Describe(TypeBuilder<StateBehaviour>& t) {
  t.Nothing();
}
void OnceBehaviour::Describe(TypeBuilder<OnceBehaviour>& t) {
  t.Base<StateBehaviour>();
}
void Describe(TypeBuilder<StateEvent>& t) {
  t.Value("Enter", StateEvent::Enter).Value("Exit", StateEvent::Exit);
}

void OnceBehaviour::OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) {
  _isWaiting = false;
  if (TriggerEvent() != StateEvent::Enter) return;
  const Vec2 bounds = StartDelay();
  _delay = PresentationRandom::Float(bounds.x, bounds.y);
  if (_delay <= 0.01f) return UpdateLogic(animator, state, layer);
  _isWaiting = true;
}

void OnceBehaviour::OnStateUpdate(Animator& animator, const AnimatorStateInfo& state, int layer, float seconds) {
  if (!_isWaiting) return;
  _delay -= seconds;
  if (_delay > 0) return;
  // Cleared before the call, so that later updates of this visit don't act again. With a delay of
  // 0.05 and updates of 0.02 seconds, the third update acts.
  _isWaiting = false;
  UpdateLogic(animator, state, layer);
}

void OnceBehaviour::OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) {
  _isWaiting = false;
  if (TriggerEvent() == StateEvent::Exit) UpdateLogic(animator, state, layer);
}

}  // namespace engine
