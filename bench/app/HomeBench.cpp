#include <chrono>

#include <benchmark/benchmark.h>

#include "app/server/ServerGameLoop.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/entity/TickRate.h"
#include "engine/scene/Scenes.h"
#include "engine/testing/Allocations.h"
#include "meta/account/LoginEvents.h"
#include "net/world/PhysicsConfigurator.h"
#include "tests/app/RunningProgram.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/lobby/LobbyUiController.h"
#include "ui/shelter/ShelterEvents.h"

namespace app {

namespace {

// The player at home.
class Home : public RunningProgram {
 public:
  Home() { Start({"--client"}); }

  bool Enter() {
    return StepUntil([this] {
      if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->ManageShelterButton().Click();
      const auto* session = battle::BattleSessionAccessPoint::Find(Client().World());
      return session && session->GetPlayerEntity(1) != engine::Entity() &&
             !Client().CurrentScope().Get<battle::SceneManager>().IsLoadingTransitionActive();
    });
  }
  bool Leave() {
    Client().EventManager().Publish(meta::RequestReloginEventArgs());
    return StepUntil([] { return engine::FindInScenes<ui::LobbyUiController>() != nullptr; });
  }
};

}  // namespace

// A frame at home. With a screen over all of it (1), it may take a quarter of the time.
static void FrameAtHome(benchmark::State& state) {
  Home home;
  if (!home.Enter()) return state.SkipWithError("nobody is at home");
  for (int i = 0; i < 100; ++i) home.host.Step(1.0 / 30);
  if (state.range(0) > 0)
    home.Client().EventManager().Publish(ui::EnterShelterModuleEventArgs({.TabName = meta::ShelterTabId::Inventory}));
  for (int i = 0; i < 100; ++i) home.host.Step(1.0 / 30);
  for (auto _ : state) home.host.Step(1.0 / 30);
}
BENCHMARK(FrameAtHome)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// A second of the world that is the server for the player at home. With its 30 ticks it may take 0.55 times as long as
// with 60.
static void SecondOfTheShelter(benchmark::State& state) {
  Home home;
  if (!home.Enter()) return state.SkipWithError("nobody is at home");
  engine::World* shelter = engine::Worlds::All().back();
  if (shelter == &home.Client().World()) return state.SkipWithError("there is no such world");
  const auto ticks = static_cast<int32_t>(state.range(0));
  shelter->SetSingle(engine::TickRate{ticks, ticks, 4});
  net::PhysicsConfigurator physics(*shelter);
  physics.FixedSimulationTickRate = ticks;
  physics.ApplyConfiguration();
  for (int i = 0; i < 100; ++i) home.host.Step(1.0 / 60);
  for (auto _ : state)
    for (int i = 0; i < 60; ++i) shelter->Update(1.0 / 60);
}
BENCHMARK(SecondOfTheShelter)->Arg(30)->Arg(60)->Unit(benchmark::kMicrosecond);

// Twenty visits. The last one has to leave as much in memory as the third: allocations (assets and subscriptions are
// some of them), objects of scenes, and entities.
static void VisitsAtHome(benchmark::State& state) {
  struct Counts {
    int64_t Allocations = 0, Objects = 0, Entities = 0;
  };
  const auto count = [] {
    Counts counts{.Allocations = engine::LiveAllocationCount()};
    for (const engine::SceneObject* root : engine::AllRoots())
      if (root->Name() != "GlobalMap")  // its people wear something else each time
        counts.Objects += static_cast<int64_t>(root->FindAllBelow<engine::Transform>(engine::Search::All).size());
    for (engine::World* world : engine::Worlds::All())
      counts.Entities += static_cast<int64_t>(world->Entities().All().size());
    return counts;
  };
  Home home;
  Counts third, last;
  for (auto _ : state) {
    for (int visit = 1; visit <= 20; ++visit) {
      if (!home.Enter()) return state.SkipWithError("nobody is at home");
      for (int i = 0; i < 100; ++i) home.host.Step(1.0 / 30);
      last = count();
      if (visit == 3) third = last;
      if (!home.Leave()) return state.SkipWithError("home can't be left");
    }
  }
  const auto tell = [&state](const std::string& visit, const Counts& counts) {
    state.counters[visit + " allocations"] = static_cast<double>(counts.Allocations);
    state.counters[visit + " objects"] = static_cast<double>(counts.Objects);
    state.counters[visit + " entities"] = static_cast<double>(counts.Entities);
  };
  tell("third", third);
  tell("last", last);
}
BENCHMARK(VisitsAtHome)->Iterations(1)->Unit(benchmark::kSecond);

// A frame of a server for so many players without a screen. With 20 it may take 11 times as long as with 2.
static void ServerFrame(benchmark::State& state) {
  RunningProgram program;
  program.Start({"--client_server", "--num_thin_clients", std::to_string(state.range(0))}, "Scenes/Depot.scene",
                {{"ai.spawn_enabled", "false"}, {"network.account_connected_confirmation_timeout", "60"}});
  auto& server = dynamic_cast<ServerGameLoop&>(*program.entry->GameLoops().back());
  const auto isHere = [&] {
    const auto* session = battle::BattleSessionAccessPoint::Find(server.World());
    return session && session->GetPlayerEntity(static_cast<int32_t>(state.range(0))) != engine::Entity();
  };
  // Slowly: the accounts of all players are read by real threads.
  for (int i = 0; i < 6000 && !isHere(); ++i) {
    program.host.Step(1.0 / 60);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  if (!isHere()) return state.SkipWithError("the players haven't come");
  for (int i = 0; i < 300; ++i) program.host.Step(1.0 / 60);
  for (auto _ : state) {
    program.host.Step(1.0 / 60);
    const auto begin = std::chrono::steady_clock::now();
    server.World().Update(1.0 / 60);
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
  }
}
BENCHMARK(ServerFrame)->Arg(2)->Arg(20)->UseManualTime()->Iterations(600)->Unit(benchmark::kMicrosecond);

}  // namespace app
