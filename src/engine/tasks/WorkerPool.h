#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "engine/tasks/TaskCell.h"

namespace engine::detail {

// Threads that run coroutines, started on demand. There are two pools: one for short jobs on max(4, processors)
// threads, and one for long jobs, which have a thread of their own, 8 at the same time.
class WorkerPool {
 public:
  static WorkerPool& Short();  // never destroyed
  static WorkerPool& Long();
  static bool IsWorker();  // whether the calling thread belongs to a pool

  void Post(TaskCell& coroutine);
  // Ends the threads when no jobs are left. Returns the names of the jobs that are still running at the deadline.
  std::vector<std::string> End(std::chrono::steady_clock::time_point deadline);

 private:
  WorkerPool(std::string name, size_t mostThreads) : _name(std::move(name)), _mostThreads(mostThreads) {}

  void Work();
  CellRef<TaskCell> TakeNext();  // empty: the thread has to end
  void OnReturned(TaskCell& coroutine);

  const std::string _name;
  const size_t _mostThreads;

  std::mutex _mutex;
  std::condition_variable _posted;
  std::condition_variable _threadEnded;
  std::deque<CellRef<TaskCell>> _queue;
  std::vector<TaskCell*> _running;
  size_t _threads = 0;
  size_t _idle = 0;
  bool _ending = false;
};

}  // namespace engine::detail
