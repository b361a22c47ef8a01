#pragma once

#include <functional>
#include <memory>

#include "engine/base/Event.h"

namespace engine {

namespace detail {
struct CancelState;
}

// Tells a running operation that its result is no longer wanted. A default token never does. From any thread.
class CancelToken {
 public:
  CancelToken() = default;

  bool IsCancelled() const;
  // Calls f at once on the cancelling thread, or now when it is cancelled already, as long as the subscription is held.
  [[nodiscard]] Subscription OnCancel(std::function<void()> f) const;

 private:
  friend class CancelSource;
  explicit CancelToken(std::shared_ptr<detail::CancelState> state) : _state(std::move(state)) {}

  std::shared_ptr<detail::CancelState> _state;
};

// The side that cancels. Copies cancel the same tokens; the end of a source cancels nothing.
class CancelSource {
 public:
  CancelSource();

  CancelToken Token() const { return CancelToken(_state); }
  void Cancel();
  void CancelAfter(double milliseconds);

 private:
  explicit CancelSource(std::shared_ptr<detail::CancelState> state) : _state(std::move(state)) {}

  std::shared_ptr<detail::CancelState> _state;
};

}  // namespace engine
