#include <gtest/gtest.h>

#include "Movers.h"
#include "engine/replication/RemoteCall.h"

namespace engine {
namespace {

Walk Circle(int i) {
  return {std::sin(static_cast<float>(i) / 40), std::cos(static_cast<float>(i) / 40)};
}

TEST(Replication, PredictedMoverNeverDrifts) {
  SimulationBench bench(Movers(), {.roundTripMs = 100, .loss = 0.01f, .seed = 7});
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  bench.Frames(30);
  ASSERT_TRUE(client.CopyOf(mover));
  for (int i = 0; i < 600; ++i) {
    client.Command(Circle(i));
    bench.Frame();
  }
  EXPECT_EQ(client.GetNet().TakePredictionErrors(), 0u);
  client.Command(Walk());
  ASSERT_TRUE(bench.Settle());
  bench.Frames(60);
  EXPECT_EQ(bench.Server().Words(mover), client.Words(client.CopyOf(mover)));
  EXPECT_GT(bench.Server().GetWorld().Get<Position>(mover)->value.z, 0);
}

}  // namespace
}  // namespace engine
