#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace core {

// A queue, first in, first out. Reuses its memory, so that it rarely allocates.
template <class T>
class EventQueue {
 public:
  bool IsEmpty() const { return _taken == _events.size(); }
  void Push(T event) { _events.push_back(std::move(event)); }
  T Take() {
    T event = std::move(_events[_taken++]);
    if (IsEmpty()) {
      _events.clear();
      _taken = 0;
    }
    return event;
  }

 private:
  std::vector<T> _events;
  size_t _taken = 0;
};

}  // namespace core
