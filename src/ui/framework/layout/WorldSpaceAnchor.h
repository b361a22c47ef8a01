#pragma once

#include "battle/stage/effects/PositionProviders.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace ui {

// Keeps its object at the place on the canvas where the main camera sees a point of the world. The object's anchors
// belong in the middle of a parent that fills the canvas.
class WorldSpaceAnchor final : public engine::Component {
 public:
  ENGINE_TYPE(WorldSpaceAnchor)

  void SetAnchorPosition(engine::Vec3 position) { _anchorPosition = position; }
  // The point follows the source for as long as the source has a position.
  void SetAnchorSource(battle::PositionProviderPtr source) { _worldAnchorSource = std::move(source); }

  // Updates the position. Runs by itself once a frame.
  void ManualUpdate();
  void OnLateUpdate() override { ManualUpdate(); }

 private:
  bool _clampPositionByParent = false;  // keeps the object within its parent, also when the point is behind the camera
  battle::PositionProviderPtr _worldAnchorSource;
  engine::Vec3 _anchorPosition;
};

}  // namespace ui
