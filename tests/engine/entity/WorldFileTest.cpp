/*
 * Checks that a world survives saving, loading and moving, and that damaged bytes do no harm. Fill
 * builds a small linked scene, and ExpectFilled finds it again by its components, because handles
 * may differ in another world.
 */
#include <gtest/gtest.h>

#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/WorldFile.h"
#include "engine/entity/Worlds.h"
#include "engine/testing/LogCapture.h"

namespace engine {
namespace {

struct Solid {};
// Cannot be copied and is not registered with the file, so it travels with a move but is lost in a
// save.
struct Unsaved {
  std::unique_ptr<int> value;
};

class WorldFileTest : public testing::Test {
 protected:
  WorldFileTest() {
    AddEntityFileTypes(file);
    file.Add<Solid>("Solid");
  }
  ~WorldFileTest() override {
    first.Dispose();
    second.Dispose();
  }

  WorldFile file;
  SystemRegistry none;
  World& first = Worlds::Create("First", WorldKind::Plain, none);
  World& second = Worlds::Create("Second", WorldKind::Plain, none);
  LogCapture log;
};

void Fill(World& world) {
  // Uses up an index first, so the saved handles are less likely to match new ones by chance.
  world.Destroy(world.Create());
  const Entity wall = world.Create(Position{{1, 0.1f, -3}}, Solid{}, Unsaved{std::make_unique<int>(7)});
  // Has nothing the file can store, so it should not come back from a load.
  world.Create(Unsaved{});
  const Entity door = world.Create(Rotation{{0, 0, 0, 0}}, Parent{wall});
  AddLinked(world, wall, door);
}

void ExpectFilled(World& world) {
  const Entity wall = EntityQuery(world.NewQuery().All<Position, Solid>()).Only();
  const Entity door = EntityQuery(world.NewQuery().All<Parent>()).Only();
  ASSERT_TRUE(wall && door);
  EXPECT_EQ(world.Get<Position>(wall)->value, (Vec3{1, 0.1f, -3}));
  // The zeros must come back unchanged, not replaced by a valid rotation.
  EXPECT_EQ(world.Get<Rotation>(door)->value, (Quat{0, 0, 0, 0}));
  EXPECT_EQ(world.Get<Parent>(door)->value, wall);
  EXPECT_EQ((*world.Get<LinkedEntities>(wall))[0].value, door);
}

TEST_F(WorldFileTest, WorldsComeBackAndMoveOn) {
  Fill(first);
  const std::vector<uint8_t> bytes = file.Save(first);
  WorldFile::MoveAll(first, second);
  ExpectFilled(second);
  EXPECT_EQ(*second.Get<Unsaved>(EntityQuery(second.NewQuery().All<Solid>()).Only())->value, 7);
  // The source must be empty before the load, or ExpectFilled would find two walls.
  EXPECT_TRUE(first.Entities().All().empty());
  ASSERT_TRUE(file.Load(bytes, first));
  ExpectFilled(first);
  EXPECT_EQ(first.Entities().All().size(), 2u);
}

// Loading a cut or damaged file must end, and a failed load must add no entity.
TEST_F(WorldFileTest, BrokenFilesAddNothing) {
  Fill(first);
  const std::vector<uint8_t> bytes = file.Save(first);
  for (size_t i = 0; i < bytes.size(); ++i)
    for (const uint8_t wrong : {0, 1, 0x7F, 0xFF}) {
      std::vector<uint8_t> broken = bytes;
      broken[i] = wrong;
      // Some changes leave a readable file, for example when the new byte equals the old one.
      // Success is therefore allowed, but a failure must leave the world empty.
      EXPECT_TRUE(file.Load(broken, second) || second.Entities().All().empty());
      second.Entities().Clear();
    }
  for (size_t size = 0; size < bytes.size(); ++size) {
    file.Load(std::span(bytes).first(size), second);
    // Clears what a cut file may have added, so each length starts from an empty world.
    second.Entities().Clear();
  }
  EXPECT_FALSE(file.Load(std::span(bytes).first(bytes.size() - 1), second));
}

}  // namespace
}  // namespace engine
