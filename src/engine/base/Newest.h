#pragma once

#include <utility>

namespace engine {

// Gives access to the newest object of a class that usually has a single object; when that is destroyed, to the
// previous one. Has to be the last member of the class:
//
//   Newest<SceneHost> _newest{this};
template <class T>
class Newest {
 public:
  explicit Newest(T* object) : _previous(std::exchange(_newest, object)) {}
  Newest(const Newest&) = delete;
  Newest& operator=(const Newest&) = delete;
  ~Newest() { _newest = _previous; }

  // Null when there is no object.
  static T* Get() { return _newest; }

 private:
  static inline T* _newest = nullptr;
  T* _previous;
};

}  // namespace engine
