/*
 * Builds sequences by adding motions to the SequenceMotion that the constructor makes. Waits and
 * calls are tweens without a target; a call has no length, and f is its end callback.
 */
#include "engine/tween/Sequence.h"

#include "engine/tween/Motion.h"

namespace engine {

Sequence::Sequence(const RefTarget* owner) : Tween(std::make_shared<detail::SequenceMotion>(owner)) {}

Sequence& Sequence::Add(std::shared_ptr<detail::Motion> motion, bool joins) {
  // Skips empty handles, and the sequence itself, which would otherwise become its own part.
  if (motion && motion != _motion) static_cast<detail::SequenceMotion&>(*_motion).Add(std::move(motion), joins);
  return *this;
}

Sequence& Sequence::Append(const Tween& tween) {
  return Add(tween._motion, false);
}
Sequence& Sequence::Join(const Tween& tween) {
  return Add(tween._motion, true);
}
Sequence& Sequence::Wait(float seconds) {
  return Add(std::make_shared<detail::TweenMotion>(nullptr, nullptr, seconds), false);
}
Sequence& Sequence::Call(std::function<void()> f) {
  auto call = std::make_shared<detail::TweenMotion>(nullptr, nullptr, 0.0f);
  call->onDone = std::move(f);
  return Add(std::move(call), false);
}

Sequence& Sequence::Play() {
  Tween::Play();
  return *this;
}

}  // namespace engine
