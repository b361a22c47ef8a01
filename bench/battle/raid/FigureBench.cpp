#include <benchmark/benchmark.h>

#include "battle/raid/Register.h"
#include "battle/stage/culling/ScriptableCullingGroup.h"
#include "battle/stage/culling/ScriptableLodGroup.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "engine/base/Clock.h"
#include "engine/bridge/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/Allocations.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/BaseComponent.h"
#include "items/equipment/Equipment.h"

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
  engine::NullRenderer renderer(true);
  renderer.SetRecording(false);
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
  for (int i = 0; i < 3; ++i) app.Step();
  const size_t before = engine::AllocationCount();
  for (auto _ : state) {
    culling.Tick();
    app.Step();
  }
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(engine::AllocationCount() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(Frames, BareInView, false, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, ArmedInView, true, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, BareOutOfView, false, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, ArmedOutOfView, true, false)->Unit(benchmark::kMicrosecond);

// What it costs beyond the usual frames when one of several figures changes its backpack for a rig and back.
void ChangeClothes(benchmark::State& state) {
  for (const auto registerTypes : {engine::RegisterBridgeTypes, RegisterTypes})
    registerTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  std::vector<EquipmentVisualController*> outfits;
  for (int64_t i = 0; i < state.range(0); ++i)
    outfits.push_back(Instantiate(app.LoadTemplate("Characters/Humanoid"))->Find<EquipmentVisualController>());

  std::vector<items::ItemPtr> templates, clothes;
  for (const char* model : {"Characters/Clothes/Backpack", "Characters/Clothes/ChestRig"}) {
    app.LoadTemplate(model);
    items::BaseComponentData base;
    base.VisualName = model;
    templates.push_back(
        items::Item::CreateDefault(core::UniqueId::New(), std::make_unique<items::BaseComponent>(std::move(base))));
    clothes.push_back(std::make_shared<items::Item>(core::UniqueId::New(), templates.back().get()));
  }
  items::EquipmentSettingsData settings;
  settings.ItemSlots.emplace_back(static_cast<int32_t>(items::EquipmentSlotType::Backpack));
  items::Equipment equipment(core::UniqueId::New(), settings);
  const auto runFrames = [&] {
    const engine::Stopwatch time;
    for (int i = 0; i < 2; ++i) app.Step();
    return time.Seconds();
  };
  size_t next = 0;
  for (auto _ : state) {
    const double usual = runFrames();
    equipment.RemoveItemFromSlot(0);
    equipment.EquipItem(*clothes[next++ % clothes.size()], 0);
    const engine::Stopwatch time;
    outfits[0]->UpdateFrom(equipment, false);
    const double update = time.Seconds();
    state.SetIterationTime(std::max(update + runFrames() - usual, 0.0));
  }
}
BENCHMARK(ChangeClothes)->Arg(6)->Arg(60)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
