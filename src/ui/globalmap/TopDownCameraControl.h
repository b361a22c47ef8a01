#pragma once

#include <limits>
#include <optional>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class Camera;
}

namespace ui {

// Lets the player drag the ground below a camera that looks down, within bounds.
class TopDownCameraControl final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(TopDownCameraControl)

  void SetCamera(engine::Camera* camera);
  // Limits the position of the camera, except for its height.
  void SetCameraBounds(const engine::Aabb& bounds) { _cameraBounds = bounds; }

  engine::PointerKinds Handles() const override { return engine::Pointer::AnyDrag; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  static constexpr float kInfinity = std::numeric_limits<float>::infinity();

  engine::Ref<engine::Camera> _camera;
  engine::Aabb _cameraBounds = {{-kInfinity, -kInfinity, -kInfinity}, {kInfinity, kInfinity, kInfinity}};
  std::optional<engine::Vec3> _lastPositionInBounds;
};

}  // namespace ui
