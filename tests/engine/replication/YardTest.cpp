/*
 * Plays whole matches with a fixed seed and checks them from two sides. The first test compares
 * the clients with the server after a match over a bad link. The others record runs with Play and
 * compare the records, by hash or field by field, so they rely on a run being repeatable.
 */
#include <gtest/gtest.h>

#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/simtest/Yard.h"

namespace engine {
namespace {

// Two players play for ten seconds over real sockets and a bad link.
TEST(Yard, PlayersOnABadLinkStayInSyncAndHitTheirTargets) {
  YardMatch match({.roundTripMs = 100, .spreadMs = 10, .loss = 0.02f, .seed = 4, .overUdp = true});
  World& server = match.bench.Server().GetWorld();
  for (int i = 0; i < 600; ++i) match.Frame();
  for (const YardMatch::Player& player : match.players) {
    const YardScore& score = *server.Get<YardScore>(player.walker);
    EXPECT_GE(score.shots, 18);
    EXPECT_GE(score.hits, score.shots - 2);
    // Fewer than 60 errors in 600 frames are accepted, as lost packets make some unavoidable.
    EXPECT_LT(player.client->GetNet().TakePredictionErrors(), 60u);
  }
  for (int i = 0; i < 120; ++i) match.Frame(false);

  const auto& [rider, runner] = match.players;
  EXPECT_GT(server.Get<Position>(rider.walker)->value.y, 0.5f) << "the rider is still on the platform";
  // The runner is seen by its own client and by the rider's, so both kinds of copy are compared.
  for (const YardMatch::Player& viewer : match.players) {
    const Entity copy = viewer.client->CopyOf(runner.walker);
    ASSERT_TRUE(copy);
    const Vec3 there = viewer.client->GetWorld().Get<Position>(copy)->value;
    EXPECT_LT(Length(there - server.Get<Position>(runner.walker)->value), 0.002f) << there.ToString();
  }
}

BenchRecord Play(int frames, uint32_t seed) {
  YardMatch match({.roundTripMs = 80, .spreadMs = 10, .loss = 0.02f, .seed = seed});
  // Recording starts before the first frame, so the record covers the whole run.
  match.bench.Record();
  for (int i = 0; i < frames; ++i) match.Frame();
  return match.bench.Recorded();
}

// All builds, compilers and processors must get this hash. Store a new hash when the rules of walking have changed.
TEST(Yard, AMinuteOfPlayIsTheSameEverywhere) {
  EXPECT_EQ(Play(3600, 4).Hash(), 14589899412421496621u);
}

TEST(Yard, RunsAreComparedByTickReplicaAndField) {
  const BenchRecord one = Play(200, 4);
  EXPECT_EQ(CompareRuns(one, Play(200, 4)), "");
  BenchRecord other = one;
  // One word of one row goes from 1311 to 1312, and the report must name exactly that tick,
  // replica and field.
  ++other.rows[100].words[1];
  EXPECT_EQ(CompareRuns(one, other), "tick 73, replica 1, Position.value[0]: 1311 and 1312");
}

}  // namespace
}  // namespace engine
