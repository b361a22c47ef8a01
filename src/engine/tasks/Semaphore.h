#pragma once

#include <memory>

#include "engine/tasks/Task.h"

namespace engine {

namespace detail {
class SemaphoreState;
}

// Limits the number of coroutines in a section. Waiting ones continue in order; nothing blocks. Usable on any thread.
//
//   auto lock = co_await _gate.Acquire();       // released at the end of the block, or when the coroutine is ended
class Semaphore {
 public:
  // Keeps one place until it is destroyed, on any thread, even after the semaphore's end. Empty without a place.
  class Guard {
   public:
    Guard() = default;
    Guard(Guard&&) = default;
    Guard& operator=(Guard&& other) noexcept;
    ~Guard() { Release(); }

    void Release();
    explicit operator bool() const { return _semaphore != nullptr; }

   private:
    friend class detail::SemaphoreState;
    explicit Guard(std::shared_ptr<detail::SemaphoreState> semaphore) : _semaphore(std::move(semaphore)) {}

    std::shared_ptr<detail::SemaphoreState> _semaphore;
  };

  explicit Semaphore(int places = 1);
  Semaphore(const Semaphore&) = delete;
  Semaphore& operator=(const Semaphore&) = delete;
  // Waiting coroutines get TaskCancelled.
  ~Semaphore();

  Task<Guard> Acquire();
  // Returns an empty guard when the time is over.
  Task<Guard> AcquireFor(double milliseconds);
  // For frame callbacks, which can't wait: returns an empty guard when no place is free.
  Guard TryAcquire();

 private:
  std::shared_ptr<detail::SemaphoreState> _state;
};

}  // namespace engine
