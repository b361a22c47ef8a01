/*
 * Times how long FindNearestEnemy takes for one aiming character among 6, 60 and 600 others. Each
 * run builds its own plain world, gives every other character a chest box that links back to it,
 * and steps the world once. Only then does the timed loop start, so building and stepping aren't
 * measured.
 */
#include <benchmark/benchmark.h>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/state/CharacterState.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"

namespace battle {
namespace {

// The search grows in proportion to the living characters. All are in sight, but only the first needs a ray: nobody
// else stands nearer to the middle of the view.
void SearchAmong(benchmark::State& state) {
  engine::SystemRegistry systems;
  systems.Add<engine::FixedStepGroup>();
  engine::RegisterPhysicsSystems(systems);
  engine::World& world = engine::Worlds::Create("Aim", engine::WorldKind::Plain, systems);
  const engine::Entity self = world.Create(CharacterState(), engine::Position(), engine::Rotation(),
                                           AimingState{.BarrelPoint = {0, 1.4f, 0.5f}});
  for (int i = 0; i < state.range(0); ++i) {
    // A row along x at a depth of 30: 1, 1.2, 1.4 and so on, so six characters end at x = 2. The
    // chests are 0.4 wide, so neighbours overlap.
    const engine::Vec3 position{1 + 0.2f * static_cast<float>(i), 0, 30};
    const engine::Entity other = world.Create(CharacterState(), engine::Position{position}, engine::Rotation());
    const engine::Collider chest =
        engine::Collider::Box({.center = {0, 1.2f, 0}, .size = {0.4f, 0.4f, 0.3f}}, kHitBoxes);
    world.Add(AddHitCollider(world, other, chest), BodyPartLink{0});
  }
  world.Update(0.1);
  items::GameplayConstantsData constants;
  constants.AimAssistSettings.Settings = {
      {.DetectionType = items::AimAssistType::Cone, .MaxDistance = 90, .ConeAngle = 60}};
  AimAssistController assist(constants, world);
  for (auto _ : state) benchmark::DoNotOptimize(assist.FindNearestEnemy(self, {{0, 1.5f, 0}, {}}, 0));
  // The fit to oN takes its N from here: the number of other characters, without the searcher.
  state.SetComplexityN(state.range(0));
  world.Dispose();
}
BENCHMARK(SearchAmong)->Arg(6)->Arg(60)->Arg(600)->Unit(benchmark::kMicrosecond)->Complexity(benchmark::oN);

}  // namespace
}  // namespace battle
