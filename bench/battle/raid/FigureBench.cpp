/*
 * Measures what the figures of a raid cost when they are drawn, when they change clothes and when
 * many of them arrive at once. Each benchmark registers the types first, then builds a headless
 * app and loads its figures from templates. The frames of standing figures are timed by the
 * library, whereas the other two benchmarks take the time themselves, because only a part of each
 * iteration counts. These two share a small wardrobe, whose equipment is handed to a figure's
 * visual controller and then followed until the clothes are loaded.
 */
#include <chrono>

#include <benchmark/benchmark.h>

#include "battle/raid/Register.h"
#include "battle/stage/culling/ScriptableCullingGroup.h"
#include "battle/stage/culling/ScriptableLodGroup.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/config/ConfigVarManager.h"
#include "engine/anim/Animator.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/Allocations.h"
#include "engine/types/TypeRegistry.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"

namespace battle {

namespace {

using engine::SceneObject;

// A frame of 60 figures of the game: with clothes and four weapons each, against bare ones. The light is that of the
// maps. Out of view, the shadows don't reach the picture either.

constexpr int kFigures = 60;

// Works directly on the figure's components, without entities or an equipment. A piece of clothing
// whose template has no attachment is left out silently.
void Arm(engine::HeadlessApp& app, SceneObject& figure) {
  for (const char* clothes : {"Characters/Clothes/Backpack", "Characters/Clothes/ChestRig"})
    if (auto* attachment = Instantiate(app.LoadTemplate(clothes))->Find<BaseAttachment>())
      attachment->Attach(*figure.Find<EquipmentVisualController>());
  auto& weapons = *figure.Find<WeaponAttachController>();
  // Only the first weapon finds this true. The exchange clears it, so the second rifle, the pistol
  // and the knife are added as inactive.
  bool isInHands = true;
  for (const auto& [model, place] :
       {std::pair("Items/PatrolRifle", 2), {"Items/PatrolRifle", 2}, {"Items/Pistol", 3}, {"Items/Knife", 3}}) {
    SceneObject& weapon = *Instantiate(app.LoadTemplate(model));
    weapons.AddWeapon(weapon, place, true);
    weapons.SetWeaponActive(weapon, std::exchange(isInHands, false), false, false);
  }
}

// The four variants differ only in the weapons and clothes and in the camera's direction, so their
// times can be set against each other.
void Frames(benchmark::State& state, bool isArmed, bool isInView) {
  engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
  RegisterTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  engine::NullRenderer renderer(true);
  renderer.SetRecording(false);
  auto& camera = engine::CreateObject("Camera");
  ScriptableCullingGroup culling(1, kFigures, {15, 50}, true);
  culling.SetTargetCamera(&camera.AddComponent<engine::Camera>());
  // The figures stand at z from 0 to 5, in front of a camera at z = -12 that looks along +z.
  // Turned by 180 degrees, it has all of them behind it.
  camera.GetTransform().SetPose({0, 2, -12}, engine::Quat::Euler(0, isInView ? 0 : 180, 0));
  auto& sun = engine::CreateObject("Sun");
  sun.AddComponent<engine::Light>().SetCastsShadows(true);
  sun.GetTransform().SetRotation(engine::Quat::Euler(48, -35, 0));
  for (int i = 0; i < kFigures; ++i) {
    SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
    // Rows of ten, one unit apart: figure 37 stands at x = 7 - 5 = 2 and z = 3.
    figure.GetTransform().SetPosition({static_cast<float>(i % 10) - 5, 0, static_cast<float>(i / 10)});
    if (isArmed) Arm(app, figure);
    culling.AddLodGroup(figure.Find<ScriptableLodGroupBehaviour>()->GetOrInitializeScriptableLodGroup());
  }
  // These frames come before the allocations are read, so that what the figures allocate at their
  // start isn't charged to the measured frames.
  for (int i = 0; i < 3; ++i) app.Step();
  const size_t before = engine::AllocationCount();
  for (auto _ : state) {
    culling.Tick();
    app.Step();
  }
  // The counter holds the total of all iterations, and the flag has the library divide it by their
  // number.
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(engine::AllocationCount() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(Frames, BareInView, false, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, ArmedInView, true, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, BareOutOfView, false, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, ArmedOutOfView, true, false)->Unit(benchmark::kMicrosecond);

using Clock = std::chrono::steady_clock;  // the app stops the program's own
using Seconds = std::chrono::duration<double>;

// An equipment with a place on the back, and two things that fit there.
struct Wardrobe {
  // Loads each model at once, so that a later change of clothes doesn't include the first reading
  // of its template. The visual name of an item is the address of that template.
  explicit Wardrobe(engine::HeadlessApp& app) : equipment(core::UniqueId::New(), MakeSettings()) {
    for (const char* model : {"Characters/Clothes/Backpack", "Characters/Clothes/ChestRig"}) {
      app.LoadTemplate(model);
      items::BaseComponentData base;
      base.VisualName = model;
      templates.push_back(
          items::Item::CreateDefault(core::UniqueId::New(), std::make_unique<items::BaseComponent>(std::move(base))));
      clothes.push_back(std::make_shared<items::Item>(core::UniqueId::New(), templates.back().get()));
    }
  }
  // Made once and kept until the program ends, so the reference given to an equipment outlives
  // every wardrobe.
  static const items::EquipmentSettingsData& MakeSettings() {
    static const items::EquipmentSettingsData settings = [] {
      items::EquipmentSettingsData made;
      // The only slot, which is why the index 0 is used for taking off and putting on.
      made.ItemSlots.emplace_back(static_cast<int32_t>(items::EquipmentSlotType::Backpack));
      return made;
    }();
    return settings;
  }
  // The slot is emptied first, since both things compete for it. On the first call there is
  // nothing to remove yet.
  void PutOn(size_t which) {
    equipment.RemoveItemFromSlot(0);
    equipment.EquipItem(*clothes[which], 0);
  }

  // The items in `clothes` are built from bare pointers to those in `templates`. Members are
  // destroyed in reverse order, so the equipment goes first, then the clothes, and the templates
  // last.
  std::vector<items::ItemPtr> templates, clothes;
  items::Equipment equipment;
};

// Measures the time beyond usual frames when one of several figures changes its backpack for a rig and back.
void ChangeClothes(benchmark::State& state) {
  for (const auto registerTypes : {engine::RegisterBridgeTypes, RegisterTypes})
    registerTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  std::vector<EquipmentVisualController*> outfits;
  for (int64_t i = 0; i < state.range(0); ++i) {
    outfits.push_back(Instantiate(app.LoadTemplate("Characters/Humanoid"))->Find<EquipmentVisualController>());
    outfits.back()->Find<engine::Animator>()->SetEnabled(false);  // else the frames differ by more than the change
  }

  Wardrobe wardrobe(app);
  // Serves both as the yardstick before a change and as the frames after it, so the two sides
  // cover equally many frames.
  const auto runFrames = [&] {
    const auto start = Clock::now();
    for (int i = 0; i < 2; ++i) app.Step();
    return Seconds(Clock::now() - start).count();
  };
  size_t next = 0;
  for (auto _ : state) {
    // Taken anew in each iteration, right before the change, so that a slow drift of the frame
    // time cancels out.
    const double usual = runFrames();
    wardrobe.PutOn(next++ % 2);
    const auto start = Clock::now();
    outfits[0]->UpdateFrom(wardrobe.equipment, false);
    runFrames();
    // If two usual frames take 400 µs and the change with its two frames 650 µs, 250 µs are
    // reported. Noise can make the difference negative, and then it counts as zero.
    state.SetIterationTime(std::max(Seconds(Clock::now() - start).count() - usual, 0.0));
    // Two frames have to be enough for the change. If they weren't, the time would leave out part
    // of the work, so the benchmark fails instead.
    if (!outfits[0]->IsAssetsLoaded() || !outfits[0]->GetAttachedVisualFromSlot(items::EquipmentSlotType::Backpack))
      return state.SkipWithError("the clothes aren't worn");
  }
}
BENCHMARK(ChangeClothes)->Arg(6)->Arg(60)->Iterations(500)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Several figures with two weapons each come at once, and are dressed as soon as they are there. Measures the longest
// frame, and counts the frames until all are dressed.
void Arrive(benchmark::State& state) {
  for (const auto registerTypes : {engine::RegisterBridgeTypes, RegisterTypes})
    registerTypes(engine::TypeRegistry::Shared());
  core::ConfigVarManager configVars;
  HybridCompanionSystem::RegisterConfigVars(configVars);
  engine::SystemRegistry systems;
  engine::RegisterBridgeSystems(systems);
  double frames = 0, most = 0;
  for (auto _ : state) {
    // App and world are new in each iteration, so that every arrival starts without the figures
    // and weapons of the one before.
    engine::HeadlessApp app;
    Wardrobe wardrobe(app);
    wardrobe.PutOn(0);
    engine::World& world = engine::Worlds::Create("Raid", engine::WorldKind::Client, systems);
    world.Initialization().Append(world.GetOrCreate<HybridCompanionSystem>());
    std::vector<engine::Entity> figures;
    for (int64_t i = 0; i < state.range(0); ++i) {
      // The entity gets nothing but the address of its model. The companion system has to find it
      // and link a scene object to it.
      const auto add = [&](const char* address) {
        return world.Create(HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, address});
      };
      figures.push_back(add("Characters/Humanoid"));
      for (const char* weapon : {"Items/PatrolRifle", "Items/Pistol"}) add(weapon);
    }
    // Each linked entity counts once, weapons included. For 15 figures the loop below waits for 3
    // * 15 = 45 of them.
    const engine::EntityQuery models = world.NewQuery().All<HybridCompanionLink>();
    double longest = 0;
    int known = 0;
    // `frames` also counts the frame in which the last figure is done, and runs on through all
    // iterations. The average is formed only at the end.
    for (bool isDone = false; !isDone; ++frames) {
      const auto start = Clock::now();
      world.Update(1 / 60.0);
      app.Step(1 / 60.0);
      isDone = models.Count() == 3 * state.range(0);
      for (const engine::Entity figure : figures) {
        const engine::SceneObject* object = FindCompanion(world, figure);
        auto* outfit = object ? object->Find<EquipmentVisualController>() : nullptr;
        // Repeated in each frame until the clothes are loaded. A figure without its scene object
        // is skipped, but keeps the loop going.
        if (outfit && !outfit->IsAssetsLoaded()) outfit->UpdateFrom(wardrobe.equipment, false);
        isDone = isDone && outfit && outfit->IsAssetsLoaded();
      }
      longest = std::max(longest, Seconds(Clock::now() - start).count());
      // The models that this frame added: with 30 known and 40 now, it's 10. `most` is kept across
      // iterations, while `known` starts from zero in each.
      most = std::max(most, static_cast<double>(models.Count() - std::exchange(known, models.Count())));
    }
    state.SetIterationTime(longest);
    // The world ends here, while the app and the wardrobe still exist.
    world.Dispose();
  }
  state.counters["frames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
  state.counters["mostModels"] = most;
}
BENCHMARK(Arrive)->Arg(15)->Arg(60)->Iterations(5)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
