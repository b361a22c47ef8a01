/*
 * Forwards the calls on a task handle that don't depend on the result type to its shared cell;
 * state queries and result checks take an empty handle for a cancelled task. The waits at the end
 * have the suspended coroutine posted to a queue instead of resuming it directly.
 */
#include "engine/tasks/Task.h"

#include "engine/base/Error.h"
#include "engine/tasks/Workers.h"

namespace engine {

TaskState AnyTask::State() const {
  if (!_cell) return TaskState::Cancelled;
  const TaskState state = _cell->State();
  if (state == TaskState::Failed) _cell->MarkTested();
  return state;
}

void AnyTask::Stop() const {
  if (_cell) _cell->Stop();
}

// Waits with Settled, which doesn't throw, so one failure can't cut short the wait for the others.
Task<> WhenAll(std::vector<AnyTask> tasks) {
  for (const AnyTask& task : tasks)
    if (!task.IsFinished()) co_await detail::Settled(task);
  for (const AnyTask& task : tasks) task.State();  // failures after the first count as seen, too
  for (const AnyTask& task : tasks) detail::ThrowUnlessDone(task);
}

namespace detail {

void ThrowUnlessDone(const AnyTask& task) {
  if (!task._cell) throw TaskCancelled();
  task._cell->ThrowUnlessDone();
}

void Block(const AnyTask& task) {
  if (task._cell) task._cell->Block();
}

void KeepWith(const AnyTask& task, std::shared_ptr<void> object) {
  task._cell->Keep(std::move(object));
}

// A stopped task is already claimed, so a late result for it is dropped silently; otherwise a
// second completion throws.
void CheckFirst(const TaskCell& cell, bool first) {
  if (!first && !cell.WasStopped()) throw InvalidOperation("The task was completed before.");
}

void ThrowTaken() {
  throw InvalidOperation("The result of the task went to another who awaited it.");
}

// Calls `f` after the task. The owner is there for its lifetime: a coroutine ends with its first argument.
static Task<> CallAfter(TaskOwner&, AnyTask task, std::function<void()> f) {
  co_await Settled(std::move(task));
  f();
}

void CallWhenFinished(TaskOwner& owner, AnyTask task, std::function<void()> f) {
  if (!IsMainThread()) throw InvalidOperation("Only the main thread can wait on behalf of an owner.");
  CallAfter(owner, std::move(task), std::move(f));
}

void Settled::Begin(TaskCell& coroutine) {
  // A task that finished in the meantime accepts no waiter and would never post this coroutine, so
  // it is posted here.
  if (!_task._cell || !_task._cell->AddWaiter(coroutine)) coroutine.Post();
}

void GoTo::Begin(TaskCell& coroutine) {
  // Must come before Post, which chooses the queue by the home.
  coroutine.SetHome(_home, std::move(_jobName));
  coroutine.Post();
}

}  // namespace detail
}  // namespace engine
