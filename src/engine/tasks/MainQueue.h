#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "engine/tasks/TaskCell.h"

namespace engine::detail {

// Functions and coroutines that run in step 1 of the next frame.
class MainQueue {
 public:
  static MainQueue& Get();  // never destroyed

  void Post(std::function<void()> f);
  void Post(TaskCell& coroutine);
  // Runs everything that was posted before this call. An exception is logged, and the next function runs.
  void Run();
  // Ends the coroutines and removes the functions.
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
