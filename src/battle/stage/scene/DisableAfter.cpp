/*
 * Counts a timer down in each update and deactivates the object when it drops below zero;
 * OnDisable refills it for the next activation.
 */
#include "battle/stage/scene/DisableAfter.h"

#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void DisableAfter::Describe(engine::TypeBuilder<DisableAfter>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_duration", &DisableAfter::_duration);
}

void DisableAfter::OnCreate() {
  _timer = _duration;
  if (_duration <= 0) Object().SetActive(false);
}

void DisableAfter::OnUpdate() {
  _timer -= engine::FrameClock::Get().Delta();
  // With a duration of 0.05 and frames of 0.02 seconds, that is the third update: 0.03, 0.01,
  // -0.01.
  if (_timer < 0) Object().SetActive(false);
}

}  // namespace battle
