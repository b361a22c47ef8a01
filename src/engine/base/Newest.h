#pragma once

#include <utility>

namespace engine {

// Lets everybody find the newest object of a class of which there is one at a time; when that ends, it is the one
// before it again. Stands last among the members:
//
//   Newest<SceneHost> _newest{this};
template <class T>
class Newest {
 public:
  explicit Newest(T* object) : _previous(std::exchange(_newest, object)) {}
  Newest(const Newest&) = delete;
  Newest& operator=(const Newest&) = delete;
  ~Newest() { _newest = _previous; }

  // Null when there is none.
  static T* Get() { return _newest; }

 private:
  static inline T* _newest = nullptr;
  T* _previous;
};

}  // namespace engine
