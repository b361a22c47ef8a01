/*
 * Gives a waypoint's entity the whole patrol route as seen from that waypoint: the positions in
 * walking order, and the view points tied to them by index.
 */
#include "battle/raid/spawn/WayPointAuthoring.h"

#include <utility>

#include "battle/rules/world/SpawnPoints.h"
#include "engine/bridge/Conversion.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void WayPointAuthoring::Describe(engine::TypeBuilder<WayPointAuthoring>& t) {
  t.Base<Component>();
  t.Field("_nextPoint", &WayPointAuthoring::_nextPoint);
  t.Field("_viewPoints", &WayPointAuthoring::_viewPoints);
}

void WayPointAuthoring::Convert(engine::ConvertContext& context) {
  const engine::SceneObject* route = Parent();
  // _nextPoint only tells whether there is a route; the order comes from the siblings.
  if (!_nextPoint || !route) return;
  const size_t count = route->ChildCount();
  // Starts at this object and wraps around: with 4 children and sibling index 2, the order is 2,
  // 3, 0, 1. View points store this rotated index.
  const auto pointAt = [&](size_t i) -> const engine::SceneObject& {
    return route->Child((Object().SiblingIndex() + i) % count);
  };
  SpawnPointWaypointsList waypoints;
  for (size_t i = 0; i < count; ++i) waypoints.Add({pointAt(i).Position()});
  SpawnPointViewpointsList viewpoints;
  for (size_t i = 0; i < count; ++i) {
    const auto* waypoint = pointAt(i).Find<WayPointAuthoring>();
    if (!waypoint) break;
    for (const auto& view : waypoint->_viewPoints)
      if (view) viewpoints.Add({static_cast<int32_t>(i), view->Position()});
  }
  context.Add(std::move(waypoints));
  context.Add(std::move(viewpoints));
}

}  // namespace battle
