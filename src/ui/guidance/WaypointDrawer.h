#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Template.h"

namespace engine {
class LineRenderer;
}

namespace ui {

// Draws the way to a target a little above the ground, and a look of its own at the target.
class WaypointDrawer final : public engine::Component {
 public:
  ENGINE_TYPE(WaypointDrawer)
  void SetPoints(std::vector<engine::Vec3> points) const;
  void Clear();

  // Shows the template with that address at the target: call it once a frame. An empty address shows nothing.
  void ShowDestination(engine::Vec3 position, float radius, const std::string& address);

  void OnDestroy() override { Clear(); }

 private:
  void ReleaseDestination();

  engine::Ref<engine::LineRenderer> _lineRenderer;
  float _moveUpAboveGround = 0.25f;  // metres
  engine::Vec3 _targetPosition;      // where the look is, and its radius
  float _targetRadius = 0;
  std::string _destinationAddress;
  std::optional<engine::InstanceLoad> _destinationLoad;  // until its end
  engine::Ref<engine::SceneObject> _destination;
};

}  // namespace ui
