#pragma once

#include <optional>

#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/math/Types.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Component.h"

namespace battle {

// On the visual of an object that players can use: colliders to be used instead of a box around the visual.
class InteractiveObjectColliders final : public engine::Component {
 public:
  ENGINE_TYPE(InteractiveObjectColliders)
  const engine::SceneCollider* InteractiveCollider() const { return _interactiveCollider.Get(); }
  const engine::SceneCollider* EnvironmentCollider() const { return _environmentCollider.Get(); }

 private:
  engine::Ref<engine::SceneCollider> _interactiveCollider;  // players look at it and reach for it
  engine::Ref<engine::SceneCollider> _environmentCollider;  // stops characters and shots; only beside the other one
};

// The body of an object that players can use, in the space of its visual. Objects with the same visual can share it.
struct InteractiveObjectShape {
  engine::Aabb Bounds;                   // of what is drawn
  engine::Collider InteractionCollider;  // empty: the bounds
  engine::Collider EnvironmentCollider;  // may be empty
  std::optional<SurfaceMaterial> EnvironmentMaterial;
  std::optional<engine::ShapeSettings> FallingBody;  // while it falls, instead of the usual settings

  // Measures an active visual.
  static InteractiveObjectShape Of(engine::SceneObject& visual);
};

}  // namespace battle
