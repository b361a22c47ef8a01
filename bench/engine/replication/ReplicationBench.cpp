/*
 * Measures replication at three levels: whole server and client frames of a crowded world, the
 * packing of rows of state, and the replay of predicted ticks. Raid builds its world from the
 * setup that Game supplies, and RaidTick and ThinClient then drive it frame by frame. Rows makes
 * histories of rows without any world, which WriteRows and WriteBase128 both encode. PlayAgain
 * takes the Yard game and puts a system on either side of the prediction group; these hand over
 * their times through Stamps. Where a bench has both a server and clients, the server's frame runs
 * first.
 */
#include <chrono>
#include <functional>
#include <random>
#include <utility>

#include <benchmark/benchmark.h>

#include "engine/base/DetMath.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/DeltaPredictor.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Prediction.h"
#include "engine/replication/Replicas.h"
#include "engine/simtest/Yard.h"
#include "engine/testing/Allocations.h"
#include "engine/types/TypeBuilder.h"

// A raid: 80 characters with 250 replicated words and 15 hit boxes each, 2,000 objects, 20 players.
namespace engine {
namespace {

// Raid gives player i the character with index i, so kPlayers must not exceed kCharacters. The hit
// boxes come to 80 * 15 = 1,200 moving colliders.
constexpr int kCharacters = 80, kHitBoxes = 15, kObjects = 2000, kPlayers = 20;
constexpr int kRays = 1500, kSweeps = 400;

// Twelve components of 20 words, of which few change in a tick.
template <int N>
struct Traits {
  // Five vectors of four make the 20 words. N has no part in the content; it just makes each
  // instance a component type of its own.
  Vec4 a, b, c, d, e;
};

struct Step {
  float x = 0, z = 0;
};
// The place is added to the character's position as it stands, so a box does not turn with the
// character's rotation.
struct HitBoxOf {
  Entity character;
  Vec3 place;
};

// Characters move before hit boxes are placed, so that a box takes its character's position from
// the same tick. In the other order the boxes would trail by one tick.
class CharacterSystem final : public System {
 public:
  ENGINE_TYPE(CharacterSystem)
  static void Place(SystemPlace& p) { p.In("PredictionGroup"); }

 private:
  void OnCreate() override {
    _characters = NewQuery().All<Traits<0>, Predicted>();
    _hitBoxes = NewQuery().All<HitBoxOf>();
  }
  void OnUpdate() override {
    World& world = GetWorld();
    const uint32_t tick = world.Net().PredictingTick();
    int i = 0;
    // The counter i grows only for entities that pass the check, so it spreads the headings of
    // those that move. At tick 100 the first of them has the angle 100 * 0.01 + 1 = 2, and its
    // heading turns by 0.01 a tick at a constant speed of 5.
    Each(_characters, [&](Entity e) {
      if (!world.Net().ShouldPredict(e, tick)) return;
      const float angle = static_cast<float>(tick) * 0.01f + static_cast<float>(++i);
      const Vec3 velocity{5 * det::Cos(angle), 0, 5 * det::Sin(angle)};
      world.Get<Position>(e)->value += velocity * world.Time().delta;
      Traits<0>& moving = *world.Get<Traits<0>>(e);
      // Of these eight words velocity.y, 5 and 1 stay the same from tick to tick, so five words
      // change and the rest of the character's traits stay still.
      moving.a = {velocity.x, velocity.y, velocity.z, angle};
      moving.b = {5, 1, velocity.x, velocity.z};
    });
    // This covers the boxes of characters that were skipped above as well; they are set to the
    // same place again.
    Each(_hitBoxes, [&](Entity e) {
      const HitBoxOf& box = *world.Get<HitBoxOf>(e);
      world.Get<Position>(e)->value = world.Get<Position>(box.character)->value + box.place;
    });
  }

  EntityQuery _characters, _hitBoxes;
};
void CharacterSystem::Describe(TypeBuilder<CharacterSystem>& t) {
  t.Base<System>();
}

// The questions that a raid's rules ask in a tick.
class QuestionSystem final : public System {
 public:
  ENGINE_TYPE(QuestionSystem)
  static void Place(SystemPlace& p) { p.After("FixedStepGroup").On(WorldKind::Server); }

