#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/utils/ObjectPool.h"

namespace core {

// Undoes a change of several steps. Each step pushes a function that undoes it; when a later step fails, the caller
// calls RevertAll. Without that call nothing is undone. Main thread only, because the memory comes from a pool.
class RevertStack {
 public:
  // `undo` returns false when it fails. A function without a result always succeeds.
  template <class F>
  void Push(F undo) {
    if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
      _stack->emplace_back([undo = std::move(undo)]() mutable {
        undo();
        return true;
      });
    } else {
      _stack->emplace_back(std::move(undo));
    }
  }

  // Undoes the newest step first. Stops at the first failure and keeps the older functions.
  bool RevertAll();

 private:
  PooledCollectionHandle<std::vector<std::function<bool()>>> _stack = StackPool<std::function<bool()>>::Get();
};

}  // namespace core
