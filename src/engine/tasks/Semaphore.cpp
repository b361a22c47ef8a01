/*
 * Counts free places and keeps a numbered line of task sources for callers that found none. A
 * released place goes straight to the front of the line without raising the free count, so a
 * newcomer can't overtake a waiting one. Tasks are completed after the mutex is unlocked: a guard
 * that nobody takes is destroyed on the spot, and its Release locks the same mutex again.
 */
#include "engine/tasks/Semaphore.h"

#include <deque>
#include <mutex>

#include "engine/tasks/Delays.h"

namespace engine {

// The places of a semaphore. Outlives the semaphore while guards are out.
class detail::SemaphoreState : public std::enable_shared_from_this<SemaphoreState> {
 public:
  using Source = TaskSource<Semaphore::Guard>;

  explicit SemaphoreState(int places) : _free(places) {}

  Semaphore::Guard TryAcquire() {
    std::lock_guard lock(_mutex);
    if (_free == 0) return {};
    --_free;
    return Semaphore::Guard(shared_from_this());
  }

  // Returns also the number in line, which is 0 when a place was free.
  std::pair<Task<Semaphore::Guard>, uint64_t> Acquire() {
    Source source;
    std::unique_lock lock(_mutex);
    if (_free > 0) {
      --_free;
      lock.unlock();
      source.Set(Semaphore::Guard(shared_from_this()));
      return {source.GetTask(), 0};
    }
    // Numbers start at 1 and aren't reused, so a late timer can't hit another caller's entry.
    _waiting.emplace_back(++_lastNumber, source);
    return {source.GetTask(), _lastNumber};
  }

  // Completes the task with an empty guard. A number that is no longer in line was already served
  // or cancelled, and nothing happens.
  void GiveUp(uint64_t number) {
    std::unique_lock lock(_mutex);
    auto found = std::find_if(_waiting.begin(), _waiting.end(), [&](const auto& w) { return w.first == number; });
    if (found == _waiting.end()) return;
    // Without this copy, erasing the entry could destroy the last source, which would cancel the
    // task.
    Source source = found->second;
    _waiting.erase(found);
    lock.unlock();
    source.TrySet();
  }

  // Gives the place to the next in line. If nobody takes the guard there, it releases the place again.
  void Release() {
    std::unique_lock lock(_mutex);
    if (_waiting.empty()) {
      ++_free;
      return;
    }
    Source next = _waiting.front().second;
    _waiting.pop_front();
    lock.unlock();
    // With 1 and 2 in line and 1 stopped, TrySet fails for 1, the unused guard calls Release
    // again, and 2 gets the place.
    next.TrySet(Semaphore::Guard(shared_from_this()));
  }

  void Close() {
    std::unique_lock lock(_mutex);
    auto waiting = std::exchange(_waiting, {});
    lock.unlock();
    for (auto& [number, source] : waiting) source.TryCancel();
  }

 private:
  std::mutex _mutex;
  int _free;
  uint64_t _lastNumber = 0;
  std::deque<std::pair<uint64_t, Source>> _waiting;
};

Semaphore::Semaphore(int places) : _state(std::make_shared<detail::SemaphoreState>(places)) {}
Semaphore::~Semaphore() {
  _state->Close();
}

Task<Semaphore::Guard> Semaphore::Acquire() {
  return _state->Acquire().first;
}

Task<Semaphore::Guard> Semaphore::AcquireFor(double milliseconds) {
  auto [task, number] = _state->Acquire();
  // The weak reference keeps a pending timer from prolonging the life of the state.
  if (number != 0)
    detail::CallAfter(milliseconds, [weak = std::weak_ptr(_state), number = number](bool) {
      if (auto state = weak.lock()) state->GiveUp(number);
    });
  return task;
}

Semaphore::Guard Semaphore::TryAcquire() {
  return _state->TryAcquire();
}

Semaphore::Guard& Semaphore::Guard::operator=(Guard&& other) noexcept {
  if (this != &other) {
    Release();
    _semaphore = std::move(other._semaphore);
  }
  return *this;
}

void Semaphore::Guard::Release() {
  // Emptying the guard first makes a second call, such as the destructor's, do nothing.
  if (auto semaphore = std::exchange(_semaphore, nullptr)) semaphore->Release();
}

}  // namespace engine
