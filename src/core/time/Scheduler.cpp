/*
 * Keeps the scheduled calls in one list and compares their times with the corrected clock on each
 * sparse update. Finished and cancelled tasks are only marked at first, and leave the list at the
 * end of the pass.
 */
#include "core/time/Scheduler.h"

#include <exception>
#include <utility>

#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"

namespace core {

std::shared_ptr<ScheduledTask> Scheduler::Schedule(std::function<void()> action, engine::Duration delay) {
  return Schedule(std::move(action), DateTimeUtils::UtcNow() + delay);
}

std::shared_ptr<ScheduledTask> Scheduler::Schedule(std::function<void()> action, engine::UtcTime time) {
  return _tasks.emplace_back(new ScheduledTask(std::move(action), time));
}

void Scheduler::SparseTick(float) {
  static const engine::Logger kLog = engine::Logger::Get("Scheduler");
  // Runs backwards: tasks that an action adds have their turn next time.
  for (size_t i = _tasks.size(); i-- > 0;) {
    if (i >= _tasks.size()) continue;  // an action has called Cleanup
    // The copied pointer keeps the task and its callback alive when the action calls Cleanup,
    // which empties the list.
    const std::shared_ptr<ScheduledTask> task = _tasks[i];
    if (!task->_disposed && task->_time <= DateTimeUtils::UtcNow()) {
      try {
        if (task->_callback) task->_callback();
        // Not reached when the callback throws, so the task stays for another try.
        task->_disposed = true;
      } catch (const std::exception& exception) {
        kLog.Error(exception, "A scheduled call failed");
      }
    }
  }
  std::erase_if(_tasks, [](const std::shared_ptr<ScheduledTask>& task) { return task->_disposed; });
}

void Scheduler::Cleanup() {
  for (const std::shared_ptr<ScheduledTask>& task : _tasks) task->Dispose();
  _tasks.clear();
}

}  // namespace core
