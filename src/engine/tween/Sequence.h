#pragma once

#include <functional>

#include "engine/tween/Tween.h"

namespace engine {

// Runs tweens, waits and calls one after the other. Play() starts it:
//
//   return Sequence(this).Append(FadeTo(*_group, 0, 0.3f)).Wait(0.1f).Call(std::move(onClosed)).Play();
//
// Even in a long frame, all steps happen in order, and each reaches its exact end before the next one begins. Played
// backwards, a sequence makes no calls. It has all functions of a tween, and may be a part of another sequence.
class Sequence : public Tween {
 public:
  // Ends without calling OnDone when the owner is destroyed; null for no owner.
  explicit Sequence(const RefTarget* owner = nullptr);

  // Adds the tween after all others. From then on the tween only runs as a part of the sequence.
  Sequence& Append(const Tween& tween);
  // Adds the tween at the same time as the last appended one.
  Sequence& Join(const Tween& tween);
  Sequence& Wait(float seconds);
  Sequence& Call(std::function<void()> f);

  Sequence& Play();

 private:
  Sequence& Add(std::shared_ptr<detail::Motion> motion, bool joins);
};

}  // namespace engine
