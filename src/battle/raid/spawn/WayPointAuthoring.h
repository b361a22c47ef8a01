#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Transform.h"

namespace battle {

// A waypoint of a bot's patrol. The waypoints of a route are the children of one object, in their order, and the bot
// walks in a circle; it begins at the waypoint that its SpawnPointAuthoring names, whose entity gets the whole route.
class WayPointAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(WayPointAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<engine::SceneObject> _nextPoint;              // null: no route
  std::vector<engine::Ref<engine::Transform>> _viewPoints;  // points that the bot looks at from here
};

}  // namespace battle
