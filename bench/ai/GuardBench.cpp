#include <benchmark/benchmark.h>

#include "ai/agents/AIUtils.h"
#include "aitest/BotFight.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/world/CollisionCasts.h"
#include "engine/entity/World.h"
#include "engine/physics/CollisionWorld.h"

namespace ai {

namespace {

// A guard fights somebody of whom it sees the whole body.
class Fight final : public BotFight {
 public:
  explicit Fight(std::string_view kind = "Guard with a rifle")
      : _bot(AddBot(1, {.AiSettingsId = SettingsOf(kind)})),
        _enemy(AddTarget(2, {0, 0, 12}, {{0, 0, 0.9f}, {1, 0.9f, 1.4f}, {5, 1.45f, 1.8f}})) {
    for (int i = 0; i < 1200 && !_bot.Aiming.HitPredicted; ++i) Run(1);
  }
  void TestBody() override {}

  void Turn() { Run(1); }
  // Does the guard's search for walls alone: for each part of the body that could be hit, the guard looks whether one
  // hides it.
  void LookForWalls() {
    engine::CollisionHit wall;
    for (const AIBodyPartTarget& part : *World().Get<AIBodyPartsTargetInfo>(_enemy)) {
      const bool isHidden = _bot.DataSource.CollisionWorld().CastRay(_bot.CharacterInfo.ProjectileSpawnPoint,
                                                                     part.Position, battle::kMapRay, wall);
      benchmark::DoNotOptimize(isHidden);
    }
  }

 private:
  core::UniqueId SettingsOf(std::string_view alias) const {
    return (*std::ranges::find_if(settings.GetAllData(), [&](const auto& data) { return data->Alias == alias; }))->Id;
  }

  AIAgent& _bot;
  Entity _enemy;
};

// The walls may take three tenths on top of what all else takes: at most 3/13 of the turn.
void AGuardsTurn(benchmark::State& state) {
  Fight fight;
  for (auto _ : state) fight.Turn();
}
BENCHMARK(AGuardsTurn)->Unit(benchmark::kMicrosecond);

// These may take half as long again as a guard's turn.
void ARobbersTurn(benchmark::State& state) {
  Fight fight("Robber with a knife");
  for (auto _ : state) fight.Turn();
}
BENCHMARK(ARobbersTurn)->Unit(benchmark::kMicrosecond);

void ATurnOfAPatrol(benchmark::State& state) {
  Fight fight("Member of a patrol");
  for (auto _ : state) fight.Turn();
}
BENCHMARK(ATurnOfAPatrol)->Unit(benchmark::kMicrosecond);

void WallsOfAGuardsTurn(benchmark::State& state) {
  Fight fight;
  for (auto _ : state) fight.LookForWalls();
}
BENCHMARK(WallsOfAGuardsTurn)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace ai
