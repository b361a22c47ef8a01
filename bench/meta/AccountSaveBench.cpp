#include <benchmark/benchmark.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "items/containers/ItemsContainerUtils.h"
#include "meta/account/OfflineAccountContextSource.h"
#include "metatest/TestAccountContext.h"

// Offline play makes the text of an account between two frames: with twice as many things in the stash it must cost at
// most 2.2 times as much.
namespace meta {

static void MakeSave(benchmark::State& state) {
  TestAccount account;
  const std::shared_ptr<AccountContext> context = account.MakeContext();
  for (int64_t i = 0; i < state.range(0); ++i)
    items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*account.StashItem->Container(),
                                                                         *account.Items.Create(IdOf(Cartridges)));
  const core::JsonAbstractionSerializer serializer(TestDesignData::Get().TypeResolver);
  for (auto _ : state) {
    OfflineAccountContextSource source;
    source.InventoryDto = context->GetInventoryDto();
    benchmark::DoNotOptimize(serializer.SerializeObject(source));
  }
}
BENCHMARK(MakeSave)->Arg(1000)->Arg(2000)->Unit(benchmark::kMicrosecond);

}  // namespace meta
