/*
 * Movers() returns the BenchGame that the tests run: one callback adds MoveSystem, the other
 * registers layouts, command coding and templates in a world. MoveSystem then moves predicted
 * entities tick by tick with the commands in their CommandRing. Server and client have to be
 * prepared alike and in the same order, because a differing layout hash or a template the client
 * lacks ends the link.
 */
#pragma once

#include <cmath>

#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Replicas.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/types/TypeBuilder.h"

// The smallest game that uses all of replication: movers that walk by command, and boxes that lie still.
namespace engine {

struct Walk {
  float x = 0, z = 0;
};

struct Gait {
  float speed = 5;
  uint32_t steps = 0;  // not replicated
};

struct Note {
  int32_t number = 0;
  FixedText<512> text;
};
struct ServerOnly {
  int32_t number = 0;
};

class MoveSystem final : public System {
 public:
  ENGINE_TYPE(MoveSystem)
  static void Place(SystemPlace& p) { p.In("PredictionGroup"); }

 private:
  void OnCreate() override { _movers = NewQuery().All<Predicted, Gait, CommandRing<Walk>>(); }
  void OnUpdate() override {
    World& world = GetWorld();
    const uint32_t tick = world.Net().PredictingTick();
    Each(_movers, [&](Entity e) {
      if (!world.Net().ShouldPredict(e, tick)) return;
      Gait& gait = *world.Get<Gait>(e);
      // Counted before the command is looked up, so steps grows by one for each tick played, even
      // without a command. PredictionTest compares it with PlayedTicks.
      ++gait.steps;
      const Walk* walk = world.Get<CommandRing<Walk>>(e)->Get(tick);
      if (!walk) return;
      // At speed 5 and a delta of 1/60 second, a Walk of {0, 1} moves about 0.083 along z.
      const float way = gait.speed * world.Time().delta;
      world.Get<Position>(e)->value += Vec3{walk->x * way, 0, walk->z * way};
    });
  }

  EntityQuery _movers;
};

inline void MoveSystem::Describe(TypeBuilder<MoveSystem>& t) {
  t.Base<System>();
}

inline void AddTemplate(World& world, const std::string& name, ReplicaMode mode) {
  const Entity entity = world.Create(IsTemplate(), Position(), Rotation(), Gait(), CommandRing<Walk>(),
                                     ReplicaSettings{.name = name, .mode = mode});
  world.Net().GetReplicas().AddTemplate(entity);
}

inline BenchGame Movers() {
  return {.addSystems = [](SystemRegistry& registry) { registry.Add<MoveSystem>(); },
          .prepare =
              [](World& world) {
                LayoutRegistry& layouts = world.Net().Layouts();
                layouts.Component<Gait>("Gait").Field("speed", &Gait::speed, Factor(1000));
                layouts.Call<Note>("Note", Direction::Both).Fields(&Note::number, &Note::text);
                layouts.Call<ServerOnly>("ServerOnly", Direction::ToClient).Fields(&ServerOnly::number);
                // Writer and reader have to handle x and z in the same order and against the same
                // baseline, since the bits don't say which field they belong to.
                layouts.Commands<Walk>(
                    [](BitWriter& writer, const Walk& walk, const Walk& baseline) {
                      writer.PackedFloat(walk.x, baseline.x);
                      writer.PackedFloat(walk.z, baseline.z);
                    },
                    [](BitReader& reader, Walk& walk, const Walk& baseline) {
                      walk.x = reader.PackedFloat(baseline.x);
                      walk.z = reader.PackedFloat(baseline.z);
                    });
                // Mover is added first because PredictionTest takes it as Templates()[0].
                AddTemplate(world, "Mover", ReplicaMode::OwnerPredicted);
                AddTemplate(world, "Box", ReplicaMode::Interpolated);
              }};
}

// A unit vector that turns by 1/40 radian per step, a full turn in about 251 steps, so
// neighbouring commands differ.
inline Walk Circle(int i) {
  return {std::sin(static_cast<float>(i) / 40), std::cos(static_cast<float>(i) / 40)};
}

// Runs frames until the client has its copy of the replica.
inline Entity WaitForCopy(SimulationBench& bench, const SimulationBench::Client& client, Entity replica) {
  for (int i = 0; i < 120 && !client.CopyOf(replica); ++i) bench.Frame();
  // Still null if 120 frames brought no copy, so callers have to check.
  return client.CopyOf(replica);
}

}  // namespace engine
