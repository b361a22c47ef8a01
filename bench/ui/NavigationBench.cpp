/*
 * Times one simulated frame of the navigation HUD while its camera turns and the full map is
 * shown. Types and config variables are registered first, then a scope supplies the services the
 * HUD is built from, and 100 untimed steps run before the measured loop.
 */
#include <benchmark/benchmark.h>

#include "battle/rules/input/InputManager.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "engine/types/TypeRegistry.h"
#include "tests/ui/navigation/NavigationHud.h"
#include "ui/Register.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/navigation/FullMapSwitchController.h"

namespace ui {

// A frame with so many marks on compass, screen and full map, while the player turns. 200 marks may take 11 times as
// long as 20.
static void MarksOfARaid(benchmark::State& state) {
  engine::HeadlessApp app;
  RegisterTypes(engine::TypeRegistry::Shared());
  core::ConfigVarManager configVars;
  battle::InputManager::RegisterConfigVars(configVars);
  RegisterConfigVars(configVars);
  configVars.ResetAllToDefault();
  battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>());
  core::EventManager events;
  {
    engine::ScopeBuilder b;
    b.Instance(events);
    b.Single<battle::ObjectsPool>();
    b.Make<battle::InputManager>(
        [](engine::Scope&) { return std::make_unique<battle::InputManager>([] { return false; }); });
    b.Make<WidgetPooledFactory>([](engine::Scope& s) { return std::make_unique<WidgetPooledFactory>(s); });
    const std::unique_ptr<engine::Scope> scope = b.Build();
    NavigationHud hud(app, *scope);
    // Rows of 20 marks, 7 apart in x and 9 in z: mark 0 is at (-65, 1, -42) and mark 199 at (68,
    // 1, 39).
    for (int i = 0; i < state.range(0); ++i)
      hud.AddMark({static_cast<float>(i % 20) * 7 - 65, 1, static_cast<float>(i / 20) * 9 - 42});
    hud.screen->FindBelow<FullMapSwitchController>()->ShowMap();
    for (int i = 0; i < 100; ++i) app.Step();
    float yaw = 0;
    for (auto _ : state) {
      // The yaw grows by 2 in each iteration, so no two successive frames have the same view.
      hud.camera->GetTransform().SetRotation(engine::Quat::Euler(0, yaw += 2, 0));
      app.Step();
    }
  }
  // The block above has ended, so the HUD and then its scope are destroyed before the sound system
  // shuts down.
  battle::SoundSystem::Shutdown();
}
BENCHMARK(MarksOfARaid)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

}  // namespace ui
