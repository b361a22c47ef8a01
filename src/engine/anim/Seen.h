#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {

// What can tell whether it was in a picture. An animator is unseen when it has such components at or below its object,
// and none was.
class ISeen {
 public:
  ENGINE_INTERFACE(ISeen)
  virtual bool IsVisible() const = 0;
};

}  // namespace engine
