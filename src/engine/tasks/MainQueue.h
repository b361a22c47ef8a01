#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "engine/tasks/TaskCell.h"

namespace engine::detail {

// What waits for step 1 of the next frame: functions, and coroutines that can go on.
class MainQueue {
 public:
  static MainQueue& Get();  // never destroyed

  void Post(std::function<void()> f);
  void Post(TaskCell& coroutine);
  // Runs what was posted before this call. A function that throws is logged and costs nobody else.
  void Run();
  // Ends the coroutines, forgets the functions.
  void Clear();

 private:
  struct Entry {
    explicit Entry(std::function<void()>&& f) : function(std::move(f)) {}
    explicit Entry(TaskCell& cell) : coroutine(&cell) {}

    std::function<void()> function;
    CellRef<TaskCell> coroutine;
  };

  std::mutex _mutex;
  std::vector<Entry> _posted;
  std::vector<Entry> _running;
};

}  // namespace engine::detail
