#include "ui/guidance/WaypointDrawer.h"

#include "engine/render/Renderers.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void WaypointDrawer::Describe(engine::TypeBuilder<WaypointDrawer>& t) {
  t.Base<engine::Component>();
  t.Field("_lineRenderer", &WaypointDrawer::_lineRenderer);
  t.Field("_moveUpAboveGround", &WaypointDrawer::_moveUpAboveGround);
}

void WaypointDrawer::SetPoints(std::vector<engine::Vec3> points) const {
  for (engine::Vec3& point : points) point.y += _moveUpAboveGround;
  _lineRenderer->SetWorldSpace(true);
  _lineRenderer->SetPoints(std::move(points));
}

}  // namespace ui
