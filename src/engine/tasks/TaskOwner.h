#pragma once

namespace engine {

namespace detail {
class TaskCell;
}

// Base of every class with coroutines as members: coroutines that were started on the main thread end with their
// object. A coroutine that is a free function belongs to its first argument in the same way. Main thread only.
//
// Coroutines use the object's members, so they have to end first: scopes call EndTasks for their services, the scene
// layer for its components; every other class has to call it at the start of its destructor.
class TaskOwner {
 public:
  TaskOwner() = default;
  TaskOwner(const TaskOwner&) = delete;
  TaskOwner& operator=(const TaskOwner&) = delete;

  // Destroys the waiting coroutines with their local objects at once; coroutines that await them get TaskCancelled. A
  // running coroutine, which has called this function, ends at its next wait.
  void EndTasks();

 protected:
  ~TaskOwner();

 private:
  friend class detail::TaskCell;

  detail::TaskCell* _tasks = nullptr;  // the newest first
};

}  // namespace engine
