#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "engine/tasks/TaskCell.h"

namespace engine::detail {

// Threads that run coroutines, started as they are needed. There are two: one for short work on max(4, processors)
// threads, one for long jobs, which get a thread to themselves, 8 at once.
class WorkerPool {
 public:
  static WorkerPool& Short();  // never destroyed
  static WorkerPool& Long();
  static bool IsWorker();  // the calling thread belongs to a pool

  void Post(TaskCell& coroutine);
  // Lets the threads end once nothing is left to do; gives the names of the jobs that run on after the deadline.
  std::vector<std::string> End(std::chrono::steady_clock::time_point deadline);

 private:
  WorkerPool(std::string name, size_t mostThreads) : _name(std::move(name)), _mostThreads(mostThreads) {}

  void Work();
  CellRef<TaskCell> TakeNext();  // empty: the thread shall end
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
