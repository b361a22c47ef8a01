/*
 * Saves a world that holds one entity for each collider in a list, clears it, loads the bytes back
 * and compares what returns with the originals. The same bytes are then damaged one at a time and
 * loaded again, to see that a bad file leaves nothing half loaded behind.
 */
#include <gtest/gtest.h>

#include "engine/entity/WorldFile.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/BodyFile.h"
#include "engine/testing/LogCapture.h"

namespace engine {
namespace {

TEST(BodyFile, CollidersOfAllKindsComeBack) {
  const CollisionFilter filter{4, 128, -2};
  const PhysicsMaterial material{
      .friction = 0.25f, .frictionRule = CombineRule::Minimum, .response = CollisionResponse::Trigger, .tags = 9};
  const Collider box = Collider::Box({{1, 2, 3}, {4, 5, 6}, Quat::Euler(0, 30, 0), 0.1f}, filter, material);
  const Collider mesh = Collider::Mesh({{0, 0, 0}, {1, 0, 0}, {0, 0, 1}}, {0, 1, 2}, filter, material);
  const Collider::Part parts[] = {{mesh, {{0, 1, 0}, {}}}, {Collider::Sphere({{1, 0, 0}, 2}), {}}};
  // The default collider is an empty one and tests false. It must survive the round trip too, but
  // has no filter or material to compare, so the loop below skips those checks for it.
  const Collider colliders[] = {box, mesh, Collider::Capsule({{0, 0, 0}, {0, 1, 0}, 0.3f}), Collider(),
                                Collider::Compound(parts, filter)};

  LogCapture log;
  const SystemRegistry none;
  World& world = Worlds::Create("Test", WorldKind::Plain, none);
  WorldFile file;
  AddPhysicsFileTypes(file);
  for (const Collider& collider : colliders) world.Create(InPhysics{}, collider);
  const std::vector<uint8_t> bytes = file.Save(world);
  world.Entities().Clear();
  ASSERT_TRUE(file.Load(bytes, world));

  const std::vector<Entity> loaded = EntityQuery(world.NewQuery().All<Collider, InPhysics>()).ToList();
  ASSERT_EQ(loaded.size(), std::size(colliders));
  // Pairing by index needs the query to list the loaded entities in the order in which they were
  // created.
  for (size_t i = 0; i < loaded.size(); ++i) {
    const Collider& collider = *world.Get<Collider>(loaded[i]);
    EXPECT_EQ(collider.Kind(), colliders[i].Kind());
    EXPECT_LT(Length(collider.LocalBounds().min - colliders[i].LocalBounds().min), 1e-5f);
    EXPECT_LT(Length(collider.LocalBounds().max - colliders[i].LocalBounds().max), 1e-5f);
    if (!collider) continue;
    EXPECT_EQ(collider.Filter(), colliders[i].Filter());
    EXPECT_EQ(collider.Material(), colliders[i].Material());
  }
  // Entry 4 is the compound. Its first part is the mesh, so three indices show that nested
  // geometry was saved as well.
  EXPECT_EQ(world.Get<Collider>(loaded[4])->Parts()[0].collider.Indices().size(), 3u);

  // A file with one changed byte is refused or still makes a collider.
  for (size_t i = 0; i < bytes.size(); ++i)
    for (const uint8_t wrong : {0x00, 0x7F, 0xFF}) {
      std::vector<uint8_t> broken = bytes;
      broken[i] = wrong;
      // Entities from the previous round would make the emptiness check fail after a refused load.
      world.Entities().Clear();
      EXPECT_TRUE(file.Load(broken, world) || world.Entities().All().empty());
    }
  world.Dispose();
}

}  // namespace
}  // namespace engine
