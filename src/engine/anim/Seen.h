#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {

// A component that knows whether it was visible in a frame. An animator is invisible when its object, with all objects
// below, has such components and none of them was visible.
class ISeen {
 public:
  ENGINE_INTERFACE(ISeen)
  virtual bool IsVisible() const = 0;
  // Whether the answer is also that of all objects below, which then aren't asked.
  virtual bool IsForAllBelow() const { return false; }
};

}  // namespace engine
