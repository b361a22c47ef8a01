/*
 * Drives a performance manager and the system that feeds it through simulated client frames, and
 * checks what they count. A frame moves the test clock on and updates a client world, whose
 * initialization group runs the system. The system works from the NetStats of the connection
 * entity and from the session timer, and its results end up in the manager or in the sample
 * callback. The tests then read counters, histograms, the log and the collected samples.
 */
#include <gtest/gtest.h>

#include "battle/client/services/PerformanceManager.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/services/CollectPerformanceStatisticSystem.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Worlds.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/ReplicationSystems.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"

namespace battle {

class ClientPerformanceTest : public testing::Test {
 protected:
  ClientPerformanceTest() {
    vars.RegisterConfigVarsFromAssembly("battle", [](core::ConfigVarManager& all) {
      PerformanceManager::RegisterConfigVars(all);
      CollectPerformanceStatisticSystem::RegisterConfigVars(all);
    });
    engine::SystemRegistry systems;
    engine::RegisterReplicationSystems(systems);
    world = &engine::Worlds::Create("Client", engine::WorldKind::Client, systems);
    connection = world->Create(engine::NetStats());
    system = &world->Add(std::make_unique<CollectPerformanceStatisticSystem>(
        [this](int32_t sampleTime) { samples.push_back(sampleTime); }));
    world->Initialization().Append(*system);
    manager.emplace();
    system->SetPerformanceManager(&*manager);
  }
  // This body runs before the members are destroyed, so the system, which the world owns, still
  // has its manager and the sample list while the world is disposed.
  ~ClientPerformanceTest() override { world->Dispose(); }

  void Frame(double seconds) {
    frames.Step(seconds);
    world->Update(seconds);
  }
  // silence is the age of the newest packet. Both times are in milliseconds.
  void FrameAfterSilence(uint32_t silence, float roundTrip) {
    *world->Get<engine::NetStats>(connection) = {.now = 10, .lastPacket = 10 - silence, .roundTrip = roundTrip};
    // For a silence above 10 the unsigned lastPacket has wrapped around, which an unsigned
    // difference undoes: 10 - (10 - 600) is 600 again.
    Frame(0.05);
  }

  engine::LogCapture log;
  engine::TestFrames frames;
  core::ConfigVarManager vars;
  engine::World* world;
  engine::Entity connection;
  CollectPerformanceStatisticSystem* system;
  // Empty until the constructor body has registered the config vars. A plain member would be
  // constructed before that.
  std::optional<PerformanceManager> manager;
  std::vector<int32_t> samples;
};

TEST_F(ClientPerformanceTest, SilenceCountsAsRoundTripOnceTheServerIsLate) {
  struct Case {
    uint32_t Silence;
    float RoundTrip, Counted, Quality;
    bool IsLost;
  };
  // After 50 ms of silence the round trip of 80.5 counts as 80, but a silence of 600 ms takes its
  // place. The first counter stops at 5000, while the quality counter goes on. The connection is
  // lost just above 10000 ms, and the last case shows that it recovers.
  for (const Case& c : {Case{50, 80.5f, 80, 80, false},
                        {600, 80.5f, 600, 600, false},
                        {7000, 80.5f, 5000, 7000, false},
                        {10000, 80.5f, 5000, 10000, false},
                        {10001, 80.5f, 5000, 10001, true},
                        {50, 40, 40, 40, false}}) {
    FrameAfterSilence(c.Silence, c.RoundTrip);
    EXPECT_EQ(manager->RttCounter.CurrentSampleValue(), c.Counted) << c.Silence;
    EXPECT_EQ(manager->RttQualityCounter.CurrentSampleValue(), c.Quality) << c.Silence;
    EXPECT_EQ(manager->HasLostConnection(), c.IsLost) << c.Silence;
  }
  // 40 and 80 fill the first two buckets. 600 and three times 5000 share the last one.
  EXPECT_EQ(manager->RttHistogram.GetValues(), "1;1;0;0;0;0;0;0;4");
  EXPECT_TRUE(manager->HasWeakConnection() && manager->HasHighLatency());
  for (int i = 0; i < 256; ++i) FrameAfterSilence(50, 300);
  EXPECT_FALSE(manager->HasWeakConnection() || manager->HasHighLatency());
}

TEST_F(ClientPerformanceTest, ImpossibleFrameRatesAreReportedOnceAndNotCounted) {
  Frame(0.02);
  // 0.0005 s is 2000 fps. Only the frame of 0.02 s, which is 50 fps, may reach the histogram.
  for (int i = 0; i < 5; ++i) Frame(0.0005);
  EXPECT_EQ(manager->FpsHistogram.GetValues(), "0;0;0;0;0;0;0;1;0;0");
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Unrealistically high fps"), 1);
}

TEST_F(ClientPerformanceTest, RaidsAreSampledRegularlyAndAtTheirEnd) {
  // The battle is left after 95 of 600 seconds. The samples at 30, 60 and 90 come from the timer,
  // and the final one carries the next multiple of 30, not 95.
  for (int second = 0; second <= 95; ++second) {
    world->SetSingle(BattleSessionTimer{.Duration = 600, .TimeLeft = 600 - static_cast<float>(second)});
    Frame(0.05);
  }
  system->OnBattleResultsReceived();
  EXPECT_EQ(samples, (std::vector<int32_t>{30, 60, 90, 120}));
}

}  // namespace battle
