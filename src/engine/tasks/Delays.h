#pragma once

#include <functional>

namespace engine::detail {

// Calls f(true) once that long has passed by the monotonic clock, or f(false) when the process ends before. f is called
// on a thread of its own (or on the one that moves the clock by hand) and must only complete or cancel something.
void CallAfter(double milliseconds, std::function<void(bool elapsed)> f);

}  // namespace engine::detail
