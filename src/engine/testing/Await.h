#pragma once

#include <type_traits>

#include "engine/tasks/Task.h"

namespace engine {

// Runs frames in real time until the task has finished: those of the current FrameHost, else bare ones for tasks alone.
// Throws after half a minute. For tests, which are the main thread and must not block.
void RunFramesUntilFinished(const AnyTask& task);

// The result, or what the task ended with.
template <class T>
std::add_lvalue_reference_t<const T> Await(const Task<T>& task) {
  RunFramesUntilFinished(task);
  return task.Result();
}

}  // namespace engine
