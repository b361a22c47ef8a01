/*
 * Keeps a cancel flag and its handlers in one state shared by sources and tokens, so that a
 * handler runs at most once, whether it comes before or after the cancel.
 */
#include "engine/tasks/Cancel.h"

#include <atomic>
#include <mutex>

#include "engine/tasks/Delays.h"

namespace engine {

struct detail::CancelState {
  std::atomic<bool> isCancelled{false};
  std::mutex mutex;  // a handler is either in the list before the cancel, or called by OnCancel
  Event<> cancelled;
};

bool CancelToken::IsCancelled() const {
  return _state && _state->isCancelled;
}

Subscription CancelToken::OnCancel(std::function<void()> f) const {
  if (!_state) return {};
  {
    std::lock_guard lock(_state->mutex);
    if (!_state->isCancelled) return _state->cancelled.Subscribe(std::move(f));
  }
  f();
  return {};
}

CancelSource::CancelSource() : _state(std::make_shared<detail::CancelState>()) {}

void CancelSource::Cancel() {
  {
    std::lock_guard lock(_state->mutex);
    if (_state->isCancelled.exchange(true)) return;
  }
  // Raised without the lock, since a handler may call OnCancel, which locks the same mutex.
  _state->cancelled.Raise();
}

void CancelSource::CancelAfter(double milliseconds) {
  // The weak pointer keeps a pending delay from holding the state alive.
  detail::CallAfter(milliseconds, [weak = std::weak_ptr(_state)](bool elapsed) {
    if (auto state = weak.lock(); state && elapsed) CancelSource(state).Cancel();
  });
}

}  // namespace engine
