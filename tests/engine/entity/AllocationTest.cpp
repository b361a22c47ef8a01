/*
 * Runs a world through a steady load of creating, changing and destroying entities, and checks
 * that after a warm-up the ticks allocate nothing on the heap.
 */
#include <gtest/gtest.h>

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/testing/Allocations.h"

namespace engine {
namespace {

struct Message {
  int value = 0;
};
struct Hit {};

TEST(World, AWarmTickTakesNothingFromTheHeap) {
  const SystemRegistry none;
  World& world = Worlds::Create("Test", WorldKind::Server, none);
  const Entity shape = world.Create(IsTemplate{}, Position{}, Rotation{}, WorldMatrix{});
  const Entity part = world.Create(IsTemplate{}, Position{}, Parent{shape}, WorldMatrix{});
  AddLinked(world, shape, part);
  const EntityQuery messages = world.NewQuery().All<Message>();
  const EntityQuery placed = world.NewQuery().All<Position>();
  auto tick = [&] {
    CommandBuffer& end = world.Commands(Point::EndSimulation);
    Each(messages, [&](Entity e) { end.Destroy(e); });
    // A copy gets a Hit in the tick after its creation and is destroyed in the one after that, so
    // the number of entities levels off.
    Each(placed, [&](Entity e) { world.Has<Hit>(e) ? end.Destroy(e) : end.Add<Hit>(e); });
    for (int i = 0; i < 50; ++i) {
      const Entity message = end.Create();
      end.Add(message, Message{i});
      // The lists grow from 0 to 49 entries, so short and long ones are both covered.
      for (int j = 0; j < i; ++j) end.Append(message, LinkedEntity{});
      end.Instantiate(shape);
    }
    world.Update(1 / 60.0);
  };
  // Lets the storage reach its full size before counting starts.
  for (int i = 0; i < 20; ++i) tick();
  const size_t before = AllocationCount();
  for (int i = 0; i < 20; ++i) tick();
  EXPECT_EQ(AllocationCount(), before);
  EXPECT_GT(world.Tick(), 0u);
  world.Dispose();
}

}  // namespace
}  // namespace engine
