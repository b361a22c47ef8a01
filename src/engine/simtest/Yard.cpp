/*
 * Builds a walled yard with boxes and a moving platform in each bench world, and lets two scripted
 * players walk and shoot in it. Steer turns what a client sees into a command, the bench puts it
 * into the walker's CommandRing, and WalkerSystem reads it there by tick. The same walking code
 * serves the server and predicting clients, while shots are judged on the server. The platform
 * isn't replicated: both sides derive its place from the tick.
 */
#include "engine/simtest/Yard.h"

#include "engine/base/DetMath.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/CharacterStep.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

constexpr uint32_t kSolid = 1, kWalkers = 2, kShots = 4;
constexpr float kGravity = 9.81f;
constexpr float kRange = 60;

// A platform that goes to and fro as part of the map: both sides know where it is at a tick. It always covers the
// middle of its way.
struct Platform {};
constexpr uint32_t kPlatformTurn = 240;  // ticks
constexpr float kPlatformWay = 3;        // metres
constexpr float kPlatformStep = kPlatformWay / kPlatformTurn;

class PlatformSystem final : public System {
 public:
  ENGINE_TYPE(PlatformSystem)
  static void Place(SystemPlace& p) { p.In("FixedStepGroup").Before("BuildPhysicsSystem"); }

 private:
  void OnCreate() override { _platforms = NewQuery().All<Platform>(); }
  void OnUpdate() override {
    World& world = GetWorld();
    const uint32_t phase = world.Net().ServerTick() % (2 * kPlatformTurn);
    const bool isGoing = phase < kPlatformTurn;
    // Goes from -1.5 to 1.5 m and back in 480 ticks: phase 0 gives -1.5, phase 60 gives 0.75 - 1.5
    // = -0.75, phase 240 gives 1.5, and phase 300 counts as 180, so 2.25 - 1.5 = 0.75.
    const float way =
        kPlatformStep * static_cast<float>(isGoing ? phase : 2 * kPlatformTurn - phase) - kPlatformWay / 2;
    Each(_platforms, [&](Entity e) {
      world.Get<Position>(e)->value = kYardPlatform + Vec3{way, -0.25f, 0};
      // 0.0125 m per tick times 60 gives 0.75 m/s, which matches the steps of the position only at
      // 60 ticks per second.
      world.Get<Velocity>(e)->linear = {isGoing ? kPlatformStep * 60 : -kPlatformStep * 60, 0, 0};
    });
  }

  EntityQuery _platforms;
};
void PlatformSystem::Describe(TypeBuilder<PlatformSystem>& t) {
  t.Base<System>();
}

class WalkerSystem final : public System {
 public:
  ENGINE_TYPE(WalkerSystem)
  static void Place(SystemPlace& p) { p.In("PredictionGroup"); }

 private:
  void OnCreate() override { _walkers = NewQuery().All<YardWalker, Predicted>(); }
  void OnUpdate() override {
    World& world = GetWorld();
    const uint32_t tick = world.Net().PredictingTick();
    if (!world.Physics().History().IsReady()) return;
    Each(_walkers, [&](Entity e) {
      if (!world.Net().ShouldPredict(e, tick)) return;
      const YardCommand* command = world.Get<CommandRing<YardCommand>>(e)->Get(tick);
      // A missing command counts as standing still, but Walk must run all the same to apply
      // gravity and the platform's movement.
      Walk(e, tick, command ? command->way : Vec3());
      // Comes after Walk, so the shot starts from the position at the end of this tick. Clients
      // skip it, as prediction may run a tick again and would count the shot twice.
      if (world.IsServer() && command && command->fires) Shoot(e, tick, command->aim);
    });
  }

