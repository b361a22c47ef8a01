/*
 * Plays a client ahead of the server and checks that its predicted mover ends where the server's
 * does, that commands arrive before their tick, and that wrong guesses are corrected. Commands are
 * given before a frame, and results are read from both worlds after it. MatchSystem does the
 * game's part for predicted spawns: it joins an arriving replica to the entity that the client has
 * already made.
 */
#include <gtest/gtest.h>

#include "Movers.h"
#include "engine/replication/ClientClock.h"
#include "engine/replication/Prediction.h"
#include "engine/replication/Ticks.h"
#include "engine/testing/LogCapture.h"

namespace engine {
namespace {

TEST(Prediction, PredictedMoverNeverDrifts) {
  SimulationBench bench(Movers(), {.roundTripMs = 100, .loss = 0.01f, .seed = 7});
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  ASSERT_TRUE(WaitForCopy(bench, client, mover));
  for (int i = 0; i < 600; ++i) {
    client.Command(Circle(i));
    bench.Frame();
  }
  // Read while the mover still walks: losing one packet in a hundred must not cause a wrong
  // prediction.
  EXPECT_EQ(client.GetNet().TakePredictionErrors(), 0u);
  client.Command(Walk());
  ASSERT_TRUE(bench.Settle());
  bench.Frames(60);
  EXPECT_EQ(bench.Server().Words(mover), client.Words(client.CopyOf(mover)));
  // 600 steps of Circle add up to about 26 in z, or roughly 2.2 units at speed 5, so 0 would mean
  // that nothing moved.
  EXPECT_GT(bench.Server().GetWorld().Get<Position>(mover)->value.z, 0);
}

TEST(Prediction, ClientPlaysSoFarAheadThatCommandsArriveInTime) {
  struct Case {
    double roundTripMs;
    uint32_t ahead;  // ticks between the newest snapshot and the client's own tick
  };
  // The lead over the newest snapshot is the round trip in ticks plus 3: 100 ms are 6 ticks at 60
  // per second, which gives 9.
  for (const Case& c : {Case{100, 9}, {0, 3}}) {
    SimulationBench bench(Movers(), {.roundTripMs = c.roundTripMs});
    auto& client = bench.AddClient();
    const Entity mover = bench.SpawnFor(client, "Mover");
    WaitForCopy(bench, client, mover);
    bench.Frames(120);
    // Half the round trip in ticks, 0.03 per millisecond: at 100 ms the newest snapshot on the
    // client is 3 ticks old.
    const uint32_t newest =
        bench.Server().GetNet().ServerTick() - static_cast<uint32_t>(std::round(c.roundTripMs * 0.03));
    EXPECT_EQ(client.GetNet().ServerTick() - newest, c.ahead) << c.roundTripMs;

    const auto* ring = bench.Server().GetWorld().Get<CommandRing<Walk>>(mover);
    for (int i = 0; i < 60; ++i) {
      client.Command(Circle(i));
      bench.Frame();
      if (i < 20) continue;
      ASSERT_GT(ring->Count(), 0u);
      EXPECT_GT(ring->Tick(ring->Count() - 1), bench.Server().GetNet().ServerTick())
          << "commands must arrive before their tick";
    }
  }
}

TEST(ClientClock, SaysWhenItHasToGoFarBack) {
  LogCapture log;
  ClientClock clock;
  clock.OnRoundTrip(0);
  clock.OnSnapshot(100, 0);
  for (int i = 0; i < 60; ++i) clock.Advance(i / 60.0, {}, {});
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  // A second of steady play would have brought snapshot 160, so 101 leaves the clock far ahead.
  clock.OnSnapshot(101, 1);  // the server has stood still, so the clock must go back
  clock.Advance(1, {}, {});
  EXPECT_EQ(log.Count(LogLevel::Error, "Server tick rollback to 103 delta: 21"), 1) << log.Text();
}

TEST(Prediction, FastFramesPlayEachTickInParts) {
  SimulationBench bench(Movers(), {.roundTripMs = 60});
  auto& client = bench.AddClient();
  const Entity copy = WaitForCopy(bench, client, bench.SpawnFor(client, "Mover"));
  bench.Frames(300, 1 / 144.0);
  std::map<uint32_t, std::vector<float>> parts;
  for (int i = 0; i < 144; ++i) {
    client.Command(Walk{0, 1});
    const uint32_t steps = client.GetWorld().Get<Gait>(copy)->steps;
    bench.Frame(1 / 144.0);
    const auto played = client.GetNet().PlayedTicks();
    ASSERT_FALSE(played.empty());
    parts[played.back().tick].push_back(played.back().part);
    for (const PlayedTick& tick : played.first(played.size() - 1)) EXPECT_EQ(tick.part, 1);
    EXPECT_EQ(client.GetWorld().Get<Gait>(copy)->steps, steps + played.size())
        << "fields that aren't replicated must survive a rollback";
  }
  // The measured window may have cut the first and the last tick short. For the others, 144 frames
  // to 60 ticks make 2.4 frames a tick, hence two or three parts.
  parts.erase(parts.begin());
  parts.erase(std::prev(parts.end()));
  for (const auto& [tick, list] : parts) {
    EXPECT_TRUE(list.size() == 2 || list.size() == 3) << "tick " << tick << " in " << list.size() << " parts";
    EXPECT_TRUE(std::ranges::is_sorted(list));
  }
}

TEST(Prediction, CorrectionTakesTheServersWord) {
  SimulationBench bench(Movers(), {.roundTripMs = 50});
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  const Entity copy = WaitForCopy(bench, client, mover);
  bench.Frames(60);
  client.GetNet().TakePredictionErrors();
  client.GetWorld().Get<Gait>(copy)->speed = 99;  // a wrong speed, until the next snapshot or backup
  client.GetWorld().Get<Gait>(copy)->steps = 7000;
  bench.Server().GetWorld().Get<Gait>(mover)->speed = 2.5f;
  bench.Frames(20);
  EXPECT_EQ(client.GetWorld().Get<Gait>(copy)->speed, 2.5f);
  EXPECT_GE(client.GetWorld().Get<Gait>(copy)->steps, 7000u);
  EXPECT_GT(client.GetNet().TakePredictionErrors(), 0u);
}

// Lets a client recognise its own throws among the replicas that arrive.
class MatchSystem final : public System {
 public:
  ENGINE_TYPE(MatchSystem)
  static void Place(SystemPlace& p) { p.In("ClassificationGroup"); }

