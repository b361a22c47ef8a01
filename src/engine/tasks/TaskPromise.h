#pragma once

#include "engine/tasks/Task.h"

// Makes coroutines of functions that return a Task. Included by Task.h.

namespace engine::detail {

[[noreturn]] void ThrowTaken();

// Other kinds of waits; none may be an aggregate, see Task.h. Begin gets the suspended coroutine, and has to arrange
// that Resume is called on it.

// Continues when the task has finished, with any result. Always suspends the coroutine.
class Settled {
 public:
  explicit Settled(AnyTask task) : _task(std::move(task)) {}
  void Begin(TaskCell& coroutine);

 private:
  AnyTask _task;
};

// Continues on another kind of thread, and stays there.
class GoTo {
 public:
  explicit GoTo(Home home, std::string jobName = {}) : _home(home), _jobName(std::move(jobName)) {}
  void Begin(TaskCell& coroutine);

 private:
  Home _home;
  std::string _jobName;
};

template <class T>
class TaskWait {
 public:
  TaskWait(TaskCell* waiting, CellRef<TaskCell> awaited, bool mayMove)
      : _waiting(waiting), _awaited(std::move(awaited)), _mayMove(mayMove) {}

  bool await_ready() const { return (!_awaited || _awaited->State() != TaskState::Running) && !_waiting->WasStopped(); }
  bool await_suspend(std::coroutine_handle<>) { return _waiting->WaitFor(_awaited.Get()); }
  T await_resume() {
    if (!_awaited) throw TaskCancelled();
    _awaited->ThrowUnlessDone();
    if constexpr (!std::is_void_v<T>) {
      auto& cell = static_cast<ResultCell<T>&>(*_awaited.Get());
      if constexpr (std::is_copy_constructible_v<T>) {
        if (!_mayMove || !cell.HasOneHolder()) return *cell.value;
      } else if (cell.moved.exchange(true)) {
        ThrowTaken();
      }
      return std::move(*cell.value);
    }
  }

 private:
  TaskCell* _waiting;
  CellRef<TaskCell> _awaited;
  bool _mayMove;
};

template <class Wait>
class HandedWait {
 public:
  HandedWait(TaskCell* waiting, Wait wait) : _waiting(waiting), _wait(std::move(wait)) {}

  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<>) {
    CellRef<TaskCell> coroutine(_waiting);
    Wait wait = std::move(_wait);  // this object may be destroyed as soon as the coroutine is waiting
    if (coroutine->Suspend()) wait.Begin(*coroutine.Get());
  }
  void await_resume() const {}

 private:
  TaskCell* _waiting;
  Wait _wait;
};

// The owner of a coroutine: the object whose member it is, or a free function's first argument, if that is a TaskOwner.
template <class First>
TaskOwner* OwnerOf(First& first) {
  using Plain = std::remove_cv_t<First>;
  if constexpr (std::is_pointer_v<Plain>) {
    if constexpr (std::is_class_v<std::remove_pointer_t<Plain>>) return first ? OwnerOf(*first) : nullptr;
  } else if constexpr (std::is_class_v<Plain>) {
    if constexpr (std::is_base_of_v<TaskOwner, Plain>) return &const_cast<Plain&>(first);
  }
  return nullptr;
}

template <class T>
class PromiseBase {
 public:
  struct FinalWait {
    TaskCell* cell;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept { cell->End(); }
    void await_resume() const noexcept {}
  };

  Task<T> get_return_object() { return Task<T>(_cell.Get()); }
  std::suspend_never initial_suspend() const noexcept { return {}; }
  FinalWait final_suspend() const noexcept { return {_cell.Get()}; }
  void unhandled_exception() { _cell->KeepFailure(); }

  template <class U>
  TaskWait<U> await_transform(const Task<U>& task) {
    return {_cell.Get(), task._cell, false};
  }
  template <class U>
  TaskWait<U> await_transform(Task<U>&& task) {
    return {_cell.Get(), std::move(task._cell), true};
  }
  template <class Wait>
  requires requires(Wait wait, TaskCell& coroutine) { wait.Begin(coroutine); }
  HandedWait<Wait> await_transform(Wait wait) { return {_cell.Get(), std::move(wait)}; }

 protected:
  CellRef<ResultCell<T>> _cell{new ResultCell<T>()};
};

// The constructor gets the arguments of the call. For a member function, the object comes first.
template <class T>
class TaskPromise : public PromiseBase<T> {
 public:
  TaskPromise() { Begin(nullptr); }
  template <class First, class... Rest>
  explicit TaskPromise(First& first, Rest&...) {
    Begin(OwnerOf(first));
  }

  void return_value(T value) { this->_cell->value.emplace(std::move(value)); }

 private:
  void Begin(TaskOwner* owner) { this->_cell->Begin(std::coroutine_handle<TaskPromise>::from_promise(*this), owner); }
};

template <>
class TaskPromise<void> : public PromiseBase<void> {
 public:
  TaskPromise() { Begin(nullptr); }
  template <class First, class... Rest>
  explicit TaskPromise(First& first, Rest&...) {
    Begin(OwnerOf(first));
  }

  void return_void() const {}

 private:
  void Begin(TaskOwner* owner) { _cell->Begin(std::coroutine_handle<TaskPromise>::from_promise(*this), owner); }
};

}  // namespace engine::detail
