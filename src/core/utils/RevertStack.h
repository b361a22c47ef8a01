#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/utils/ObjectPool.h"

namespace core {

// The way back out of a change that takes several steps. Each step pushes how to undo it; when a later one fails, the
// caller reverts them all. Without that call nothing is undone. Main thread only: its memory comes from a pool.
class RevertStack {
 public:
  // Gives false when it couldn't undo its step. A function without result always could.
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

  // The newest step first. Stops at the first that fails and leaves the older ones where they are.
  bool RevertAll();

 private:
  PooledCollectionHandle<std::vector<std::function<bool()>>> _stack = StackPool<std::function<bool()>>::Get();
};

}  // namespace core
