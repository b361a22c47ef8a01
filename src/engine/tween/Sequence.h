#pragma once

#include <functional>

#include "engine/tween/Tween.h"

namespace engine {

// Tweens, waits and calls one after the other. Starts by Play():
//
//   return Sequence(this).Append(FadeTo(*_group.Get(), 0, 0.3f)).Wait(0.1f).Call(std::move(onClosed)).Play();
//
// However long a frame is, everything in it happens in order, and each step reaches its exact end before the next one
// begins. Played backwards, it calls nothing. It has all operations of a tween, and may be part of another sequence.
class Sequence : public Tween {
 public:
  // Ends silently when the owner is gone; null for none.
  explicit Sequence(const RefTarget* owner = nullptr);

  // After all that is there. The tween runs only as part of this from here on.
  Sequence& Append(const Tween& tween);
  // Together with what was appended last.
  Sequence& Join(const Tween& tween);
  Sequence& Wait(float seconds);
  Sequence& Call(std::function<void()> f);

  Sequence& Play();

 private:
  Sequence& Add(std::shared_ptr<detail::Motion> motion, bool joins);
};

}  // namespace engine
