/*
 * Times the same Move over three plain vectors and over 5,000 entities found by a query, then the
 * making and destroying of 1,000 event entities, directly and through a command buffer. The buffer
 * runs with 10 and with 300 unrelated queries made beforehand, to show whether their number
 * matters. Each benchmark on entities makes a world without systems and disposes of it at the end.
 */
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Rotation.h"

// Walks against plain arrays, recorded changes against direct ones, many queries against few.
namespace engine {

namespace {

struct Place {
  Vec3 value;
};
struct Facing {
  Quat value;
};
struct Motion {
  // Per second, unlike the turn: Move scales it by kStep, so x grows by 1/60 a tick.
  Vec3 speed{1, 2, 3};
  Quat turn = Quat::Euler(1, 2, 3);  // in a tick
};
struct Event {
  Entity who;
  int what = 0;
};
// Each N is a type of its own, which makes each query in MakeQueries a different one.
template <int N>
struct Tag {};

constexpr int kEntities = 5'000;
constexpr int kEvents = 1'000;
constexpr float kStep = 1 / 60.0f;

World& NewWorld() {
  static const SystemRegistry none;
  return Worlds::Create("Bench", WorldKind::Plain, none);
}

// Moves a body without physics.
void Move(Place& place, Facing& facing, const Motion& motion) {
  place.value += motion.speed * kStep;
  // Rounding would slowly change the length of the quaternion over many ticks if it weren't
  // normalized.
  facing.value = Normalize(facing.value * motion.turn);
}

void WalkArrays(benchmark::State& state) {
  std::vector<Place> places(kEntities);
  std::vector<Facing> facings(kEntities);
  std::vector<Motion> motions(kEntities);
  for (auto _ : state) {
    for (size_t i = 0; i < kEntities; ++i) Move(places[i], facings[i], motions[i]);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(WalkArrays);

void WalkEntities(benchmark::State& state) {
  World& world = NewWorld();
  for (int i = 0; i < kEntities; ++i) world.Create(Place{}, Facing{}, Motion{});
  const EntityQuery query = world.NewQuery().All<Place, Facing, Motion>();
  // Fetches the three components by entity, so the time includes these look-ups besides the walk.
  for (auto _ : state)
    Each(query, [&](Entity e) { Move(*world.Get<Place>(e), *world.Get<Facing>(e), *world.Get<Motion>(e)); });
  world.Dispose();
}
BENCHMARK(WalkEntities);

// Makes one query for each N and drops it at once. All ask for Place, so no event matches them.
// The pack mustn't be empty, as an array can't have zero elements.
template <int... N>
void MakeQueries(World& world, std::integer_sequence<int, N...>) {
  [[maybe_unused]] const int made[] = {(void(EntityQuery(world.NewQuery().All<Place, Tag<N>>())), 0)...};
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
    // Destroying is only recorded during the walk; the Play after it carries it out, so the next
    // iteration starts without events.
    Each(events, [&](Entity e) { commands.Destroy(e); });
    commands.Play();
  }
  world.Dispose();
}
BENCHMARK(EventsThroughBuffer<10>);
BENCHMARK(EventsThroughBuffer<300>);

}  // namespace
}  // namespace engine
