/*
 * Moves poses between entities and the scene objects that their Ref<Transform> refers to, with one
 * system per direction. Both look the object up again at each visit and pass over entities that no
 * longer have one. The first system also hands the world a lookup that reads an object's pose on
 * request, independent of the copy in OnUpdate.
 */
#include "engine/bridge/TransformCopy.h"

#include "engine/entity/AtRest.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Matrix.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

// Null in two cases: the entity has no reference, or its reference yields no object.
Transform* ObjectOf(const World& world, Entity entity) {
  const auto* object = world.Get<Ref<Transform>>(entity);
  return object ? object->Get() : nullptr;
}

class FollowedObjects final : public IFollowedPoses {
 public:
  explicit FollowedObjects(const World& world) : _world(world) {}

  // Leaves `pose` untouched when it returns false. The tag is checked at each call, because the
  // direction may have changed since.
  bool Find(Entity entity, Pose& pose) const override {
    const Transform* object = _world.Has<CopyFromObject>(entity) ? ObjectOf(_world, entity) : nullptr;
    if (object) pose = object->WorldPose();
    return object != nullptr;
  }

 private:
  const World& _world;
};

}  // namespace

void CopyFromObjectSystem::Describe(TypeBuilder<CopyFromObjectSystem>& t) {
  t.Base<System>();
}
void CopyFromObjectSystem::OnCreate() {
  _followers = NewQuery().All<CopyFromObject, Ref<Transform>>();
  GetWorld().SetFollowedPoses(std::make_shared<FollowedObjects>(GetWorld()));
}
void CopyFromObjectSystem::OnUpdate() {
  World& world = GetWorld();
  Each(_followers, [&](Entity entity) {
    const Transform* object = ObjectOf(world, entity);
    if (!object) return;
    const Pose pose = object->WorldPose();
    const auto* scale = world.Get<Scale>(entity);
    // The size comes from the entity's own Scale, not from the object: a Scale of 2 gives (2, 2,
    // 2), none gives (1, 1, 1).
    world.Add(entity, WorldMatrix{ToMatrix(pose.position, pose.rotation, Vec3::One() * (scale ? scale->value : 1))});
    // The pose is in world space, so a child gets only the matrix.
    if (world.Has<Parent>(entity)) return;
    world.Add(entity, Position{pose.position});
    world.Add(entity, Rotation{pose.rotation});
  });
}

void CopyToObjectSystem::Describe(TypeBuilder<CopyToObjectSystem>& t) {
  t.Base<System>();
}
void CopyToObjectSystem::OnCreate() {
  _leaders = NewQuery().All<CopyToObject, Ref<Transform>>().None<AtRest>();
}
void CopyToObjectSystem::OnUpdate() {
  const World& world = GetWorld();
  Each(_leaders, [&](Entity entity) {
    Transform* object = ObjectOf(world, entity);
    if (!object) return;
    const auto* matrix = world.Get<WorldMatrix>(entity);
    // Without a WorldMatrix, the pose comes from PoseOf instead.
    object->SetPose(matrix ? ToPose(matrix->value) : PoseOf(world, entity));
  });
}

}  // namespace engine
