/*
 * Checks that a world update turns local positions, rotations and scales into world matrices along
 * a chain of parents. Each test builds a small hierarchy, updates the world and compares places
 * read from the matrices.
 */
#include <gtest/gtest.h>

#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Matrix.h"

namespace engine {
namespace {

class TransformTest : public testing::Test {
 protected:
  ~TransformTest() override { world.Dispose(); }

  // Moves the origin through the matrix, which gives the world position of the entity.
  Vec3 PlaceOf(Entity entity) { return TransformPoint(world.Get<WorldMatrix>(entity)->value, {}); }

  SystemRegistry none;
  World& world = Worlds::Create("Test", WorldKind::Plain, none);
};

void ExpectNear(Vec3 a, Vec3 b) {
  EXPECT_NEAR(a.x, b.x, 1e-5);
  EXPECT_NEAR(a.y, b.y, 1e-5);
  EXPECT_NEAR(a.z, b.z, 1e-5);
}

// The child was created before its parents, and the entity between them has no matrix.
TEST_F(TransformTest, ParentsComeBeforeChildren) {
  // A quaternion of zeros is not a valid rotation. The scale expected at the end shows that it
  // does not spoil the result.
  const Entity child = world.Create(Position{{0, 0, 1}}, Rotation{{0, 0, 0, 0}}, WorldMatrix{});
  const Entity sibling = world.Create(Position{{0, 0, 2}}, WorldMatrix{});
  const Entity between = world.Create(Position{{1, 0, 0}}, Scale{2});
  const Entity top = world.Create(Position{{10, 0, 0}}, Rotation{Quat::Euler(0, 90, 0)}, WorldMatrix{});
  world.Add(child, Parent{between});
  world.Add(sibling, Parent{between});
  world.Add(between, Parent{top});
  world.Update(0.01);
  // Scaled by 2 and moved by 1, the child is at (1, 0, 2) below the top. The turn of 90 degrees
  // makes that (2, 0, -1), and the top adds 10 to x.
  ExpectNear(PlaceOf(child), {12, 0, -1});
  ExpectNear(PlaceOf(sibling), {14, 0, -1});
  ExpectNear(PoseOf(world, child).position, {12, 0, -1});

  world.Destroy(between);
  world.Update(0.01);
  // A child whose parent is gone becomes free but keeps its world pose, so the scale it had
  // inherited is now its own.
  EXPECT_FALSE(world.Has<Parent>(child));
  ExpectNear(world.Get<Position>(child)->value, {12, 0, -1});
  ExpectNear(PlaceOf(child), {12, 0, -1});
  EXPECT_NEAR(world.Get<Scale>(child)->value, 2, 1e-5);
}

TEST_F(TransformTest, ParentsInACircleEnd) {
  const Entity a = world.Create(Position{{1, 0, 0}});
  const Entity b = world.Create(Position{{1, 0, 0}}, Parent{a});
  const Entity seen = world.Create(Parent{a}, WorldMatrix{});
  world.Add(a, Parent{b});
  world.Update(0.01);
  // The update must return although a and b are parents of each other. One parent alone would give
  // x = 1, so more than 1 shows that both were counted.
  EXPECT_GT(PlaceOf(seen).x, 1);
}

}  // namespace
}  // namespace engine
