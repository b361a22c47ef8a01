/*
 * Passes the points of a way to a line renderer and keeps one instance of a template at the
 * target. Repeated ShowDestination calls start the load, pick up its result and then move or
 * resize the instance. Clear empties the line and releases the instance.
 */
#include "ui/guidance/WaypointDrawer.h"

#include "engine/math/Vector.h"
#include "engine/render/Renderers.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "ui/guidance/HighlightZoneMarkerManager.h"

namespace ui {

void WaypointDrawer::Describe(engine::TypeBuilder<WaypointDrawer>& t) {
  t.Base<engine::Component>();
  t.Field("_lineRenderer", &WaypointDrawer::_lineRenderer);
  t.Field("_moveUpAboveGround", &WaypointDrawer::_moveUpAboveGround);
}

void WaypointDrawer::SetPoints(std::vector<engine::Vec3> points) const {
  // The vector is the method's own copy, so the caller's points keep their height.
  for (engine::Vec3& point : points) point.y += _moveUpAboveGround;
  _lineRenderer->SetWorldSpace(true);
  _lineRenderer->SetPoints(std::move(points));
}

void WaypointDrawer::Clear() {
  // Clear also runs from OnDestroy, when the renderer may be gone.
  if (_lineRenderer) SetPoints({});
  ReleaseDestination();
}

void WaypointDrawer::ShowDestination(engine::Vec3 position, float radius, const std::string& address) {
  if (address != _destinationAddress) {
    ReleaseDestination();
    _destinationAddress = address;
    if (!address.empty())
      _destinationLoad = engine::InstantiateAsync(address, &Object(), engine::Place(engine::Pose{position}));
  }
  // A new instance gets its position and radius even if they equal the last target's, since it has
  // had neither set from here.
  const bool isNew = _destinationLoad && _destinationLoad->IsDone();
  if (isNew) {
    _destination = _destinationLoad->Result().object;
    _destinationLoad.reset();
  }
  if (!_destination) return;
  if (isNew || position != _targetPosition) _destination->GetTransform().SetPosition(position);
  if (isNew || radius != _targetRadius) RadiusToScale::SetRadius(*_destination, radius);
  _targetPosition = position;
  _targetRadius = radius;
}

void WaypointDrawer::ReleaseDestination() {
  _destinationLoad.reset();
  engine::ReleaseInstance(_destination);
  _destination = {};
  // Without this, asking for the same address again would look unchanged and load nothing.
  _destinationAddress.clear();
}

}  // namespace ui
