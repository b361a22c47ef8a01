/*
 * Drives ServerPerformanceManager frame by frame on a test clock and checks what it logs. Frame
 * steps the clock and then runs the world's update between the manager's Tick and LateTick, while
 * BusySystem uses up 4 ms of the same clock. The logged times are therefore exact and don't depend
 * on the machine.
 */
#include <gtest/gtest.h>

#include "battle/rules/bots/IAIAgentsManager.h"
#include "battle/rules/services/ServerPerformanceManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Worlds.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace battle {

namespace {

// The registry is given only the type of BusySystem, so the clock reaches it through this pointer,
// which the fixture sets before creating the world.
engine::TestFrames* _frames;

class BusySystem final : public engine::System {
 public:
  ENGINE_TYPE(BusySystem)
  static void Place(engine::SystemPlace& p) { p.In("InitializationGroup"); }

 private:
  void OnUpdate() override { _frames->Clock().Advance(engine::Duration::FromSeconds(0.004)); }
};
void BusySystem::Describe(engine::TypeBuilder<BusySystem>& t) {
  t.Base<engine::System>().Mark(net::kPerformanceMeter);
}

class ServerPerformanceTest : public testing::Test {
 protected:
  ServerPerformanceTest() {
    _frames = &frames;
    vars.RegisterConfigVarsFromAssembly("battle", ServerPerformanceManager::RegisterConfigVars);
    systems.Add<BusySystem>();
    world = &engine::Worlds::Create("Server", engine::WorldKind::Server, systems);
    // Built last because it needs the finished world, hence the optional.
    manager.emplace(agents, influences, *world);
  }
  ~ServerPerformanceTest() override { world->Dispose(); }

  void Frame(double seconds) {
    frames.Step(seconds);
    manager->Tick();
    world->Update(seconds);
    manager->LateTick();
  }

  engine::LogCapture log;
  engine::TestFrames frames;
  core::ConfigVarManager vars;
  engine::SystemRegistry systems;
  engine::World* world;
  NullAIAgentsManager agents;
  NullInfluenceMapManager influences;
  std::optional<ServerPerformanceManager> manager;
};

}  // namespace

TEST_F(ServerPerformanceTest, LogsTheTimesOfSystems) {
  // This makes 30.5 seconds, in which exactly one summary may appear.
  for (int i = 0; i < 61; ++i) Frame(0.5);
  const std::string text = log.Text();
  size_t place = 0;
  for (const char* line : {"Summary ms (Average=500.000;Max=500.000)", "Simulation ms (Average=4.000;Max=4.000)",
                           "AiAgentUpdate ms (Average=0.000", "InfluenceMap ms (Average=0.000",
                           "BusySystem ms (Average=4.000;Max=4.000)"}) {
    // Each search starts at the previous match, so the order of the lines is checked too.
    place = text.find(line, place);
    ASSERT_NE(place, std::string::npos) << line << "\n" << text;
  }
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Server performance Summary"), 1);
}

TEST_F(ServerPerformanceTest, WarnsOfSlowFramesUntilThereAreTooMany) {
  const auto warnings = [&](int frameCount) {
    log.Clear();
    for (int i = 0; i < frameCount; ++i) Frame(2.5);
    return log.Count(engine::LogLevel::Error, "Server tortoise DeltaTime detected");
  };
  // Only the log is cleared between calls; the manager's state carries on. After 11 warnings, 12
  // frames stay silent, and the 24th, at 24 * 2.5 = 60 seconds, warns again.
  EXPECT_EQ(warnings(11), 11);
  EXPECT_EQ(warnings(12), 0);
  EXPECT_EQ(warnings(1), 1);
}

}  // namespace battle
