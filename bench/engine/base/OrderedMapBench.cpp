/*
 * Compares OrderedMap with std::unordered_map for look-ups and with a vector of pairs for walks.
 * Both sides of a look-up get the same keys in the same order from MakeKey and MakeKeys, and every
 * key searched for is present, so misses aren't measured. An iteration covers all keys or entries,
 * so divide its time by the size to get the cost of one.
 */
#include <string>
#include <unordered_map>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/base/OrderedMap.h"

// Look-ups against std::unordered_map, walks against a vector.
namespace engine {

namespace {

// Spreads the keys out: 0, 7919, 15838 and so on. An int key holds up to i = 271,181.
template <class Key>
Key MakeKey(int64_t i) {
  if constexpr (std::is_same_v<Key, std::string>) {
    return "some_key_" + std::to_string(i * 7919);
  } else {
    return static_cast<Key>(i * 7919);
  }
}

// Steps through the keys by 31, so the search doesn't follow the order of insertion: with 8 keys
// it goes 0, 7, 6, 5. Each key comes up once as long as the size isn't a multiple of 31.
template <class Key>
std::vector<Key> MakeKeys(const benchmark::State& state) {
  std::vector<Key> keys;
  for (int64_t i = 0; i < state.range(0); ++i) keys.push_back(MakeKey<Key>(i * 31 % state.range(0)));
  return keys;
}

template <class Key>
void FindInOrderedMap(benchmark::State& state) {
  OrderedMap<Key, int> map;
  for (int64_t i = 0; i < state.range(0); ++i) map.Add(MakeKey<Key>(i), 1);
  const auto keys = MakeKeys<Key>(state);
  for (auto _ : state)
    for (const Key& key : keys) benchmark::DoNotOptimize(map.Find(key));
}

template <class Key>
void FindInUnorderedMap(benchmark::State& state) {
  std::unordered_map<Key, int> map;
  for (int64_t i = 0; i < state.range(0); ++i) map.emplace(MakeKey<Key>(i), 1);
  const auto keys = MakeKeys<Key>(state);
  for (auto _ : state)
    for (const Key& key : keys) benchmark::DoNotOptimize(map.find(key));
}

void WalkOrderedMap(benchmark::State& state) {
  OrderedMap<int, int> map;
  for (int i = 0; i < state.range(0); ++i) map.Add(i, i);
  for (auto _ : state) {
    // An int is enough for 1,000 entries (499,500), and for up to 65,536.
    int sum = 0;
    for (const auto& [key, value] : map) sum += value;
    benchmark::DoNotOptimize(sum);
  }
}

void WalkVector(benchmark::State& state) {
  std::vector<std::pair<int, int>> list;
  for (int i = 0; i < state.range(0); ++i) list.emplace_back(i, i);
  for (auto _ : state) {
    int sum = 0;
    for (const auto& [key, value] : list) sum += value;
    benchmark::DoNotOptimize(sum);
  }
}

BENCHMARK(FindInOrderedMap<int>)->Arg(8)->Arg(1000);
BENCHMARK(FindInUnorderedMap<int>)->Arg(8)->Arg(1000);
BENCHMARK(FindInOrderedMap<std::string>)->Arg(8)->Arg(1000);
BENCHMARK(FindInUnorderedMap<std::string>)->Arg(8)->Arg(1000);
BENCHMARK(WalkOrderedMap)->Arg(1000);
BENCHMARK(WalkVector)->Arg(1000);

}  // namespace

}  // namespace engine
