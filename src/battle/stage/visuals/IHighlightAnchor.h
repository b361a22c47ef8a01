#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {
class SceneObject;
}

namespace battle {

// Implemented by a component of a visual that isn't to be highlighted at its root, such as a skinned one, which has its
// root between the figure's feet.
class IHighlightAnchor {
 public:
  ENGINE_INTERFACE(IHighlightAnchor)
  // Returns null if the visual itself is to be highlighted.
  virtual engine::SceneObject* HighlightAnchor() const = 0;
};

}  // namespace battle
