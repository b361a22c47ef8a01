#pragma once

#include <functional>

namespace engine::detail {

// Calls f(true) after that time by the monotonic clock, or f(false) when the process ends before. f is called on a
// separate thread (or on the thread that advances a test's clock) and must only complete or cancel an operation.
void CallAfter(double milliseconds, std::function<void(bool elapsed)> f);

}  // namespace engine::detail
