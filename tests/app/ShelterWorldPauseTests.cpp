/*
 * Drives a pause by hand to check when it stops a world's ticks and what happens to commands that
 * were recorded before it.
 */
#include <gtest/gtest.h>

#include "app/client/ShelterWorldPause.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/World.h"

namespace app {

struct Lamp {};

TEST(ShelterWorldPause, CountsCoveredFramesAndPlaysCommandsOnce) {
  engine::World& world = engine::Worlds::Create("Home", engine::WorldKind::Server, engine::SystemRegistry());
  ShelterWorldPause pause({engine::WorldRef(world)});
  // Two covered frames and an open one leave the count at two, so the single covered frame below
  // makes it three.
  for (const bool isCovered : {true, true, false}) pause.Update(isCovered);
  EXPECT_FALSE(pause.IsPaused());
  const engine::EntityQuery lamps = world.NewQuery().All<Lamp>();
  engine::CommandBuffer& commands = world.Commands(engine::Point::BeginSimulation);
  commands.Add(commands.Create(), Lamp());
  pause.Update(true);
  EXPECT_TRUE(pause.IsPaused()) << "the world pauses in the third covered frame, even if the frames aren't in a row";

  const uint32_t before = world.Tick();
  // Six seconds of updates play the recorded command once: one lamp appears, not sixty.
  for (int i = 0; i < 60; ++i) world.Update(0.1);
  EXPECT_EQ(world.Tick(), before);
  EXPECT_EQ(lamps.Count(), 1);
  for (int i = 0; i < 3; ++i) pause.Update(false);
  world.Update(0.017);
  EXPECT_EQ(world.Tick(), before + 1) << "the world doesn't catch up on the pause";
  EXPECT_EQ(lamps.Count(), 1);
  world.Dispose();
}

}  // namespace app
