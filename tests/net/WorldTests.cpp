/*
 * Runs prediction groups, game time arithmetic, timed destruction, physics stepping and ghost
 * prototype lookup against worlds of the engine. In the group test, probe systems append what they
 * see to one list shared through the anonymous namespace, so the list is cleared before a measured
 * update. The configurator tests first register the config vars, then change values, and call
 * ApplyConfiguration before they update the world. Tests that create a plain world dispose of it
 * at their end.
 */
#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/replication/Replicas.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "net/Register.h"
#include "net/time/GameTime.h"
#include "net/world/DestroyEntityAfter.h"
#include "net/world/EntitiesConfigurator.h"
#include "net/world/GhostCollectionHelper.h"
#include "net/world/PhysicsConfigurator.h"
#include "net/world/SystemGroups.h"
#include "net/world/TransformUtils.h"

namespace net {

using engine::Entity;

namespace {

struct Seen {
  std::string group;
  GameTime time;
  uint32_t tick;  // the world's own count
};
// Filled in the order in which the probes run, so neighbouring entries show the order of the
// groups.
std::vector<Seen> seen;

// Records the time that a system sees inside of its group.
template <class Watched>
class Probe : public engine::System {
 private:
  // The prediction group can run several ticks in one frame, so its probe notes the tick that is
  // being predicted. The other groups run beside that loop and are compared with the server tick.
  void OnUpdate() override {
    const engine::Net& net = GetWorld().Net();
    const bool predicts = std::is_same_v<Watched, PredictionSystemGroup>;
    seen.push_back({std::string(Watched::StaticType().Name()), GlobalGameTimeProvider(GetWorld()).GetGameTime(),
                    predicts ? net.PredictingTick() : net.ServerTick()});
  }
};

template <class Watched>
void AddProbe(engine::World& world) {
  // Without such a group Find gives null and no probe is added. That lets the same four calls
  // serve the server and the client, whose expected orders differ by InputSystemGroup.
  if (Watched* group = world.Find<Watched>()) group->Append(world.Add(std::make_unique<Probe<Watched>>()));
}

struct Box {};

void AddBox(engine::World& world) {
  engine::ReplicaSettings settings{.name = "Box", .mode = engine::ReplicaMode::Predicted};
  world.Net().GetReplicas().AddTemplate(world.Create(engine::IsTemplate(), engine::Position(), std::move(settings)));
}

}  // namespace

TEST(SystemGroups, KeepTheirOrderAndTheTime) {
  engine::SimulationBench bench({.addSystems = RegisterSystems, .prepare = AddBox}, {.roundTripMs = 60});
  auto& client = bench.AddClient();
  bench.Spawn("Box");
  // The probes are added after these frames, so they look at a session that is already running.
  bench.Frames(60);

  struct Case {
    engine::World& world;
    std::vector<std::string> order;
  };
  for (const Case& c : {Case{bench.Server().GetWorld(),
                             {"BeforePredictionSystemGroup", "PredictionSystemGroup", "AfterPredictionSystemGroup"}},
                        Case{client.GetWorld(),
                             {"InputSystemGroup", "BeforePredictionSystemGroup", "PredictionSystemGroup",
                              "AfterPredictionSystemGroup"}}}) {
    // Updates this world alone, so the probes left in the server's world add nothing during the
    // client's case. Clearing first keeps the records of one frame.
    const auto look = [&] {
      seen.clear();
      c.world.Update(1 / 60.0);
    };
    // The probes are added in the reverse of the expected order, so a correct result can't come
    // from the order of adding.
    AddProbe<AfterPredictionSystemGroup>(c.world);
    AddProbe<PredictionSystemGroup>(c.world);
    AddProbe<BeforePredictionSystemGroup>(c.world);
    AddProbe<InputSystemGroup>(c.world);
    look();
    EXPECT_EQ(seen.back().time.Tick, 0u) << "without GlobalGameTime the tick stays 0";

    c.world.SetSingle(GlobalGameTime());
    look();
    std::vector<std::string> order;
    for (const Seen& s : seen) {
      // Folds repeats: Before, Prediction, Prediction, After gives three names, so the number of
      // predicted ticks in the frame doesn't matter.
      if (order.empty() || order.back() != s.group) order.push_back(s.group);
      EXPECT_EQ(s.time.Tick, s.tick) << s.group;
      EXPECT_GT(s.time.TickDuration, 0) << s.group;
      EXPECT_EQ(s.time.TickRate(), 60) << s.group;
      if (s.group == "PredictionSystemGroup") {
        EXPECT_EQ(s.time.PredictedTick, s.tick);
        // The last record comes from the group after prediction, so the one before it is the final
        // predicted tick. With predictions at indexes 1 to 3 and the last record at 4, the flag
        // must be true at 3 alone.
        EXPECT_EQ(s.time.IsFinalPredictionTick, &s == &seen.back() - 1);
      }
    }
    EXPECT_EQ(order, c.order);
    const GameTime& after = seen.back().time;
    // After the prediction loop the time must still hold the last tick that was predicted.
    EXPECT_EQ(after.PredictedTick, seen[seen.size() - 2].tick);
    EXPECT_EQ(after.InterpolationTick, c.world.Net().InterpolationTick());
  }
}

TEST(GameTime, CountsFromTicks) {
  GameTime time;
  time.SetTickRate(50);
  time.Tick = 10;
  time.InterpolationTick = 5;
  time.TickDuration = 0.25f;
  // At 50 ticks a second a tick lasts 0.02 s. From tick 7 to tick 10 are 3 ticks, or 0.06 s, and
  // the 0.25 s already spent in the current tick come on top.
  EXPECT_FLOAT_EQ(time.DurationSinceTick(7), 0.25f + 3 * 0.02f);
  // Tick 11 is still ahead of tick 10. The difference counts as zero ticks and must not wrap
  // around or go negative.
  EXPECT_FLOAT_EQ(time.DurationSinceTick(11), 0.25f);
  EXPECT_FLOAT_EQ(time.DurationSinceInterpolationTick(4), 0.25f + 0.02f);
}

TEST(WorldHelpers, EntitiesEndInTime) {
  engine::World& world = engine::Worlds::Create("Test", engine::WorldKind::Plain);
  world.Simulation().Append(world.Add(std::make_unique<DestroyEntityAfterSystem>()));
  core::ConfigVarManager vars;
  RegisterConfigVars(vars);
  EntitiesConfigurator configurator(world);
  EXPECT_FLOAT_EQ(configurator.MaximumWorldDeltaTime, 0.1f);
  configurator.MaximumWorldDeltaTime = 0.25f;
  configurator.ApplyConfiguration();

  const Entity parent = world.Create(DestroyEntityAfter{0.5f});
  // Has no DestroyEntityAfter of its own, so it can end only together with its parent.
  const Entity child = world.Create();
  TransformUtils::SetParentForNewEntity(child, parent, world);
  // Each update asks for 1 s but is cut to 0.25 s, so two of them use up the 0.5 s and the third
  // goes below zero. These numbers are exact in binary, so the remainder is exactly 0. With the
  // cap of 0.1 s three updates would leave 0.2 s.
  for (int i = 0; i < 2; ++i) world.Update(1);
  EXPECT_TRUE(world.Exists(parent)) << "an entity with exactly 0 s left still exists";
  world.Update(1);
  EXPECT_FALSE(world.Exists(parent));
  EXPECT_FALSE(world.Exists(child));
  world.Dispose();
}

TEST(WorldHelpers, PhysicsStepsEndWithTheFrame) {
  // Static because a member function of a local class can't use an automatic variable of the
  // function around it.
  static std::vector<int64_t> steps;  // milliseconds
  struct Clock final : engine::System {
    void OnUpdate() override { steps.push_back(std::llround(GetWorld().Time().elapsed * 1000)); }
  };
  engine::World& world = engine::Worlds::Create("Test", engine::WorldKind::Plain);
  core::ConfigVarManager vars;
  RegisterConfigVars(vars);
  PhysicsConfigurator configurator(world);
  configurator.FixedSimulationTickRate = 50;
  configurator.ApplyConfiguration();
  auto& group = world.GetOrCreate<engine::FixedStepGroup>();
  // The group has to hang in the simulation for world.Update to reach it and the clock inside.
  world.Simulation().Append(group);
  group.Append(world.Add(std::make_unique<Clock>()));

  // At 50 steps a second a step lasts 20 ms, and the last step of a frame ends with the frame. The
  // first frame has room for two, at 30 and 50 ms. The second would have room for five but gets
  // three, ending at 150. By the fourth frame 19.5 ms have gathered since then, which is near
  // enough to 20.
  struct {
    double frame;  // seconds
    std::vector<int64_t> steps;
  } const frames[] = {{0.05, {30, 50}},        // a frame's time beyond the last step is dropped
                      {0.1, {110, 130, 150}},  // at most three steps in a frame
                      {0.01, {}},              // too early for the next step
                      {0.0095, {170}},         // a step that is almost due runs
                      {0.0105, {}}};
  for (const auto& [frame, expected] : frames) {
    steps.clear();
    world.Update(frame);
    EXPECT_EQ(steps, expected) << frame;
  }
  EXPECT_EQ(world.Single<PhysicsSettings>()->ServerWorldHistorySize, 16);
  world.Dispose();
}

TEST(WorldHelpers, GhostPrototypesAreFoundInTheirOrder) {
  engine::LogCapture log;
  engine::World& world = engine::Worlds::Create("Test", engine::WorldKind::Plain);
  const Entity first = world.Create(NetworkPrototype{7});
  const Entity second = world.Create(NetworkPrototype{7}, Box());
  // Both prototypes carry the id 7, so the lookup by id must return the one listed first. Box is
  // on the second alone, so that lookup must go past the first.
  const Entity collection = world.Create(engine::DynamicList<GhostSpawnerBuffer>{{first}, {second}});

  EXPECT_EQ(GhostCollectionHelper::GetPrototypeByNetworkPrototypeId(world, collection, 7), first);
  EXPECT_EQ(GhostCollectionHelper::GetPrototype<Box>(world, collection), second);
  // A component that no prototype has gives the null entity and one logged error, not an
  // exception.
  EXPECT_FALSE(GhostCollectionHelper::GetPrototype<DestroyEntityAfter>(world, collection));
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find ghost with component DestroyEntityAfter"), 1) << log.Text();
  world.Dispose();
}

}  // namespace net
