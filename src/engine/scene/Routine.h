#pragma once

#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Task.h"

// A routine that runs over several frames is a task with frame waits (FrameWaits.h). A component passes it to
// StartRoutine, so that it also ends when the component's object is deactivated:
//
//   Task<> TextTyper::Type(float delay) {            // parameters by value
//     co_await NextFrame();
//     for (int n = 0; n <= _label->CharacterCount(); ++n) {
//       _label->SetMaxVisibleCharacters(n);    // asks the Ref again after each wait
//       co_await Seconds(delay);
//     }
//   }
//   ...
//   _typing = StartRoutine(Type(0.05f));
//
// Component.h describes StartRoutine.

namespace engine {

// The owner of routines that run until the program ends: the first parameter of coroutines that are free functions.
TaskOwner& GlobalRoutines();

}  // namespace engine