 private:
  // The places fall in the same 300 by 300 square over which Raid scatters its entities. A ray
  // spans (40, 0, 30), which is 50 long, while a sweep moves by just 0.1 on two axes.
  // DoNotOptimize keeps the compiler from dropping casts whose results go unread.
  void OnUpdate() override {
    const CollisionWorld& collisions = GetWorld().Physics().Collisions();
    const auto place = [&] { return Vec3{_unit(_random) * 300, 1, _unit(_random) * 300}; };
    CollisionHit hit;
    for (int i = 0; i < kRays; ++i) {
      const Vec3 from = place();
      benchmark::DoNotOptimize(collisions.CastRay(from, from + Vec3{40, 0, 30}, {}, hit));
    }
    for (int i = 0; i < kSweeps; ++i) {
      const Vec3 from = place();
      benchmark::DoNotOptimize(collisions.CastCollider(_capsule, {}, from, from + Vec3{0.1f, 0, 0.1f}, hit));
    }
  }

  // The fixed seed repeats the same questions in each run, so that times can be compared.
  std::minstd_rand _random{1};
  std::uniform_real_distribution<float> _unit{0, 1};
  Collider _capsule = Collider::Capsule({.start = {0, -0.5f, 0}, .end = {0, 0.5f, 0}, .radius = 0.4f});
};
void QuestionSystem::Describe(TypeBuilder<QuestionSystem>& t) {
  t.Base<System>();
}

// The fold registers one component for each N, under the names Traits0, Traits1 and so on. Rows
// uses this too, so the row benchmarks pack the same fields as the raid.
template <int... N>
void Describe(LayoutRegistry& layouts, std::integer_sequence<int, N...>) {
  (layouts.Component<Traits<N>>("Traits" + std::to_string(N))
       .Field("a", &Traits<N>::a, Factor(1000, Smoothing::Interpolate))
       .Field("b", &Traits<N>::b, Factor(1000, Smoothing::Interpolate))
       .Field("c", &Traits<N>::c, Factor(1000))
       .Field("d", &Traits<N>::d, Factor(1000))
       .Field("e", &Traits<N>::e, Factor(1000)),
   ...);
}
// The braces fill a and c and leave b, d and e at their defaults. CharacterSystem later writes to
// Traits<0> alone.
template <int... N>
void AddTraits(World& world, Entity entity, std::integer_sequence<int, N...>) {
  (world.Add(entity, Traits<N>{{1, 2, 3, 4}, {}, {5, 6, 7, 8}}), ...);
}

void Prepare(World& world) {
  using Twelve = std::make_integer_sequence<int, 12>;
  Describe(world.Net().Layouts(), Twelve());
  // Writer and reader must mirror each other: both take x relative to the same base b. A field
  // written by one and not read by the other would shift all bits after it.
  world.Net().Layouts().Commands<Step>([](BitWriter& w, const Step& s, const Step& b) { w.PackedFloat(s.x, b.x); },
                                       [](BitReader& r, Step& s, const Step& b) { s.x = r.PackedFloat(b.x); });
  world.SetSingle(LagCompensation{});
  // Raid passes the names in ReplicaSettings, "Character" and "Object", to Spawn, so they have to
  // change together.
  const Entity character =
      world.Create(IsTemplate(), Position(), Rotation(), ReplicaSettings{"Character", ReplicaMode::OwnerPredicted});
  AddTraits(world, character, Twelve());
  world.Net().GetReplicas().AddTemplate(character);
  world.Net().GetReplicas().AddTemplate(world.Create(IsTemplate(), Position(), Rotation(), ReplicaSettings{"Object"}));
}

BenchGame Game() {
  return {.addSystems =
              [](SystemRegistry& registry) {
                RegisterPhysicsSystems(registry);
                registry.Add<CharacterSystem, QuestionSystem>();
              },
          .prepare = Prepare};
}

// The steady clock never goes backwards, so the result cannot be negative when the system time is
// adjusted.
double Seconds(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The constructor does all the slow work, so a benchmark must build its Raid before its timed
// loop. With zero players it gives the same world without any client.
struct Raid {
  SimulationBench bench{Game()};
  Raid(int players, WorldKind kind) {
    World& server = bench.Server().GetWorld();
    // A fixed seed puts the entities of two raids in the same places. ThinClient needs this to
    // subtract one server's time from the other's.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> unit(0, 300);
    for (int i = 0; i < kObjects; ++i) {
      const Entity object = bench.Spawn("Object");
      server.Get<Position>(object)->value = {unit(random), 0, unit(random)};
      server.Add(object, Collider::Box({}));
      server.Add(object, InPhysics());
    }
    std::vector<Entity> characters;
    for (int i = 0; i < kCharacters; ++i) {
      characters.push_back(bench.Spawn("Character"));
      server.Get<Position>(characters.back())->value = {unit(random), 0, unit(random)};
      // The boxes stand in a column above the character, 0.1 apart: k = 0 is at its feet and k =
      // 14 is 1.4 higher.
      for (int k = 0; k < kHitBoxes; ++k)
        server.Create(Position(), Rotation(), HitBoxOf{characters.back(), {0, 0.1f * static_cast<float>(k), 0}},
                      Velocity(), Collider::Capsule({.end = {0, 0.1f, 0}, .radius = 0.1f}), InPhysics());
    }
    for (int i = 0; i < players; ++i) {
      SimulationBench::Client& client = bench.AddClient(kind);
      server.Add(characters[static_cast<size_t>(i)], ReplicaOwner{client.NetworkId()});
    }
    // These frames let the clients join and take in the world before the timing begins.
    bench.Frames(600);
  }
};

// Measures a server's tick, as a share of the time that it may take.
void RaidTick(benchmark::State& state) {
  Raid raid(kPlayers, WorldKind::ThinClient);
  std::vector<double> ticks;
  size_t allocated = 0;
  for (auto _ : state) {
    const size_t before = AllocationCount();
    // Just the server's frame is timed and counted. The clients still advance in each iteration,
    // after the count is taken.
    ticks.push_back(Seconds([&] { raid.bench.ServerFrame(1 / 60.0); }));
    allocated += AllocationCount() - before;
    state.SetIterationTime(ticks.back());
    raid.bench.ClientFrames(1 / 60.0);
  }
  // Sorting turns indices into percentiles: of 1,200 ticks, index 600 is the median and index
  // 1,188 the 99th percentile. A tick may take 1/60 s, so multiplying by 60 gives its share: 4 ms
  // becomes 0.24.
  std::ranges::sort(ticks);
  state.counters["median share"] = ticks[ticks.size() / 2] * 60;
  state.counters["share of 99 in 100"] = ticks[ticks.size() * 99 / 100] * 60;
  state.counters["allocations"] = static_cast<double>(allocated) / static_cast<double>(ticks.size());
}
// A fixed count of iterations spares the library's trial runs, each of which would build the raid
// again.
BENCHMARK(RaidTick)->UseManualTime()->Iterations(1200)->Unit(benchmark::kMicrosecond);

// Compares the frame of a thin client with the server's work for its connection.
void ThinClient(benchmark::State& state) {
  // The raid with clients comes last: only the newest bench has the clock that clients read.
  Raid empty(0, WorldKind::ThinClient), full(kPlayers, WorldKind::ThinClient);
  double clients = 0, served = 0, alone = 0;
  for (auto _ : state) {
    served += Seconds([&] { full.bench.ServerFrame(1 / 60.0); });
    const double now = Seconds([&] { full.bench.ClientFrames(1 / 60.0); });
    alone += Seconds([&] { empty.bench.ServerFrame(1 / 60.0); });
    clients += now;
    state.SetIterationTime(now / kPlayers);
  }
  // Subtracting the empty server's time leaves what the connections cost. Both sides of the ratio
  // cover all 20 clients, so no division by kPlayers is needed: clients 2, served 5 and alone 4
  // give 2.
  state.counters["against the server"] = clients / (served - alone);
}
BENCHMARK(ThinClient)->UseManualTime()->Iterations(600)->Unit(benchmark::kMicrosecond);

// Four rows of 80 characters that walk: the three that a client has confirmed and the one to send.
struct Rows {
  LayoutRegistry layouts;
  RowLayout layout;
  std::vector<std::array<RowWords, 4>> characters;

  Rows() {
    Describe(layouts, std::make_integer_sequence<int, 12>());
    for (const ComponentLayout* component : layouts.Select({})) layout.Add(*component, 0);
    std::mt19937 random(2);
    for (int i = 0; i < kCharacters; ++i) {
      std::array<RowWords, 4>& rows = characters.emplace_back();
      RowWords words(layout.Words());
      for (uint32_t& word : words) word = random() % 2000;
      // The rows come out oldest first, the order in which the benchmarks unpack them. Each adds
      // to the one before: word 3 grows by 83 or 84 a row, so its course can nearly be foretold,
      // and words from 16 on never change. The layout must have at least 16 words.
      for (RowWords& row : rows) {
        for (size_t k = 0; k < 16; ++k) words[k] += 80 + static_cast<uint32_t>(k) + random() % 2;
        row = words;
      }
    }
  }
};

void WriteRows(benchmark::State& state) {
  const Rows rows;
  BitWriter writer;
  RowWords baseline;
  for (auto _ : state) {
    writer.Clear();
    for (const auto& [third, second, newest, now] : rows.characters) {
      // Foretell changes the row it is given, so it works on a copy and the confirmed row stays
      // intact for the next iteration.
      baseline = newest;
      rows.layout.Foretell(baseline, second, third, DeltaPredictor(13, 12, 11, 10));
      rows.layout.Write(writer, now, baseline, {});
    }
    benchmark::DoNotOptimize(writer.Data().data());
  }
  // The writer is cleared at the start of an iteration, so after the loop it still holds the last
  // output: one row for each character, set against 4 bytes a word.
  const double raw = static_cast<double>(rows.layout.Words() * 4 * rows.characters.size());
  state.counters["bytes against raw words"] = static_cast<double>(writer.LengthInBytes()) / raw;
}
BENCHMARK(WriteRows);

// For comparison with WriteRows: the same differences, 7 bits to a byte.
void WriteBase128(benchmark::State& state) {
  const Rows rows;
  // A 32-bit code takes at most five groups of 7 bits, so 5 bytes a word is room enough and the
  // loop needs no check of bounds.
  std::vector<uint8_t> bytes(rows.layout.Words() * 5 * rows.characters.size());
  for (auto _ : state) {
    uint8_t* to = bytes.data();
    for (const auto& [third, second, newest, now] : rows.characters)
      for (size_t i = 0; i < now.size(); ++i) {
        // The unsigned subtraction wraps, and the cast turns the result into a small signed
        // number, even where a word went down.
        const auto difference = static_cast<int32_t>(now[i] - newest[i]);
        // Folds the sign into the lowest bit, so that small negative numbers stay short: 83
        // becomes 166 and -1 becomes 1. The loop then writes 166 as the two bytes 166 and 1, the
        // high bit meaning that more follows.
        uint32_t code = static_cast<uint32_t>(difference) << 1 ^ static_cast<uint32_t>(difference >> 31);
        for (; code >= 128; code >>= 7) *to++ = static_cast<uint8_t>(code | 128);
        *to++ = static_cast<uint8_t>(code);
      }
    benchmark::DoNotOptimize(to);
  }
}
BENCHMARK(WriteBase128);

// Reads the clock around the prediction group.
struct Stamps {
  // Static, so the server's world and the client's share one pair. Each run of the prediction
  // group overwrites it, and a reader must fetch took before the next world runs.
  static inline double began = 0;
  static inline double took = 0;
  static double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
  }
};
class BeginSystem final : public System {
 public:
  ENGINE_TYPE(BeginSystem)
  static void Place(SystemPlace& p) { p.In("ReplicaGroup").Before("PredictionGroup"); }

