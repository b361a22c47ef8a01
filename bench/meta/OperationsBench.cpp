/*
 * Times a move inside one large container together with its undoing, so each iteration leaves the
 * layout as it found it.
 */
#include <benchmark/benchmark.h>

#include "items/operations/moving/AddItemOperation.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "metatest/TestAccountContext.h"

// The time of an operation on one item must not depend on the number of items.
namespace meta {

namespace {

void MoveAndRevert(benchmark::State& state) {
  TestAccount account;
  items::Item& warehouse = *account.Items.Create(IdOf(Warehouse));
  warehouse.Container()->SetInspected(true);
  std::vector<core::UniqueId> ids;
  for (int64_t i = 0; i < state.range(0); ++i) {
    const items::ItemPtr item = account.Items.Create(IdOf(Rubbish));
    // The items fill rows of ten: item 4999 lies at {9, 499}, so row 500, the target of the moves,
    // is still free.
    warehouse.Container()->AddItem(*item, {static_cast<int32_t>(i % 10), static_cast<int32_t>(i / 10)});
    ids.push_back(item->Id());
  }

  const std::shared_ptr<AccountContext> accountContext = account.MakeContext();
  const auto context = ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
  size_t next = 0;
  for (auto _ : state) {
    // 37 shares no factor with 50 or 5000, so all items get their turn before one comes again.
    next = (next + 37) % ids.size();
    items::AddItemOperation move(ids[next], warehouse.Id(), {3, 500});
    if (!move.ExecuteLocally(*context, nullptr) || !move.RevertLocally(*context, nullptr))
      state.SkipWithError("refused");
    // Events are handled inside the loop, so they can't pile up over the iterations.
    account.Events.ProcessEvents();
  }
}
BENCHMARK(MoveAndRevert)->Arg(50)->Arg(5000);

}  // namespace

}  // namespace meta
