#include <vector>

#include <benchmark/benchmark.h>

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Types.h"

// Walks against plain arrays, recorded changes against direct ones, many queries against few.
namespace engine {

namespace {

struct Place {
  Vec3 value;
};
struct Speed {
  Vec3 value;
};
struct Heat {
  float value = 0;
};
struct Event {
  Entity who;
  int what = 0;
};
template <int N>
struct Tag {};

constexpr int kEntities = 5'000;
constexpr int kEvents = 1'000;
constexpr float kStep = 1 / 60.0f;

World& NewWorld() {
  static const SystemRegistry none;
  return Worlds::Create("Bench", WorldKind::Plain, none);
}

void Move(Place& place, const Speed& speed, Heat& heat) {
  place.value += speed.value * kStep;
  heat.value += place.value.x * kStep;
}

void WalkArrays(benchmark::State& state) {
  std::vector<Place> places(kEntities);
  std::vector<Speed> speeds(kEntities, Speed{{1, 2, 3}});
  std::vector<Heat> heats(kEntities);
  for (auto _ : state) {
    for (size_t i = 0; i < kEntities; ++i) Move(places[i], speeds[i], heats[i]);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(WalkArrays);

void WalkEntities(benchmark::State& state) {
  World& world = NewWorld();
  for (int i = 0; i < kEntities; ++i) world.Create(Place{}, Speed{{1, 2, 3}}, Heat{});
  const EntityQuery query = world.NewQuery().All<Place, Speed, Heat>();
  for (auto _ : state)
    Each(query, [&](Entity e) { Move(*world.Get<Place>(e), *world.Get<Speed>(e), *world.Get<Heat>(e)); });
  world.Dispose();
}
BENCHMARK(WalkEntities);

template <int... N>
void MakeQueries(World& world, std::integer_sequence<int, N...>) {
  (void(EntityQuery(world.NewQuery().All<Place, Tag<N>>())), ...);
}

void EventsDirectly(benchmark::State& state) {
  World& world = NewWorld();
  const EntityQuery events = world.NewQuery().All<Event>();
  for (auto _ : state) {
    for (int i = 0; i < kEvents; ++i) world.Create(Event{{}, i});
    world.DestroyAll(events);
  }
  world.Dispose();
}
BENCHMARK(EventsDirectly);

template <int Queries>
void EventsThroughBuffer(benchmark::State& state) {
  World& world = NewWorld();
  MakeQueries(world, std::make_integer_sequence<int, Queries>());
  const EntityQuery events = world.NewQuery().All<Event>();
  CommandBuffer commands(world);
  for (auto _ : state) {
    for (int i = 0; i < kEvents; ++i) commands.Add(commands.Create(), Event{{}, i});
    commands.Play();
    Each(events, [&](Entity e) { commands.Destroy(e); });
    commands.Play();
  }
  world.Dispose();
}
BENCHMARK(EventsThroughBuffer<10>);
BENCHMARK(EventsThroughBuffer<300>);

}  // namespace
}  // namespace engine
