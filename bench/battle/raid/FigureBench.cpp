#include <benchmark/benchmark.h>

#include "battle/raid/Register.h"
#include "battle/stage/culling/ScriptableLodGroup.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "engine/bridge/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

namespace {

using engine::SceneObject;

// A frame of 60 figures of the game: with clothes and four weapons each, against bare ones. The light is that of the
// maps. Out of view, the shadows don't reach the picture either.

constexpr int kFigures = 60;

void Arm(engine::HeadlessApp& app, SceneObject& figure) {
  for (const char* clothes : {"Characters/Clothes/Backpack", "Characters/Clothes/ChestRig"})
    if (auto* attachment = Instantiate(app.LoadTemplate(clothes))->Find<BaseAttachment>())
      attachment->Attach(*figure.Find<EquipmentVisualController>());
  auto& weapons = *figure.Find<WeaponAttachController>();
  bool isInHands = true;
  for (const auto& [model, place] :
       {std::pair("Items/PatrolRifle", 2), {"Items/PatrolRifle", 2}, {"Items/Pistol", 3}, {"Items/Knife", 3}}) {
    SceneObject& weapon = *Instantiate(app.LoadTemplate(model));
    weapons.AddWeapon(weapon, place, true);
    weapons.SetWeaponActive(weapon, std::exchange(isInHands, false), false, false);
  }
}

void Frames(benchmark::State& state, bool isArmed, bool isInView) {
  engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
  RegisterTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  engine::NullRenderer recorder(true);
  auto& camera = engine::CreateObject("Camera");
  ScriptableCullingGroup culling(1, kFigures, {15, 50}, true);
  culling.SetTargetCamera(&camera.AddComponent<engine::Camera>());
  camera.GetTransform().SetPose({0, 2, -12}, engine::Quat::Euler(0, isInView ? 0 : 180, 0));
  auto& sun = engine::CreateObject("Sun");
  sun.AddComponent<engine::Light>().SetCastsShadows(true);
  sun.GetTransform().SetRotation(engine::Quat::Euler(48, -35, 0));
  for (int i = 0; i < kFigures; ++i) {
    SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
    figure.GetTransform().SetPosition({static_cast<float>(i % 10) - 5, 0, static_cast<float>(i / 10)});
    if (isArmed) Arm(app, figure);
    culling.AddLodGroup(figure.Find<ScriptableLodGroupBehaviour>()->GetOrInitializeScriptableLodGroup());
  }
  app.Step();
  for (auto _ : state) {
    culling.Tick();
    app.Step();
    recorder.TakeRecord();
  }
}
BENCHMARK_CAPTURE(Frames, BareInView, false, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, ArmedInView, true, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, BareOutOfView, false, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, ArmedOutOfView, true, false)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
