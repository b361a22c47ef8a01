/*
 * Measures a raid's screens in a whole program that runs client and server together. One benchmark
 * starts a raid, fills the client's world with copies of a character and of a dropped item, and
 * then times the screens alone. The other leads one process from home to raid twenty times and
 * reports counts of objects and allocations. Both give up with an error when an awaited state
 * doesn't come.
 */
#include <benchmark/benchmark.h>

#include "battle/client/home/MatchmakingEvents.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "core/events/EventManager.h"
#include "engine/scene/Scenes.h"
#include "engine/testing/Allocations.h"
#include "tests/app/RaidScreens.h"
#include "tests/app/RunningProgram.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/hud/EndGame.h"
#include "ui/lobby/LobbyUiController.h"
#include "ui/shelter/ShelterHudView.h"

namespace app {

// A frame of all screens of a raid with so many characters and things on the map. With 80 and 2000 it may take 1.1
// times as long as with 2 and 20.
static void ScreensOfARaid(benchmark::State& state) {
  RunningProgram program;
  program.Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  if (!program.StepUntil(&IsInRaid)) return state.SkipWithError("the raid hasn't begun");
  // Ten seconds of the program's time, 200 steps of 0.05, go by first, so that the raid's
  // beginning stays out of the measurement.
  for (int i = 0; i < 200; ++i) program.host.Step(0.05);

  engine::World& world = program.Client().World();
  const engine::Entity character = battle::BattleSessionAccessPoint::Find(world)->GetPlayerEntity(1);
  const engine::EntityQuery things = world.NewQuery().All<battle::DroppedItem>();
  const engine::Entity thing = things.First();
  // Both loops begin with 1 because the copied entity counts as the first: for 80 characters, 79
  // copies are made.
  for (int64_t i = 1; i < state.range(0); ++i) world.Instantiate(character);
  for (int64_t i = 1; i < state.range(1); ++i) world.Instantiate(thing);
  const RaidScreens screens;
  // The program itself isn't stepped here, so its other work on the copies doesn't count.
  for (auto _ : state) screens.Step();
}
BENCHMARK(ScreensOfARaid)->Args({2, 20})->Args({80, 2000})->Unit(benchmark::kMicrosecond);

// Twenty raids of one process. The last one has to begin with as many scene objects and as much memory, in allocations,
// as the third: subscriptions and loaded assets are part of it.
static void TwentyRaids(benchmark::State& state) {
  RunningProgram program;
  program.Start({"--client_server"}, "Scenes/Logo.scene",
                {{"battle.game_mode.main_time_phase_duration", "2"}, {"ai.spawn_enabled", "false"}});
  // Acts as well as looks: with each question it clicks away whatever stands between the player
  // and home, be it a message box, the lobby or the results of the last raid. It holds only once
  // the shelter's HUD is there, the player has an entity and no loading transition runs.
  const auto isHome = [&program] {
    if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
    if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->ManageShelterButton().Click();
    if (const auto* results = engine::FindInScenes<ui::EndGameEarnedExperienceView>())
      results->Object().FindBelow<ui::ButtonController>()->Click();
    if (!engine::FindInScenes<ui::ShelterHudView>()) return false;
    const auto* session = battle::BattleSessionAccessPoint::Find(program.Client().World());
    return session && session->GetPlayerEntity(0) != engine::Entity() &&
           !program.Client().CurrentScope().Get<battle::SceneManager>().IsLoadingTransitionActive();
  };
  const auto countObjects = [] {
    size_t count = 0;
    for (const engine::SceneObject* root : engine::AllRoots()) count += root->FindAllBelow<engine::Transform>().size();
    return static_cast<double>(count);
  };
  for (auto _ : state) {
    // All twenty raids belong to a single iteration. A second one would overwrite the counters
    // with those of the 23rd and 40th raid.
    for (int raid = 1; raid <= 20; ++raid) {
      if (!program.StepUntil(isHome)) return state.SkipWithError("nobody is at home");
      for (int i = 0; i < 20; ++i) program.host.Step(0.05);
      program.Client().EventManager().Publish(battle::ToBattleButtonClickedEventArgs("Depot"));
      if (!program.StepUntil(&IsInRaid)) return state.SkipWithError("the raid hasn't begun");
      // Done before counting, else assets that nothing uses any more would add to the memory.
      engine::UnloadUnusedAssets();
      if (raid != 3 && raid != 20) continue;
      const std::string name = raid == 3 ? "third" : "last";
      state.counters[name + "Objects"] = countObjects();
      state.counters[name + "Memory"] = static_cast<double>(engine::LiveAllocationCount());
    }
  }
}
BENCHMARK(TwentyRaids)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace app
