#pragma once

#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Task.h"

// Frame-stepped routines are tasks that use the frame waits; a component hands them to StartRoutine, so that they also
// end when its object is deactivated:
//
//   Task<> TextTyper::Type(float delay) {            // parameters by value
//     co_await NextFrame();
//     for (int n = 0; n <= _label.Get()->CharacterCount(); ++n) {
//       _label.Get()->SetMaxVisibleCharacters(n);    // asks the Ref again after each wait
//       co_await Seconds(delay);
//     }
//   }
//   ...
//   _typing = StartRoutine(Type(0.05f));
//
// Component.h has the other operations.

namespace engine {

// Owns routines of the whole run: the first parameter of coroutines that are free functions.
TaskOwner& GlobalRoutines();

}  // namespace engine
