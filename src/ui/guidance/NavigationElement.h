#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Label;
}

namespace ui {

class WorldSpaceAnchor;

// A mark on the screen over a point of the world. It stays at the edge of the screen while the point is out of view.
class NavigationElement final : public engine::Component {
 public:
  ENGINE_TYPE(NavigationElement)

  // `distance` is in metres; 0 and less: the mark tells no distance.
  void Show(engine::Vec3 position, float distance);
  engine::Vec3 Position() const { return _position; }

 private:
  engine::Ref<WorldSpaceAnchor> _anchor;
  engine::Ref<engine::SceneObject> _distance;
  engine::Ref<engine::Label> _distanceLabel;
  engine::Vec3 _position;
  int _shownDistance = 0;
};

}  // namespace ui
