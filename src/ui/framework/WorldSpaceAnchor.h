#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace ui {

// Keeps its object on the canvas where the main camera sees a point of the world. Its anchors belong in the middle of a
// parent that fills the canvas.
class WorldSpaceAnchor final : public engine::Component {
 public:
  ENGINE_TYPE(WorldSpaceAnchor)

  void SetAnchorPosition(engine::Vec3 position) { _anchorPosition = position; }

  void OnLateUpdate() override;

 private:
  engine::Vec3 _anchorPosition;
};

}  // namespace ui