 private:
  void OnUpdate() override { Stamps::began = Stamps::Now(); }
};
void BeginSystem::Describe(TypeBuilder<BeginSystem>& t) {
  t.Base<System>();
}
class EndSystem final : public System {
 public:
  ENGINE_TYPE(EndSystem)
  static void Place(SystemPlace& p) { p.In("ReplicaGroup").After("PredictionGroup"); }

 private:
  void OnUpdate() override { Stamps::took = Stamps::Now() - Stamps::began; }
};
void EndSystem::Describe(TypeBuilder<EndSystem>& t) {
  t.Base<System>();
}

// A client goes back and plays some ticks again, in each frame; the server plays each of them once.
void PlayAgain(benchmark::State& state) {
  BenchGame game = Yard();
  // The capture copies the old function before the assignment replaces it, so the new one calls
  // Yard's registration and not itself.
  game.addSystems = [add = game.addSystems](SystemRegistry& registry) {
    add(registry);
    registry.Add<BeginSystem, EndSystem>();
  };
  // A round trip of 84 ms spans about five frames of 1/60 s.
  SimulationBench bench(game, {.roundTripMs = 84});
  SimulationBench::Client& client = bench.AddClient();
  bench.SpawnFor(client, "Walker");
  client.Command(YardCommand{.way = {1, 0, 2}});
  bench.Frames(120);
  double again = 0, first = 0;
  size_t ticks = 0, frames = 0;
  for (auto _ : state) {
    bench.ServerFrame(1 / 60.0);
    // Here took is the server's time. It has to be read before ClientFrames, which replaces it
    // with the client's.
    first += Stamps::took;
    ++frames;
    bench.ClientFrames(1 / 60.0);
    again += Stamps::took;
    ticks += client.GetNet().PlayedTicks().size();
    state.SetIterationTime(Stamps::took);
  }
  const double times = static_cast<double>(ticks) / static_cast<double>(frames);
  state.counters["ticks"] = times;
  // Dividing by the ticks in a frame leaves the client's cost for one tick, summed over the frames
  // like first. With 6 ticks a frame, again = 0.12 and first = 0.02 give 1: a replayed tick costs
  // as much as a first one.
  state.counters["against the first time"] = again / times / first;
}
BENCHMARK(PlayAgain)->UseManualTime()->Iterations(3000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
