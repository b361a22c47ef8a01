/*
 * Collects what an object's visual says about its physical form: the bounds of what is drawn,
 * optional colliders with a surface material, and settings for falling. Of gathers these, and
 * Convert moves each collider from its own scene object into the visual's space, so that the
 * result doesn't depend on where the visual stands.
 */
#include "battle/rules/world/InteractiveObjectShape.h"

#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/SceneObjectExtensions.h"
#include "engine/math/Rotation.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void InteractiveObjectColliders::Describe(engine::TypeBuilder<InteractiveObjectColliders>& t) {
  t.Base<engine::Component>();
  t.Field("_interactiveCollider", &InteractiveObjectColliders::_interactiveCollider);
  t.Field("_environmentCollider", &InteractiveObjectColliders::_environmentCollider);
}

// Converts the scene's collider to one that is placed relative to the visual.
static engine::Collider Convert(const engine::SceneCollider* source, const engine::SceneObject& visual,
                                const engine::CollisionFilter& filter) {
  engine::Collider collider = source ? source->ConvertCollider(filter) : engine::Collider();
  // A collider on the visual itself is already in the right space, and an empty one has nothing to
  // move.
  if (!collider || &source->Object() == &visual) return collider;
  const engine::Pose pose{visual.Position(), visual.Rotation()};
  const engine::SceneObject& object = source->Object();
  // With an unrotated visual at x = 10 and the collider's object at x = 12, the part is placed at
  // x = 2.
  const engine::Collider::Part part{
      collider, {InverseTransformPoint(pose, object.Position()), Inverse(pose.rotation) * object.Rotation()}};
  return engine::Collider::Compound({&part, 1}, filter);
}

InteractiveObjectShape InteractiveObjectShape::Of(engine::SceneObject& visual) {
  using namespace InteractiveObjectCollidersUtils;
  InteractiveObjectShape shape{.Bounds = SceneObjectExtensions::CalculateRenderLocalBounds(visual)};
  // The environment collider is read only together with an interactive one; without that, the
  // shape keeps just its bounds.
  if (const auto* own = visual.FindBelow<InteractiveObjectColliders>(); own && own->InteractiveCollider()) {
    shape.InteractionCollider = Convert(own->InteractiveCollider(), visual, kInteractionFilter);
    shape.EnvironmentCollider = Convert(own->EnvironmentCollider(), visual, kEnvironmentFilter);
    const auto* surface =
        own->EnvironmentCollider() ? own->EnvironmentCollider()->Find<SurfaceMaterialAuthoring>() : nullptr;
    if (surface) shape.EnvironmentMaterial = surface->Material();
  }
  const auto* body = visual.FindBelow<engine::PhysicsShape>();
  if (body && body->Shared()) shape.FallingBody = body->Settings();
  return shape;
}

}  // namespace battle
