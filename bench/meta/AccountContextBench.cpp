#include <benchmark/benchmark.h>

#include "metatest/TestAccountContext.h"

// A server ticks all accounts that are in use each frame: ten times as many must cost at most eleven times as much.
namespace meta {

static void TickAccounts(benchmark::State& state) {
  std::vector<std::unique_ptr<TestAccount>> accounts;
  std::vector<std::shared_ptr<AccountContext>> contexts;
  for (int64_t i = 0; i < state.range(0); ++i) {
    TestAccount& account = *accounts.emplace_back(std::make_unique<TestAccount>());
    account.Build(Generator, core::UniqueId::New());
    account.Build(Module);
    account.Equip(Torso, items::EquipmentSlotType::BodyPartTorso);
    contexts.push_back(account.MakeContext());
    const std::vector<CraftBenchData> crafting = {
        {.CraftRecipeDataId = TestRecipe(0), .Status = CraftBenchStatus::Crafting, .DurationLeft = 1e9f}};
    contexts.back()->InitializeCraftBenches(crafting);
  }
  engine::UtcTime now = engine::UtcTime::FromDate(2026, 12, 22);
  for (auto _ : state) {
    now += engine::Duration::FromMilliseconds(16);
    for (const auto& context : contexts) {
      if (!context->Tick(0.016f, now)) state.SkipWithError("nothing to do");
      context->ProcessEvents();
    }
  }
}
BENCHMARK(TickAccounts)->Arg(100)->Arg(1000);

}  // namespace meta
