/*
 * Moves each follower to the pose of its source entity on every update, working from the source's
 * world matrix. Only position and rotation are taken over.
 */
#include "battle/rules/items/CopyTransformFromEntity.h"

#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Matrix.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CopyTransformFromEntitySystem::Describe(engine::TypeBuilder<CopyTransformFromEntitySystem>& t) {
  t.Base<engine::System>();
}
void CopyTransformFromEntitySystem::Place(engine::SystemPlace& p) {
  p.In("TransformGroup").Before("TransformSystem");
}

void CopyTransformFromEntitySystem::OnCreate() {
  _followers = NewQuery().All<CopyTransformFromEntity, engine::Position, engine::Rotation>();
}

void CopyTransformFromEntitySystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_followers, [&](engine::Entity follower) {
    const auto* source = world.Get<engine::WorldMatrix>(world.Get<CopyTransformFromEntity>(follower)->Source);
    // A source that is gone, or has no world matrix, leaves the follower's last pose as it is, and
    // the other followers are still served.
    if (!source) return;
    const engine::Pose pose = ToPose(source->value);
    world.Get<engine::Position>(follower)->value = pose.position;
    world.Get<engine::Rotation>(follower)->value = pose.rotation;
  });
}

}  // namespace battle
