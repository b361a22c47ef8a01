#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/tasks/TaskCell.h"

// A Task<T> is a shared handle to a running coroutine, or to a result that a TaskSource will set.
//
//   engine::Task<> ShopManager::Refresh() {            // a member of a TaskOwner: ends with its object
//     ShopsResponse answer = co_await _sender.Send(ShopsRequest());
//     _shops = std::move(answer.Shops);                // main thread, owner alive
//   }
//
// A call runs at once until the coroutine waits for an unfinished task. Then it continues on the same kind of thread:
// on the main thread in step 1 of the next frame, or on the worker pool; never inside the call that finishes the task.
//
// Rules for coroutines:
// - Take parameters by value, and make no coroutine of a capturing lambda (but for RunOnWorker, which keeps it):
//   references and captures die at the first wait.
// - After a call that may end the owner, return or wait at once. `catch (...)` around a wait must rethrow: it may hold
//   TaskCancelled. A coroutine that is ended runs its destructors and nothing else.

namespace engine {

// Thrown when a coroutine awaits a cancelled task; a coroutine that doesn't catch it is cancelled, too. Intentionally
// no std::exception.
class TaskCancelled {};

class AnyTask;

namespace detail {
template <class T>
class PromiseBase;
template <class T>
class TaskPromise;
class Settled;
void ThrowUnlessDone(const AnyTask& task);
void Block(const AnyTask& task);
void KeepWith(const AnyTask& task, std::shared_ptr<void> object);
void CallWhenFinished(TaskOwner& owner, AnyTask task, std::function<void()> f);
void CheckFirst(const TaskCell& cell, bool first);
}  // namespace detail

// The functions of tasks that don't depend on the type of the result. An empty handle counts as cancelled.
class AnyTask {
 public:
  AnyTask() = default;

  // Both functions are usable on any thread and never throw. Calling State() counts as handling a failure.
  TaskState State() const;
  bool IsFinished() const { return !_cell || _cell->State() != TaskState::Running; }
  explicit operator bool() const { return static_cast<bool>(_cell); }

  // Cancels the task; coroutines that await it get TaskCancelled. A waiting coroutine is destroyed at once, a running
  // one at its next wait. Its changes aren't undone.
  void Stop() const;

 protected:
  explicit AnyTask(detail::TaskCell* cell) : _cell(cell) {}

  detail::CellRef<detail::TaskCell> _cell;

 private:
  template <class>
  friend class detail::PromiseBase;
  friend class detail::Settled;
  friend void detail::ThrowUnlessDone(const AnyTask& task);
  friend void detail::Block(const AnyTask& task);
  friend void detail::KeepWith(const AnyTask& task, std::shared_ptr<void> object);
};

// `co_await task` returns the result, throws the failure, or throws TaskCancelled. Several coroutines may await one
// task: each gets a copy. A result that can't be copied is moved to the first; awaiting it again throws. (Put a
// container of unique_ptr into a unique_ptr, too, because its type claims to be copyable.) A failure that wasn't
// awaited or tested is logged when the last handle is destroyed.
template <class T = void>
class Task : public AnyTask {
 public:
  using promise_type = detail::TaskPromise<T>;

  Task() = default;

  // The result of a finished task. Throws like co_await, and throws InvalidOperation while the task is running.
  std::add_lvalue_reference_t<const T> Result() const {
    detail::ThrowUnlessDone(*this);
    if constexpr (!std::is_void_v<T>) return *static_cast<detail::ResultCell<T>*>(_cell.Get())->value;
  }

  // Blocks until the task has finished, then returns Result(). Throws on the main thread.
  std::add_lvalue_reference_t<const T> Wait() const {
    detail::Block(*this);
    return Result();
  }

  // Calls f(task) on the main thread in a later frame, also after a failure; not if the owner was destroyed. Main
  // thread only.
  template <class F>
  void Then(TaskOwner& owner, F f) const {
    detail::CallWhenFinished(owner, *this, [task = *this, f = std::move(f)]() mutable { f(task); });
  }

 private:
  template <class>
  friend class detail::PromiseBase;
  template <class>
  friend class TaskSource;

  explicit Task(detail::ResultCell<T>* cell) : AnyTask(cell) {}
};

// Sets the result of a task without a coroutine. Usable on any thread. Copies refer to the same task; it is cancelled
// when the last copy is destroyed without a result.
template <class T = void>
class TaskSource {
 public:
  using Value = typename detail::ResultCell<T>::Value;

  TaskSource() : TaskSource(new detail::ResultCell<T>()) {}
  TaskSource(const TaskSource& other) : TaskSource(other._cell.Get()) {}
  TaskSource& operator=(TaskSource other) noexcept {
    std::swap(_cell, other._cell);
    return *this;
  }
  ~TaskSource() { _cell->RemoveSource(); }

  Task<T> GetTask() const { return Task<T>(_cell.Get()); }

  // These functions throw when the task already has a result. The functions below return false instead.
  void Set(Value value = Value()) { detail::CheckFirst(*_cell.Get(), TrySet(std::move(value))); }
  void Fail(std::exception_ptr failure) { detail::CheckFirst(*_cell.Get(), TryFail(std::move(failure))); }
  void Cancel() { detail::CheckFirst(*_cell.Get(), TryCancel()); }

  bool TrySet(Value value = Value()) {
    if (!_cell->Claim()) return false;
    _cell->value.emplace(std::move(value));
    _cell->Finish(TaskState::Done);
    return true;
  }
  bool TryFail(std::exception_ptr failure) {
    if (!_cell->Claim()) return false;
    _cell->Finish(TaskState::Failed, std::move(failure));
    return true;
  }
  bool TryCancel() {
    if (!_cell->Claim()) return false;
    _cell->Finish(TaskState::Cancelled);
    return true;
  }

 private:
  explicit TaskSource(detail::ResultCell<T>* cell) : _cell(cell) { _cell->AddSource(); }

  detail::CellRef<detail::ResultCell<T>> _cell;
};

// Waits for all tasks, then throws the first failure in the order of the list.
Task<> WhenAll(std::vector<AnyTask> tasks);
template <class T>
Task<> WhenAll(const std::vector<Task<T>>& tasks) {
  return WhenAll(std::vector<AnyTask>(tasks.begin(), tasks.end()));
}

}  // namespace engine

#include "engine/tasks/TaskPromise.h"
