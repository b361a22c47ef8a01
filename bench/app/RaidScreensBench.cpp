#include <benchmark/benchmark.h>

#include "../../tests/app/RaidScreens.h"
#include "../../tests/app/RunningProgram.h"
#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/session/BattleSession.h"

namespace app {

// A frame of all screens of a raid with so many characters and things on the map. With 80 and 2000 it may take 1.1
// times as long as with 2 and 20.
static void ScreensOfARaid(benchmark::State& state) {
  RunningProgram program;
  program.Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  if (!program.StepUntil(&IsInRaid)) return state.SkipWithError("the raid hasn't begun");
  for (int i = 0; i < 200; ++i) program.host.Step(0.05);

  engine::World& world = program.Client().World();
  const engine::Entity character = battle::BattleSessionAccessPoint::Find(world)->GetPlayerEntity(1);
  const engine::EntityQuery things = world.NewQuery().All<battle::DroppedItem>();
  const engine::Entity thing = things.First();
  for (int64_t i = 1; i < state.range(0); ++i) world.Instantiate(character);
  for (int64_t i = 1; i < state.range(1); ++i) world.Instantiate(thing);
  const RaidScreens screens;
  for (auto _ : state) screens.Step();
}
BENCHMARK(ScreensOfARaid)->Args({2, 20})->Args({80, 2000})->Unit(benchmark::kMicrosecond);

}  // namespace app
