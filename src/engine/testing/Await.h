#pragma once

#include <type_traits>

#include "engine/tasks/Task.h"

namespace engine {

// Runs frames in real time until the task has finished: frames of the current FrameHost, otherwise frames that only run
// tasks. Throws after half a minute. For tests, which run on the main thread and must not block.
void RunFramesUntilFinished(const AnyTask& task);

// Waits for the task, then returns its result or throws like co_await.
template <class T>
std::add_lvalue_reference_t<const T> Await(const Task<T>& task) {
  RunFramesUntilFinished(task);
  return task.Result();
}

}  // namespace engine
