#pragma once

#include <memory>

#include "engine/tasks/Task.h"

namespace engine {

namespace detail {
class SemaphoreState;
}

// Lets a number of coroutines at a time past. Waiters are served in order; there is no blocking form. From any thread.
//
//   auto lock = co_await _gate.Acquire();       // released at the end of the block, or when the coroutine is ended
class Semaphore {
 public:
  // Holds one place until it goes; any thread may let it go, also after the semaphore. Empty when none was got.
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
  // Who still waits gets TaskCancelled.
  ~Semaphore();

  Task<Guard> Acquire();
  // Gives an empty guard when the time has run out.
  Task<Guard> AcquireFor(double milliseconds);
  // For frame callbacks, which can't wait: an empty guard when no place is free.
  Guard TryAcquire();

 private:
  std::shared_ptr<detail::SemaphoreState> _state;
};

}  // namespace engine
