/*
 * Measures how fast rows of items are read from JSON and how fast they go to MessagePack and back.
 * Item is described twice, by Describe for the engine and by MSGPACK_DEFINE for the library, so
 * both handle the same nine fields. MakeItems yields equal rows for equal counts, which keeps the
 * compared benchmarks on the same data.
 */
#include <string>
#include <vector>

#include <benchmark/benchmark.h>
#include <msgpack.hpp>

#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/testing/Allocations.h"
#include "engine/types/TypeBuilder.h"

// Rows of items: our JSON reader against the bare parse of the same text, our MessagePack against the usual library.
namespace engine {

namespace {

struct Item {
  ENGINE_RECORD(Item)
  std::string Name;
  std::string Icon;
  int32_t Width = 0;
  int32_t Height = 0;
  float Weight = 0;
  double Price = 0;
  bool IsStackable = false;
  int64_t Experience = 0;
  std::vector<int32_t> Tags;

  // The library writes the members as an array in this order, without names. The keys in Describe
  // follow the same order, and a new field belongs in both.
  MSGPACK_DEFINE(Name, Icon, Width, Height, Weight, Price, IsStackable, Experience, Tags)
};
void Item::Describe(TypeBuilder<Item>& t) {
  t.Field("Name", &Item::Name).Key(0);
  t.Field("Icon", &Item::Icon).Key(1);
  t.Field("Width", &Item::Width).Key(2);
  t.Field("Height", &Item::Height).Key(3);
  t.Field("Weight", &Item::Weight).Key(4);
  t.Field("Price", &Item::Price).Key(5);
  t.Field("IsStackable", &Item::IsStackable).Key(6);
  t.Field("Experience", &Item::Experience).Key(7);
  t.Field("Tags", &Item::Tags).Key(8);
}

// All values follow from the index. Item 7 has size 3 by 2, weight 1.75, price 10.5, experience 1
// << 7 = 128 and the tags 7, 8 and 9. The shift stays below 50, so it fits the 64-bit field while
// giving numbers of many lengths.
std::vector<Item> MakeItems(int count) {
  std::vector<Item> items;
  for (int i = 0; i < count; ++i) {
    const std::string number = std::to_string(i);
    items.push_back({"Item " + number,
                     "UI/Icons/Items/Item_" + number,
                     i % 5 + 1,
                     i % 3 + 1,
                     0.25f * static_cast<float>(i % 40),
                     1.5 * i,
                     i % 2 == 0,
                     int64_t{1} << (i % 50),
                     {i, i + 1, i + 2}});
  }
  return items;
}

const std::string& ItemsText() {
  // Built at the first call and then shared. Callers fetch it before their loop, which keeps the
  // building out of their times.
  static const std::string text = ToJson(MakeItems(60'000), JsonOptions::Design());  // about 10 MB
  return text;
}

void ReadJson(benchmark::State& state) {
  const std::string& text = ItemsText();
  for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::vector<Item>>(text, JsonOptions::Design()));
  state.SetBytesProcessed(static_cast<int64_t>(text.size()) * state.iterations());
}
BENCHMARK(ReadJson);

void ParseJsonOnly(benchmark::State& state) {
  const std::string& text = ItemsText();
  // Stops at the tree and makes no items, over the same bytes as ReadJson, so the two rates can be
  // compared directly.
  for (auto _ : state) benchmark::DoNotOptimize(JsonTree(text));
  state.SetBytesProcessed(static_cast<int64_t>(text.size()) * state.iterations());
}
BENCHMARK(ParseJsonOnly);

constexpr int kRecords = 100'000;

void MsgPackThereAndBack(benchmark::State& state) {
  const std::vector<Item> items = MakeItems(kRecords);
  MsgPackWriter w;
  // Writing once beforehand lets the buffer grow, so the loop counts what writing allocates after
  // that.
  WriteMsgPack(w, items);
  size_t written = 0;
  for (auto _ : state) {
    w.Clear();
    const size_t before = AllocationCount();
    WriteMsgPack(w, items);
    // Taken before the reading starts, whose strings and vectors would otherwise count too. The
    // sum covers all iterations and is not an average.
    written += AllocationCount() - before;
    MsgPackReader r(w.Bytes());
    benchmark::DoNotOptimize(ReadMsgPack<std::vector<Item>>(r));
  }
  state.counters["allocations written"] = static_cast<double>(written);
}
BENCHMARK(MsgPackThereAndBack);

void LibraryThereAndBack(benchmark::State& state) {
  const std::vector<Item> items = MakeItems(kRecords);
  msgpack::sbuffer buffer;
  for (auto _ : state) {
    buffer.clear();
    msgpack::pack(buffer, items);
    // The handle from unpack lives to the end of this statement, long enough for as() to copy the
    // items out of it.
    benchmark::DoNotOptimize(msgpack::unpack(buffer.data(), buffer.size()).get().as<std::vector<Item>>());
  }
}
BENCHMARK(LibraryThereAndBack);

}  // namespace
}  // namespace engine
