/*
 * Calculates where entities are in the world from their own values and those of their parents.
 * Each update first frees the children whose parent is gone, then asks MatrixOf for each placed
 * entity. MatrixOf goes up through the parents and marks finished entities with the number of the
 * pass, so that a stored matrix is calculated once in a pass, whatever the order of the walk.
 */
#include "engine/entity/Transforms.h"

#include "engine/entity/AtRest.h"
#include "engine/entity/World.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rotation.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

Mat4 LocalMatrix(const World& world, Entity entity) {
  const auto* position = world.Get<Position>(entity);
  const auto* rotation = world.Get<Rotation>(entity);
  const auto* scale = world.Get<Scale>(entity);
  return ToMatrix(position ? position->value : Vec3(), rotation ? rotation->value : Quat(),
                  Vec3::One() * (scale ? scale->value : 1.0f));
}

}  // namespace

void Position::Describe(TypeBuilder<Position>& t) {
  t.Field("value", &Position::value);
}
void Rotation::Describe(TypeBuilder<Rotation>& t) {
  t.Field("value", &Rotation::value);
}
void Scale::Describe(TypeBuilder<Scale>& t) {
  t.Field("value", &Scale::value);
}
void Parent::Describe(TypeBuilder<Parent>& t) {
  t.Field("value", &Parent::value);
}
void TransformSystem::Describe(TypeBuilder<TransformSystem>& t) {
  t.Base<System>();
}

Pose PoseOf(const World& world, Entity entity) {
  Pose pose;
  if (world.FollowedPoses() && world.FollowedPoses()->Find(entity, pose)) return pose;
  // This matrix is as old as the last calculation. A child without one gets its own position and
  // rotation, as if it had no parent.
  const auto* matrix = world.Has<Parent>(entity) ? world.Get<WorldMatrix>(entity) : nullptr;
  if (matrix) return ToPose(matrix->value);
  if (const auto* position = world.Get<Position>(entity)) pose.position = position->value;
  if (const auto* rotation = world.Get<Rotation>(entity)) pose.rotation = Normalize(rotation->value);
  return pose;
}

void TransformSystem::OnCreate() {
  _children = NewQuery().All<Parent>().None<AtRest>();
  _placed = NewQuery().All<WorldMatrix>().Any<Position, Rotation, Scale, Parent>().None<AtRest>();
}

void TransformSystem::OnUpdate() {
  World& world = GetWorld();
  // Raised before use, so that the zeros of new entries in _passes don't count as calculated in
  // the first pass.
  ++_pass;
  Each(_children, [&](Entity child) {
    if (!world.Exists(world.Get<Parent>(child)->value)) LeaveParent(child);
  });
  Each(_placed, [&](Entity entity) { MatrixOf(entity); });
}

// The matrix still holds the place from before the parent vanished, so this has to come before the
// new calculation. A child without a matrix keeps its local values, which then count from the
// world's origin.
void TransformSystem::LeaveParent(Entity child) {
  World& world = GetWorld();
  if (const auto* matrix = world.Get<WorldMatrix>(child)) {
    const Pose pose = ToPose(matrix->value);
    const float scale = ScaleOf(matrix->value).x;
    world.Add(child, Position{pose.position});
    world.Add(child, Rotation{pose.rotation});
    if (world.Has<Scale>(child) || std::abs(scale - 1) > 1e-5f) world.Add(child, Scale{scale});
  }
  world.Remove<Parent>(child);
}

Mat4 TransformSystem::MatrixOf(Entity entity, int depth) {
  constexpr int kDeepest = 100;  // ends circles of parents
  World& world = GetWorld();
  auto* matrix = world.Get<WorldMatrix>(entity);
  if (matrix) {
    if (entity.index >= _passes.size()) _passes.resize(entity.index + 1);
    // The mark is set before the parents are visited. In a circle of entities with matrices, the
    // second visit therefore returns the old value and ends the recursion; the depth limit is for
    // those without a matrix, which have no mark.
    if (std::exchange(_passes[entity.index], _pass) == _pass) return matrix->value;
    Pose followed;
    if (world.FollowedPoses() && world.FollowedPoses()->Find(entity, followed)) return matrix->value;
  }
  Mat4 placed = LocalMatrix(world, entity);
  const auto* parent = world.Get<Parent>(entity);
  // The parent's matrix stands on the left, so the local one applies first: a child at x = 1 under
  // an unrotated, unscaled parent at x = 10 lands at x = 11.
  if (parent && world.Exists(parent->value) && depth < kDeepest) placed = MatrixOf(parent->value, depth + 1) * placed;
  if (matrix) matrix->value = placed;
  return placed;
}

}  // namespace engine
