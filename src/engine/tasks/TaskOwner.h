#pragma once

namespace engine {

namespace detail {
class TaskCell;
}

// Base of every class with coroutines as members: those begun on the main thread end with their object. A free function
// that is a coroutine belongs to its first argument in the same way. Main thread only.
//
// The coroutines use the object's members, so they have to go first: scopes call EndTasks for their services, the scene
// layer for its components; every other class calls it first thing in its destructor.
class TaskOwner {
 public:
  TaskOwner() = default;
  TaskOwner(const TaskOwner&) = delete;
  TaskOwner& operator=(const TaskOwner&) = delete;

  // Destroys the waiting coroutines on the spot: their guards are released, no further line of them runs, and those who
  // await them get TaskCancelled. One that is running (it called this) ends at its next wait.
  void EndTasks();

 protected:
  ~TaskOwner();

 private:
  friend class detail::TaskCell;

  detail::TaskCell* _tasks = nullptr;  // the newest first
};

}  // namespace engine