  void Walk(Entity e, uint32_t tick, Vec3 way) {
    World& world = GetWorld();
    const Collider& collider = *world.Get<Collider>(e);
    const CharacterStep::Input input{
        .world = world.Physics().History().At(tick), .self = e, .seconds = world.Time().delta};
    Vec3& position = world.Get<Position>(e)->value;
    Vec3& velocity = world.Get<YardWalker>(e)->velocity;
    Pose pose{position, {}};
    const CharacterSupport support = CharacterStep::CheckSupport(collider, input, pose);
    const bool stands = support.state == GroundSupport::Supported;
    // Only the vertical speed carries over from tick to tick; the command and the ground set the
    // horizontal speed anew. In the air, each tick of 1/60 s adds 9.81 / 60 = 0.16 m/s downwards.
    const float fall = stands ? 0 : velocity.y - kGravity * input.seconds;
    velocity = way + Vec3{support.velocity.x, fall, support.velocity.z};
    _pushes.clear();
    CharacterStep::Move(input, 80, false, collider, pose, velocity, _pushes);
    position = pose.position;
  }

  // Judges a shot by what the shooter saw.
  void Shoot(Entity e, uint32_t tick, Vec3 aim) {
    struct FirstOther final : HitCollector {
      // The ray starts inside the shooter's own capsule, which reaches from 0 to 1.8 m while the
      // eyes are at 1.6 m, so hits on it must be passed over.
      bool AddHit(const CollisionHit& hit) override { return hit.entity != self && Accept(hit); }
      Entity self;
    };
    World& world = GetWorld();
    YardScore& score = *world.Get<YardScore>(e);
    ++score.shots;
    FirstOther first;
    first.self = e;
    const Vec3 eyes = world.Get<Position>(e)->value + kYardEyes;
    const CollisionWorld& past = world.Physics().History().At(tick, world.Get<CommandDelay>(e)->ticks);
    // The closest hit decides: a box in front of the other walker has no YardWalker, so the shot
    // misses. The range is 60 m only for an aim of length 1.
    if (past.CastRay(eyes, eyes + aim * kRange, {kShots, kSolid | kWalkers}, first) &&
        world.Has<YardWalker>(first.closest.entity))
      ++score.hits;
  }

  EntityQuery _walkers;
  std::vector<CharacterImpulse> _pushes;
};
void WalkerSystem::Describe(TypeBuilder<WalkerSystem>& t) {
  t.Base<System>();
}

// Writes each number relative to the baseline; ReadCommand must read the same fields in the same
// order with the same baseline.
void WriteCommand(BitWriter& writer, const YardCommand& command, const YardCommand& baseline) {
  for (const auto& [now, before] : {std::pair{command.way, baseline.way}, {command.aim, baseline.aim}}) {
    writer.PackedFloat(now.x, before.x);
    writer.PackedFloat(now.y, before.y);
    writer.PackedFloat(now.z, before.z);
  }
  writer.Bool(command.fires);
}

void ReadCommand(BitReader& reader, YardCommand& command, const YardCommand& baseline) {
  for (const auto& [now, before] : {std::pair{&command.way, baseline.way}, {&command.aim, baseline.aim}}) {
    now->x = reader.PackedFloat(before.x);
    now->y = reader.PackedFloat(before.y);
    now->z = reader.PackedFloat(before.z);
  }
  command.fires = reader.Bool();
}

void AddBox(World& world, Vec3 center, Vec3 size) {
  world.Create(Position{center}, Collider::Box({.size = size}, {kSolid, kAllCategories}), InPhysics());
}

void BuildYard(World& world) {
  AddBox(world, {0, -0.5f, 0}, {40, 1, 40});
  for (float side : {-20.0f, 20.0f}) {
    AddBox(world, {side, 2, 0}, {1, 4, 41});
    AddBox(world, {0, 2, side}, {41, 4, 1});
  }
  world.Create(Platform(), Position(), InPhysics(), Velocity(),
               Collider::Box({.size = {4, 0.5f, 4}}, {kSolid, kAllCategories}));
  for (int i = 0; i < 12; ++i)  // low enough to shoot over the boxes
    AddBox(world, {static_cast<float>(i % 4 * 7 - 11), 0.5f, static_cast<float>(i / 4 * 6 - 16)}, {1.5f, 1, 1.5f});
}

