#include "engine/tasks/TaskOwner.h"

#include "engine/tasks/TaskCell.h"
#include "engine/tasks/TaskLog.h"

namespace engine {

void TaskOwner::EndTasks() {
  while (_tasks) {
    detail::CellRef<detail::TaskCell> task(_tasks);
    task->LeaveOwner();
    task->Stop();
  }
}

TaskOwner::~TaskOwner() {
  if (!_tasks) return;
  detail::LogFailure("An owner went before its tasks, which use its members: its destructor must call EndTasks first",
                     nullptr);
  EndTasks();
}

}  // namespace engine
