/*
 * Moves a camera sideways so that the ground seems to follow the player's drag. Each drag event is
 * converted to a shift on the plane at height 0, and the camera moves by the opposite shift if the
 * result lies within the bounds.
 */
#include "ui/globalmap/TopDownCameraControl.h"

#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

using engine::Vec3;

void TopDownCameraControl::Describe(engine::TypeBuilder<TopDownCameraControl>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_camera", &TopDownCameraControl::_camera);
}

void TopDownCameraControl::SetCamera(engine::Camera* camera) {
  _camera = camera;
}

// Returns the point at height 0 that the camera shows at a screen point, or the origin when it shows the sky there.
static Vec3 FindGround(const engine::Camera& camera, engine::Vec2 screenPoint) {
  const engine::Ray ray = camera.ScreenPointToRay(screenPoint);
  // From height 20 with a direction y of -0.5 the distance is 40. A level ray gives no finite
  // distance and a rising one a negative distance, so both end at the origin.
  const float distance = -ray.origin.y / ray.direction.y;
  return distance > 0 && std::isfinite(distance) ? ray.At(distance) : Vec3();
}

void TopDownCameraControl::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  if (kind != engine::Pointer::Drag || !_camera) return;
  engine::Transform& transform = _camera->GetTransform();
  const Vec3 dragged = FindGround(*_camera, e.position + e.delta) - FindGround(*_camera, e.position);
  const Vec3 position = transform.Position();
  // If the ground point shifts by +2 in x, a camera at x 10 goes to 8.
  const Vec3 candidate = {position.x - dragged.x, position.y, position.z - dragged.z};
  // The test is made at height 0, so the bounds must include that height.
  if (_cameraBounds.Contains({candidate.x, 0, candidate.z})) {
    _lastPositionInBounds = candidate;
    transform.SetPosition(candidate);
  } else if (_lastPositionInBounds) {
    transform.SetPosition(*_lastPositionInBounds);
  }
}

}  // namespace ui
