#pragma once

#include <atomic>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>

// The implementation of Task.h. Not for users of tasks.

namespace engine {

class TaskOwner;

enum class TaskState : uint8_t { Running, Done, Failed, Cancelled };

namespace detail {

enum class Home : uint8_t { Main, Pool, Long };  // the kinds of threads on which a coroutine runs

// The shared state of all handles to a task. Queues and lists only refer to the cell, which outlives its coroutine.
class TaskCell {
 public:
  TaskCell() = default;
  TaskCell(const TaskCell&) = delete;
  TaskCell& operator=(const TaskCell&) = delete;

  void Hold() { _holders.fetch_add(1, std::memory_order_relaxed); }
  void Release() {
    if (_holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
  }
  bool HasOneHolder() const { return _holders.load(std::memory_order_acquire) == 1; }

  // --- The result
  TaskState State() const { return _state.load(std::memory_order_acquire); }
  void MarkTested() { _tested.store(true, std::memory_order_relaxed); }
  void ThrowUnlessDone();
  void Block() const;
  // True for the first caller that completes the task: only that one may set the result and call Finish.
  bool Claim() { return !_claimed.exchange(true); }
  void Finish(TaskState state, std::exception_ptr failure = nullptr);
  void Stop();
  bool WasStopped() const { return _stopping; }
  void AddSource() { _sources.fetch_add(1, std::memory_order_relaxed); }
  void RemoveSource();

  // --- The coroutine. Called by its promise
  void Begin(std::coroutine_handle<> coroutine, TaskOwner* owner);
  void KeepFailure();  // stores the current exception
  void End();
  // Both are called while the coroutine is suspended. Suspend returns false when the coroutine was ended instead.
  bool Suspend();
  // True: the coroutine waits, and may already continue elsewhere or be destroyed. False: it can continue here.
  bool WaitFor(TaskCell* awaited);
  // Destroys the object after the coroutine.
  void Keep(std::shared_ptr<void> object) { _kept = std::move(object); }
  void SetHome(Home home, std::string jobName);
  bool AddWaiter(TaskCell& waiter);  // false for a finished task

  // --- For the queue or list that has the waiting coroutine
  bool IsWaiting() const { return _phase == Phase::Waiting; }
  void Resume();  // continues at once; does nothing if the coroutine was ended
  void Post();    // continues on one of the coroutine's threads
  const std::string& JobName() const { return _jobName; }

 protected:
  virtual ~TaskCell();

 private:
  friend class engine::TaskOwner;
  enum class Phase : uint8_t { Running, Waiting, Ended };

  // Several callers may want to continue a waiting coroutine (its wait is over, or it was stopped): only one gets true.
  bool Wake();
  TaskCell* Complete(TaskState state);
  void DestroyCoroutine();
  void CancelCoroutine();
  void LeaveOwner();

  std::atomic<uint32_t> _holders{0};
  std::atomic<uint32_t> _sources{0};
  std::atomic<TaskState> _state{TaskState::Running};
  std::atomic<bool> _claimed{false};
  std::atomic<bool> _tested{false};
  std::atomic<bool> _stopping{false};
  std::atomic<Phase> _phase{Phase::Ended};
  Home _home = Home::Main;
  bool _isCoroutine = false;
  bool _endedCancelled = false;  // the coroutine has ended with TaskCancelled
  std::exception_ptr _failure;

  std::mutex _mutex;             // protects the list of coroutines that wait for this task
  TaskCell* _waiters = nullptr;  // linked by _nextWaiter, the newest first; the list owns them
  TaskCell* _nextWaiter = nullptr;

  std::coroutine_handle<> _coroutine;
  std::string _jobName;
  std::shared_ptr<void> _kept;
  TaskOwner* _owner = nullptr;  // this and the next two: main thread only
  TaskCell* _previousOwned = nullptr;
  TaskCell* _nextOwned = nullptr;
};

template <class Cell>
class CellRef {
 public:
  CellRef() = default;
  explicit CellRef(Cell* cell) : _cell(cell) {
    if (_cell) _cell->Hold();
  }
  CellRef(const CellRef& other) : CellRef(other._cell) {}
  CellRef(CellRef&& other) noexcept : _cell(std::exchange(other._cell, nullptr)) {}
  CellRef& operator=(CellRef other) noexcept {
    std::swap(_cell, other._cell);
    return *this;
  }
  ~CellRef() {
    if (_cell) _cell->Release();
  }

  Cell* Get() const { return _cell; }
  Cell* operator->() const { return _cell; }
  explicit operator bool() const { return _cell != nullptr; }

 private:
  Cell* _cell = nullptr;
};

struct Nothing {};

template <class T>
class ResultCell final : public TaskCell {
 public:
  using Value = std::conditional_t<std::is_void_v<T>, Nothing, T>;

  std::optional<Value> value;
  std::atomic<bool> moved{false};  // a result that can't be copied was moved to its first reader

 private:
  ~ResultCell() override = default;
};

}  // namespace detail
}  // namespace engine
