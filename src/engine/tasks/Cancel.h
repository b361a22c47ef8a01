#pragma once

#include <functional>
#include <memory>

#include "engine/base/Event.h"

namespace engine {

namespace detail {
struct CancelState;
}

// Tells a running operation that its result isn't needed. A default token is never cancelled. Usable on any thread.
class CancelToken {
 public:
  CancelToken() = default;

  bool IsCancelled() const;
  // Calls f on the cancelling thread, or at once if the token is already cancelled, as long as the subscription exists.
  [[nodiscard]] Subscription OnCancel(std::function<void()> f) const;

 private:
  friend class CancelSource;
  explicit CancelToken(std::shared_ptr<detail::CancelState> state) : _state(std::move(state)) {}

  std::shared_ptr<detail::CancelState> _state;
};

// Cancels its tokens. Copies cancel the same tokens; destroying a source doesn't cancel anything.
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
