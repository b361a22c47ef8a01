/*
 * Pops each undo function before calling it, so a failed one is not repeated.
 */
#include "core/utils/RevertStack.h"

namespace core {

bool RevertStack::RevertAll() {
  while (!_stack->empty()) {
    std::function<bool()> undo = std::move(_stack->back());
    _stack->pop_back();
    if (!undo()) return false;
  }
  return true;
}

}  // namespace core