 private:
  void OnUpdate() override {
    Replicas& replicas = GetWorld().Net().GetReplicas();
    std::vector<OwnSpawn>& spawns = replicas.OwnSpawns();
    for (NewReplica& arrival : replicas.Arrivals()) {
      const auto match = std::ranges::find_if(spawns, [&](const OwnSpawn& spawn) {
        // The own spawn may lie from 4 ticks before to 5 ticks after the arrival's spawn tick.
        return spawn.type == arrival.type && IsNewer(spawn.spawnTick, arrival.spawnTick - 5) &&
               !IsNewer(spawn.spawnTick, arrival.spawnTick + 5);
      });
      if (!arrival.predicted || match == spawns.end()) continue;
      arrival.takeOver = match->entity;
      // Erasing keeps a second arrival from taking the same entity. It also invalidates match, so
      // the entity is read first.
      spawns.erase(match);
    }
  }
};
void MatchSystem::Describe(TypeBuilder<MatchSystem>& t) {
  t.Base<System>();
}

TEST(Prediction, PredictedSpawnBecomesTheReplica) {
  // late is the server's spawn tick relative to the client's. At -3 the own spawn lies 3 ticks
  // after the arrival and matches; at -6 it lies outside the 5 allowed, so a separate copy
  // appears. The cast to uint32_t wraps, so adding it subtracts.
  for (const auto& [late, isSame] : {std::pair{-3, true}, {-6, false}}) {
    BenchGame game = Movers();
    game.addSystems = [](SystemRegistry& registry) { registry.Add<MoveSystem, MatchSystem>(); };
    // The delay keeps the client about 8 ticks ahead, so the server can still spawn 6 ticks before
    // the client's tick.
    SimulationBench bench(game, {.roundTripMs = 160});
    auto& client = bench.AddClient();
    bench.Frames(60);
    Replicas& replicas = client.GetNet().GetReplicas();
    const Entity spawn = replicas.InstantiatePredicted(client.GetWorld().Commands(Point::BeginSimulation),
                                                       replicas.Templates()[0].entity);
    // The spawn goes through a command buffer, so a frame has to run before its PredictedSpawn is
    // read.
    bench.Frame();
    const uint32_t tick = client.GetWorld().Get<PredictedSpawn>(spawn)->tick;
    while (bench.Server().GetNet().ServerTick() < tick + static_cast<uint32_t>(late)) bench.Frame();
    const Entity thrown = bench.SpawnFor(client, "Mover");
    ASSERT_EQ(bench.Server().GetWorld().Get<Replica>(thrown)->name.spawnTick, tick + static_cast<uint32_t>(late));
    const Entity copy = WaitForCopy(bench, client, thrown);
    EXPECT_EQ(copy == spawn, isSame);
    bench.Frames(30);
    // An own spawn that no replica took over must be gone by now.
    EXPECT_EQ(client.GetWorld().Exists(spawn), isSame);
    EXPECT_EQ(client.CopyOf(thrown), copy);
  }
}

}  // namespace
}  // namespace engine
