/*
 * Carries a task from its start to its one completion, and moves its coroutine between running,
 * waiting and ended. Completion is claimed once, then Finish publishes the state and posts the
 * waiters, whose queues later call Resume. Stop, a finished wait and a stale queue entry may
 * compete for the same coroutine; the atomic change from Waiting to Running in Wake decides who
 * gets it. References held during the ending steps keep the cell alive while its coroutine is
 * destroyed.
 */
#include "engine/tasks/TaskCell.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/tasks/MainQueue.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "engine/tasks/WorkerPool.h"
#include "engine/tasks/Workers.h"

namespace engine::detail {

namespace {

const Logger kLog = Logger::Get("Tasks");

}  // namespace

TaskCell::~TaskCell() {
  if (State() == TaskState::Failed && !_tested) kLog.Error(_failure, "A task failed and nobody awaited it");
}

// --- The result

void TaskCell::ThrowUnlessDone() {
  MarkTested();
  switch (State()) {
    case TaskState::Running:
      throw InvalidOperation("The task has not finished yet.");
    case TaskState::Failed:
      std::rethrow_exception(_failure);
    case TaskState::Cancelled:
      throw TaskCancelled();
    case TaskState::Done:
      break;
  }
}

void TaskCell::Block() const {
  if (IsMainThread()) throw InvalidOperation("The main thread can't block on a task: await it.");
  _state.wait(TaskState::Running);
}

// Ends the task and returns the coroutines that waited for it, the newest first.
TaskCell* TaskCell::Complete(TaskState state) {
  // AddWaiter checks the state under the same mutex, so a waiter is either in the returned list or
  // refused, never forgotten.
  std::lock_guard lock(_mutex);
  _state.store(state, std::memory_order_release);
  return std::exchange(_waiters, nullptr);
}

void TaskCell::Finish(TaskState state, std::exception_ptr failure) {
  if (failure) _failure = std::move(failure);
  TaskCell* newest = Complete(state);
  _state.notify_all();
  TaskCell* oldest = nullptr;
  // Reverses the list: C, B, A becomes A, B, C, so coroutines are posted in the order in which
  // they began to wait.
  while (newest) {
    TaskCell* next = std::exchange(newest->_nextWaiter, oldest);
    oldest = std::exchange(newest, next);
  }
  while (oldest) {
    // The link is read and cleared before Post, because the waiter may then run on another thread
    // and join another list.
    TaskCell* next = std::exchange(oldest->_nextWaiter, nullptr);
    oldest->Post();
    oldest->Release();
    oldest = next;
  }
}

void TaskCell::Stop() {
  if (State() != TaskState::Running) return;
  CellRef<TaskCell> keep(this);
  // Set before Wake is tried, while Suspend sets the phase before it reads this flag: whichever
  // comes second notices the other.
  _stopping = true;
  if (!_isCoroutine) {
    if (Claim()) Finish(TaskState::Cancelled);
  } else if (_home != Home::Main || !IsMainThread()) {
    // Such a coroutine isn't destroyed here: Resume finds the flag on one of its own threads and
    // cancels it there.
    Post();
  } else if (Wake()) {
    CancelCoroutine();
  }
}

void TaskCell::RemoveSource() {
  if (_sources.fetch_sub(1, std::memory_order_acq_rel) == 1 && Claim()) Finish(TaskState::Cancelled);
}

bool TaskCell::AddWaiter(TaskCell& waiter) {
  std::lock_guard lock(_mutex);
  if (State() != TaskState::Running) return false;
  waiter.Hold();
  waiter._nextWaiter = std::exchange(_waiters, &waiter);
  return true;
}

// --- The coroutine

void TaskCell::Begin(std::coroutine_handle<> coroutine, TaskOwner* owner) {
  _isCoroutine = true;
  _coroutine = coroutine;
  _phase = Phase::Running;
  // Coroutines started on other threads get no owner, because the owner's list belongs to the main
  // thread.
  if (!IsMainThread()) {
    _home = Home::Pool;
  } else if (owner) {
    _owner = owner;
    _nextOwned = std::exchange(owner->_tasks, this);
    if (_nextOwned) _nextOwned->_previousOwned = this;
  }
}

void TaskCell::LeaveOwner() {
  // Makes a repeated call harmless: EndTasks removes the task first, and DestroyCoroutine calls
  // this again.
  if (!_owner) return;
  (_previousOwned ? _previousOwned->_nextOwned : _owner->_tasks) = _nextOwned;
  if (_nextOwned) _nextOwned->_previousOwned = _previousOwned;
  _owner = nullptr;
  _previousOwned = _nextOwned = nullptr;
}

// Works only inside a catch block, since it rethrows the current exception to tell a cancellation
// from a failure.
void TaskCell::KeepFailure() {
  try {
    throw;
  } catch (const TaskCancelled&) {
    _endedCancelled = true;
  } catch (...) {
    _failure = std::current_exception();
  }
}

void TaskCell::End() {
  CellRef<TaskCell> keep(this);
  // Destroys the coroutine's local objects before Finish lets the waiters continue. The promise's
  // reference to the cell goes too, hence `keep`.
  DestroyCoroutine();
  Claim();
  Finish(_endedCancelled ? TaskState::Cancelled : _failure ? TaskState::Failed : TaskState::Done);
}

void TaskCell::DestroyCoroutine() {
  // From here on Wake fails, so entries still in a queue do nothing.
  _phase = Phase::Ended;
  LeaveOwner();
  std::exchange(_coroutine, nullptr).destroy();
}

void TaskCell::CancelCoroutine() {
  CellRef<TaskCell> keep(this);
  DestroyCoroutine();
  Claim();
  Finish(TaskState::Cancelled);
}

bool TaskCell::Wake() {
  Phase waiting = Phase::Waiting;
  return _phase.compare_exchange_strong(waiting, Phase::Running);
}

// Once the phase is Waiting, another thread may continue the coroutine and end it: from then on only what the caller
// holds is safe.
bool TaskCell::Suspend() {
  _phase = Phase::Waiting;
  if (!_stopping) return true;
  if (Wake()) CancelCoroutine();
  return false;
}

bool TaskCell::WaitFor(TaskCell* awaited) {
  CellRef<TaskCell> keep(this);
  CellRef<TaskCell> keepAwaited(awaited);
  // False only if this call wins the coroutine back: when the task finishes just before AddWaiter,
  // that returns false, Wake succeeds, and the coroutine goes on without a detour through a queue.
  return !Suspend() || (awaited && awaited->AddWaiter(*this)) || !Wake();
}

void TaskCell::SetHome(Home home, std::string jobName) {
  _home = home;
  _jobName = std::move(jobName);
}

// --- Posting and resuming

void TaskCell::Post() {
  switch (_home) {
    case Home::Main:
      return MainQueue::Get().Post(*this);
    case Home::Pool:
      return WorkerPool::Short().Post(*this);
    case Home::Long:
      return WorkerPool::Long().Post(*this);
  }
}

void TaskCell::Resume() {
  if (!Wake()) return;
  if (_stopping) {
    CancelCoroutine();
  } else {
    _coroutine.resume();
  }
}

}  // namespace engine::detail
