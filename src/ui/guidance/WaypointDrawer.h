#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class LineRenderer;
}

namespace ui {

// Draws the way to a target a little above the ground.
class WaypointDrawer final : public engine::Component {
 public:
  ENGINE_TYPE(WaypointDrawer)
  void SetPoints(std::vector<engine::Vec3> points) const;
  void Clear() const { SetPoints({}); }

 private:
  engine::Ref<engine::LineRenderer> _lineRenderer;
  float _moveUpAboveGround = 0.25f;  // metres
};

}  // namespace ui
