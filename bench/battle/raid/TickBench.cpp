#include <benchmark/benchmark.h>

#include "battle/rules/character/CharacterWeaponAttachPoints.h"
#include "battletest/RunningRaid.h"
#include "engine/assets/AssetService.h"
#include "engine/replication/ReplicationSystems.h"
#include "engine/scenetest/HeadlessApp.h"

namespace battle {

namespace {

// Plays the same tick of a raid again and again, as clients do after each correction. The characters hold their weapons
// where the table of their figure says, or all at one place.
class ReplayedRaid final : public RunningRaidTest {
 public:
  ReplayedRaid(int count, bool hasTable) {
    engine::AssetHandle<CharacterWeaponAttachPointsAsset> asset =
        engine::Load<CharacterWeaponAttachPointsAsset>("Characters/WeaponAttachPoints");
    asset.Wait();
    const auto table = std::make_shared<CharacterWeaponAttachPointsBlobAsset>(*asset.Result());
    for (int i = 0; i < count; ++i) {
      const engine::Entity character = CharacterOf(Join());
      if (hasTable) World().Add(character, CharacterWeaponAttachPoints{table});
    }
    Run(60);
  }
  void Play() { World().Find<engine::PredictionGroup>()->Update(); }

 private:
  void TestBody() override {}
  engine::HeadlessApp _app;
};

void PlayAgain(benchmark::State& state, bool hasTable) {
  ReplayedRaid raid(4, hasTable);
  for (auto _ : state) raid.Play();
}
BENCHMARK_CAPTURE(PlayAgain, OneHoldingPoint, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(PlayAgain, TableOfPoints, true)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
