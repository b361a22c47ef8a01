#include <chrono>
#include <memory>
#include <thread>

#include <benchmark/benchmark.h>

#include "../../tests/app/RaidScreens.h"
#include "app/Configuration.h"
#include "app/GameEntry.h"
#include "app/Register.h"
#include "app/Types.h"
#include "app/client/ClientGameLoop.h"
#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/session/BattleSession.h"
#include "engine/entity/Worlds.h"
#include "engine/scene/SceneHost.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/TemporaryFolder.h"

namespace app {

// A frame of all screens of a raid with so many characters and things on the map. With 80 and 2000 it may take 1.1
// times as long as with 2 and 20.
static void ScreensOfARaid(benchmark::State& state) {
  RegisterTypes(engine::TypeRegistry::Shared());
  RegisterSystems(engine::SystemRegistry::Shared());
  const engine::TemporaryFolder folder;  // for the player's account
  engine::HeadlessApp host;
  const engine::Subscription worldUpdates = engine::Worlds::Attach(*engine::FrameHost::Current());
  engine::LoadScene("Scenes/Depot.scene", engine::SceneMode::Single);
  for (int i = 0; i < 3; ++i) host.Step();
  Configuration configuration({"--client_server", "--port", "27133"});
  configuration.ConfigVars().Get("ai.spawn_enabled")->SetValue("false");
  const auto entry = std::make_unique<GameEntry>(configuration, [](int) {});
  entry->Initialize(*engine::FrameHost::Current());
  const auto pass = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      host.Step(0.05);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };
  for (int i = 0; i < 3000 && !IsInRaid(); ++i) pass(1);
  if (!IsInRaid()) return state.SkipWithError("the raid hasn't begun");
  pass(200);

  engine::World& world = dynamic_cast<ClientGameLoop&>(*entry->GameLoops().front()).World();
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