void PrepareYard(World& world) {
  LayoutRegistry& layouts = world.Net().Layouts();
  layouts.Component<Position>("Position", "Exact")
      .Field("value", &Position::value, Factor(1000, Smoothing::Extrapolate));
  layouts.Component<YardWalker>("YardWalker").Field("velocity", &YardWalker::velocity, Factor(1000));
  layouts.Commands<YardCommand>(WriteCommand, ReadCommand);
  world.SetSingle(LagCompensation{.server = 32, .client = 32});
  BuildYard(world);

  Replicas& replicas = world.Net().GetReplicas();
  // Walkers leave kWalkers out of their mask and so don't block each other.
  const CollisionFilter body{kWalkers, kSolid | kShots};
  replicas.AddTemplate(world.Create(
      IsTemplate(), Position(), YardWalker(), YardScore(), CommandRing<YardCommand>(), CommandDelay(), InPhysics(),
      Velocity(), Collider::Capsule({.start = {0, 0.4f, 0}, .end = {0, 1.4f, 0}, .radius = 0.4f}, body),
      ReplicaSettings{.name = "Walker", .mode = ReplicaMode::OwnerPredicted, .variants = {"Exact"}}));
}

}  // namespace

BenchGame Yard() {
  return {.addSystems =
              [](SystemRegistry& registry) {
                RegisterPhysicsSystems(registry);
                registry.Add<PlatformSystem, WalkerSystem>();
              },
          .prepare = PrepareYard};
}

YardMatch::YardMatch(const BenchSettings& settings) : bench(Yard(), settings) {
  World& server = bench.Server().GetWorld();
  // Both start 0.1 m above their ground and drop onto it. The first start works at every tick, as
  // the platform's half width of 2 m exceeds its 1.5 m of travel from the middle.
  const Vec3 starts[] = {kYardPlatform + Vec3{0, 0.1f, 0}, {0, 0.1f, -7}};
  for (int i = 0; i < 2; ++i) {
    players[i].client = &bench.AddClient();
    players[i].walker = bench.SpawnFor(*players[i].client, "Walker");
    server.Get<Position>(players[i].walker)->value = starts[i];
  }
}

void YardMatch::Frame(bool withInput) {
  // A command stays set until the next one, so standing still needs an empty command.
  for (int i = 0; i < 2; ++i) withInput ? Steer(i) : players[i].client->Command(YardCommand());
  bench.Frame();
  ++_frame;
}

// Gives a player's command. The first player walks small circles on the platform, the second large ones between the
// boxes; both shoot twice a second at the place where they see the other.
void YardMatch::Steer(int index) {
  const SimulationBench::Client& client = *players[index].client;
  World& world = client.GetWorld();
  const Position* self = world.Get<Position>(client.CopyOf(players[index].walker));
  const Position* other = world.Get<Position>(client.CopyOf(players[1 - index].walker));
  // At 60 frames per second the first player turns by 3 rad/s, a radius of 1 / 3 = 0.33 m; the
  // second by 1.2 rad/s, a radius of 5 / 1.2 = 4.2 m where no box is in the way.
  const float angle = static_cast<float>(_frame) * (index == 0 ? 0.05f : 0.02f);
  const float speed = index == 0 ? 1.0f : 5.0f;
  YardCommand command{.way = {speed * det::Sin(angle), 0, speed * det::Cos(angle)}};
  if (self && other) {
    command.aim = Normalize(other->value + Vec3{0, 0.9f, 0} - self->value - kYardEyes);
    // The first fires in frames 0, 30 and 60, the second in 15, 45 and 75, for one frame each.
    command.fires = _frame % 30 == 15 * index;
  }
  players[index].client->Command(command);
}

}  // namespace engine
