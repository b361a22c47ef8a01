/*
 * Measures what a player does with a stash: moving an item, walking through all, saving and
 * loading, and sorting. MakeStash fills a grid with equal stones, and most benchmarks run at a
 * small and a large count so that growth shows. SortPuzzle builds its own grid, packed without a
 * gap. Building lies outside the timed loops.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Memory.h"
#include "engine/serial/MsgPackRecord.h"
#include "items/components/ContainerComponents.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/model/BaseComponent.h"
#include "items/sorting/ItemsContainerSorter.h"

// The time of a player's operation must not depend on how full the stash is. The time for reading and writing a stash
// may grow with its items only.
namespace items {

namespace {

// The variable exists for its initializer, which makes the call before the benchmarks start; the
// comma operator then yields true.
const bool _keepsMemory = (engine::KeepFreedMemory(), true);  // as the game does

ItemPtr MakeStone() {
  ItemPtr stone = Item::CreateDefault();
  stone->AddComponent(std::make_unique<StackableComponent>(StackableComponentData{60}));
  stone->GetComponent<StackableComponent>()->SetQuantity(7);
  return stone;
}

ItemPtr MakeStash(int64_t itemsCount) {
  ItemPtr stash = Item::CreateDefault();
  // The extra row takes up the remainder of the division, so there are always more cells than
  // items: 50 items get 10 by 6, and 55 get the same.
  const ItemSize size{10, static_cast<int32_t>(itemsCount / 10) + 1};
  stash->AddComponent(std::make_unique<SimpleContainerComponent>(SimpleContainerComponentData{size}));
  for (int64_t i = 0; i < itemsCount; ++i) stash->Container()->AddItem(*MakeStone());
  return stash;
}

void FindRemoveAndPlace(benchmark::State& state) {
  const ItemPtr stash = MakeStash(state.range(0));
  // Plain pointers, taken once. A removed item is held by a local ItemPtr until it is back in the
  // stash, so they stay valid from round to round.
  const std::vector<Item*> items = stash->Container()->GetItems(false).ToList();
  size_t next = 0;
  for (auto _ : state) {
    // Jumps about the stash instead of going in order: 37, 24, 11 and so on for 50 items. As 37
    // shares no factor with 50 or 5,000, all items get their turn before any comes again.
    next = (next + 37) % items.size();
    const ItemPtr item = stash->Container()->RemoveItem(items[next]->Id());
    stash->Container()->AddItem(*item);
  }
}
BENCHMARK(FindRemoveAndPlace)->Arg(50)->Arg(5000);

void Walk(benchmark::State& state) {
  const ItemPtr stash = MakeStash(state.range(0));
  int64_t sum = 0;
  for (auto _ : state)
    for (const Item& item : stash->Container()->GetItems(true)) sum += item.IsRotated();
  benchmark::DoNotOptimize(sum);
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(Walk)->Arg(50)->Arg(5000);

void WriteAndReadRecords(benchmark::State& state) {
  const ItemPtr stash = MakeStash(state.range(0));
  for (auto _ : state) {
    // The round trip ends at the records; no items are built from them.
    const std::vector<uint8_t> bytes = engine::ToMsgPack(ItemsContainerFactory::CreateDtoFrom(*stash->Container()));
    benchmark::DoNotOptimize(engine::FromMsgPack<ItemsContainerDto>(bytes));
  }
  // Reported by item, so the rates for 500 and 5,000 agree if the time grows in step with the
  // count.
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(WriteAndReadRecords)->Arg(500)->Arg(5000);

void Sort(benchmark::State& state) {
  const ItemPtr stash = MakeStash(state.range(0));
  for (auto _ : state)
    benchmark::DoNotOptimize(ItemsContainerSorter::TrySortContainer(*stash->Container(), SortingData::CreateDefault()));
}
BENCHMARK(Sort)->Arg(50)->Arg(500);

// Bars around holes fill the whole grid, which no sorting finds again. Giving up has to take about as long as a sort.
void SortPuzzle(benchmark::State& state) {
  const ItemPtr stash = Item::CreateDefault();
  stash->AddComponent(std::make_unique<SimpleContainerComponent>(SimpleContainerComponentData{{5, 500}}));
  // Each block of 5 by 5 holds four bars of six cells around a single one: 4 * 6 + 1 = 25. A
  // hundred blocks fill the grid with 500 items.
  for (int32_t top = 0; top < 500; top += 5)
    for (const auto& [cell, size] : {std::pair(Cell{0, 0}, ItemSize{3, 2}),
                                     {Cell{3, 0}, ItemSize{2, 3}},
                                     {Cell{2, 3}, ItemSize{3, 2}},
                                     {Cell{0, 2}, ItemSize{2, 3}},
                                     {Cell{2, 2}, ItemSize{1, 1}}}) {
      const ItemPtr bar =
          Item::CreateDefault(core::UniqueId::New(), std::make_unique<BaseComponent>(BaseComponentData{.Size = size}));
      // Given an exact cell, since the pattern has to come out as planned; top moves it down to
      // its block.
      stash->Container()->AddItem(*bar, cell + Cell{0, top});
    }
  for (auto _ : state)
    benchmark::DoNotOptimize(ItemsContainerSorter::TrySortContainer(*stash->Container(), SortingData::CreateDefault()));
}
BENCHMARK(SortPuzzle);

}  // namespace

}  // namespace items
