/*
 * Ends the coroutines linked to an object by taking the newest off its list until none is left.
 */
#include "engine/tasks/TaskOwner.h"

#include "engine/log/Log.h"
#include "engine/tasks/TaskCell.h"

namespace engine {

void TaskOwner::EndTasks() {
  while (_tasks) {
    detail::CellRef<detail::TaskCell> task(_tasks);
    // Unlinking first lets the loop advance even when Stop can't end a running coroutine yet.
    task->LeaveOwner();
    task->Stop();
  }
}

TaskOwner::~TaskOwner() {
  if (!_tasks) return;
  Logger::Get("Tasks").Error(
      "An owner went before its tasks, which use its members: its destructor must call EndTasks first");
  EndTasks();
}

}  // namespace engine
