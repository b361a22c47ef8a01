/*
 * Measures the server's share of a raid, without a screen and with clients in the same process. A
 * common base runs whole frames but times only the server's part, and the raids built on it set up
 * their things, gates or shooters in the constructor, which no benchmark counts. Frames then run
 * until everything has spawned and been replicated, and only after that does the measurement
 * begin. All benchmarks report their own times, so that the work of the clients can run between
 * the ticks without being counted.
 */
#include <algorithm>
#include <chrono>

#include <benchmark/benchmark.h>

#include "battle/raid/RaidSession.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/NetworkAuthoring.h"
#include "battletest/RunningRaid.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/TestFrames.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/IItemsManager.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

namespace {

using engine::Entity;
using engine::Vec3;

// The number has to have exactly three hexadecimal digits, as it completes the last group of
// twelve.
core::UniqueId TemplateId(const std::string& number) {
  return core::UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number).value();
}

// A raid of which only the server's part of each frame is measured.
class ServerOfRaid : public RunningRaidTest {
 public:
  // The ground goes into the server's world only. A raid whose clients need one for themselves has
  // to add it to each client's world.
  explicit ServerOfRaid(const engine::BenchSettings& settings = {}) : RunningRaidTest(settings) { AddGround(World()); }
  void TestBody() override {}
  static void AddGround(engine::World& world) {
    // The box is one unit high and its centre lies at -0.5, so its top is at y = 0, where the
    // characters are placed. It reaches from -100 to 100 in x and z.
    world.Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {200, 1, 200}}, {.belongsTo = 1}));
  }

  // Runs a frame, and returns the seconds that the server took for it.
  double Frame() {
    const auto start = std::chrono::steady_clock::now();
    bench->ServerFrame(1 / 60.0);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    // From here on nothing is timed, but it has to run all the same: the clients answer, and
    // channels and events are worked off, without which joining and spawning wouldn't get on.
    bench->ClientFrames(1 / 60.0);
    frames.Step();
    channel->Update();
    events.ProcessEvents(1 / 60.0f);
    for (const auto& player : players) player->channel.Update();
    if (app) app->Step(1 / 60.0);
    return taken.count();
  }
  void Frames(int count) {
    while (count--) Frame();
  }
  // Drops a thing, and returns the seconds that the server worked for it until players can reach for it.
  double DropUntilReady(const char* number) {
    // Needs `AddVisuals` first, as the steps use the app without asking whether it's there.
    const items::ItemPtr item = raid->BattleSession().ItemsManager().Create(TemplateId(number));
    // The render bounds are taken as the sign that the thing is ready, since they are missing on
    // its entity before.
    const auto isReady = [&] {
      return World().Has<LocalRenderBounds>(raid->BattleSession().SceneObjectManager().FindItemEntity(item->Id()));
    };
    const auto step = [&] {  // with the reading of assets
      const auto start = std::chrono::steady_clock::now();
      bench->ServerFrame(1 / 60.0);
      app->Step(1 / 60.0);
      return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    // The median of 51 steps without the thing is the price of an idle step. Only the element at
    // 25 is put in its place by the partial sorting, and only that one is read.
    std::vector<double> idle(51);
    std::ranges::generate(idle, step);
    std::ranges::nth_element(idle, idle.begin() + 25);
    World().Create(DroppedItemSpawnRequest{.ItemId = item->Id(), .Position = {0, 0.1f, 5}});
    double seconds = 0;
    // Each step adds just what it took beyond an idle one. With 2 ms idle, steps of 5 and 1.5 ms
    // give 3 - 0.5 = 2.5 ms. After 1000 steps the waiting ends, whether the thing is ready or not.
    for (int i = 0; i < 1000 && !isReady(); ++i) seconds += step() - idle[25];
    return seconds;
  }
  using RunningRaidTest::Join;
  // Measures the server alone: the clients would take the processor's caches from it. They answer now and then. The
  // median leaves out the ticks after their answers, and those in which the processor did something else.
  void Measure(benchmark::State& state) {
    int untilAnswer = 0;
    std::vector<double> ticks;
    for (auto _ : state) {
      // True in the first iteration and then in each eleventh: the counter is set to 10 and has to
      // come down to 0 again. The whole frame isn't part of the reported time.
      if (untilAnswer-- == 0) {
        Frame();
        untilAnswer = 10;
      }
      const auto start = std::chrono::steady_clock::now();
      bench->ServerFrame(1 / 60.0);
      ticks.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
      state.SetIterationTime(ticks.back());
    }
    // For 600 ticks this is the element at 300, the upper one of the two in the middle. The order
    // of the ticks is lost here, but their times have been handed over already. The counter is in
    // seconds, unlike the times of the benchmark.
    const auto middle = ticks.begin() + static_cast<ptrdiff_t>(ticks.size() / 2);
    std::ranges::nth_element(ticks, middle);
    state.counters["median"] = *middle;
  }

  // For raids whose things have visuals. Its clock stands still between frames, so packets mustn't be delayed.
  void AddVisuals() {
    // From now on `Frame` steps the app as well. The raids call this before they create anything
    // that has a model.
    app.emplace();
    World().Initialization().Append(World().GetOrCreate<HybridCompanionSystem>());
  }

 protected:
  // Empty in raids without visuals, and `Frame` then leaves it out.
  std::optional<engine::HeadlessApp> app;
};

// --- Things on the ground

// 20 players and 60 bots, which only stand there.
class FullRaid final : public ServerOfRaid {
 public:
  // The players have to join before the bots, because a bot takes over the character platform of
  // the first player.
  explicit FullRaid(int thingsCount) {
    AddVisuals();
    for (int i = 0; i < 20; ++i) Put(CharacterOf(Join()), i);
    for (int i = 20; i < 80; ++i) Put(AddBot(100 + i), i);
    for (int i = 0; i < thingsCount; ++i) Drop(i);
    // Ten seconds of the raid, so that spawning and the first replication are over before a tick
    // is measured.
    Frames(600);
  }
  // Counts what really lies in the world, so that the result shows whether all the drops have come
  // about.
  int CountThings() { return engine::EntityQuery(World().NewQuery().All<DroppedItem>()).Count(); }

 private:
  // Rows of ten, eight units apart: place 37 stands at x = 7 * 8 - 40 = 16 and z = 3 * 8 - 32 =
  // -8. The character must have spawned, since its position is written straight away.
  void Put(Entity character, int place) {
    World().Get<engine::Position>(character)->value = {static_cast<float>(place % 10) * 8 - 40, 0,
                                                       static_cast<float>(place / 10) * 8 - 32};
  }
  // Does by hand what a joining client would bring about. Equipment, item statuses and attributes
  // are given to the player first, and the request for the character comes last, so that it finds
  // them complete.
  Entity AddBot(int32_t playerId) {
    battle::BattleSession& session = raid->BattleSession();
    BattleSession::Player& player = session.AddPlayer(playerId);
    player.IsBot = true;
    player.CharacterPlatformId = session.GetCharacterPlatformId(players[0]->playerIds[0]);
    player.BotEquipment = items::EquipmentFactory::CreateEquipment(
        session.ItemsManager(), *repositories->GetRepository<items::IEquipmentSettingsRepository>(),
        MakeAccount(core::UniqueId::New()).EquipmentDto);
    auto statuses = std::make_unique<items::SessionItemStatusForAccount>(true);
    statuses->InitializeFrom(*player.BotEquipment);
    // The session gets a bare pointer to the equipment, which the player goes on owning. It must
    // not be replaced while the bot is in the raid.
    session.SetPlayerItemProvider(playerId, std::move(statuses), player.BotEquipment.get());
    player.Attributes = std::make_unique<CharacterAttributesDataProvider>(session, playerId);
    World().Create(CharacterSpawnRequest{.TemplateId = player.CharacterPlatformId,
                                         .PlayerId = playerId,
                                         .UnderAiControl = true,
                                         .AiOwner = World().Create()});
    // The character has to come within these two frames, as the caller moves it at once.
    Frames(2);
    return session.GetPlayerEntity(playerId);
  }
  // Five kinds take turns, in rows of 50 that lie 1.6 apart. Place 123 gets the kind at 123 % 5 =
  // 3, x = 23 * 1.6 - 40 = -3.2 and z = 2 * 1.6 - 32 = -28.8.
  void Drop(int place) {
    static constexpr const char* kTemplates[] = {"002", "004", "008", "020", "025"};
    const items::ItemPtr item =
        raid->BattleSession().ItemsManager().Create(TemplateId(kTemplates[place % std::size(kTemplates)]));
    World().Create(DroppedItemSpawnRequest{
        .ItemId = item->Id(),
        .Position = {static_cast<float>(place % 50) * 1.6f - 40, 0.1f, static_cast<float>(place / 50) * 1.6f - 32}});
  }
};

// Items that lie still may make a tick a twentieth longer, not more.
void ATickOfAFullRaid(benchmark::State& state) {
  FullRaid raid(static_cast<int>(state.range(0)));
  state.counters["things"] = raid.CountThings();
  raid.Measure(state);
}
BENCHMARK(ATickOfAFullRaid)->Arg(0)->Arg(2000)->Iterations(600)->UseManualTime()->Unit(benchmark::kMicrosecond);

// From the moment when a thing is dropped until players can reach for it. `isKnown`: another one of its kind lies
// there.
void AThingBecomesReady(benchmark::State& state, bool isKnown) {
  // The raid is built anew in each iteration. Otherwise the thing would be the first of its kind
  // only once.
  for (auto _ : state) {
    ServerOfRaid raid;
    raid.AddVisuals();
    raid.Join();
    // The time of this first drop is thrown away. What matters is that its kind is loaded and that
    // it stays there.
    if (isKnown) raid.DropUntilReady("009");
    state.SetIterationTime(raid.DropUntilReady("009"));
  }
}
// The second item of a kind may take a tenth of the time of the first, not more.
BENCHMARK_CAPTURE(AThingBecomesReady, First, false)->Iterations(5)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AThingBecomesReady, Second, true)->Iterations(5)->UseManualTime()->Unit(benchmark::kMicrosecond);

// --- Things that move

class Gates final : public ServerOfRaid {
 public:
  Gates(int count, bool isMoving) {
    AddVisuals();
    Join();
    const engine::Template& gate = app->LoadTemplate("Scenes/Depot/SlidingGate");
    using Converts = ConvertToClientServerEntityExtended;
    for (int i = 0; i < count; ++i) {
      engine::SceneObject* object =
          Instantiate(gate, nullptr, engine::Place::Local, [](engine::SceneObject& newObject) {
            // Keeps the gate from being converted on its own, before it has its place. The
            // conversion is asked for below, after the position is set.
            newObject.Find<Converts>()->ConversionTarget = Converts::ConversionTargetType::None;
          });
      object->GetTransform().SetPosition({static_cast<float>(i % 25) * 4 - 50, 0, static_cast<float>(i / 25) * 4 - 40});
      engine::Conversion::Ask(*object, World());
    }
    // 500 gates get 500 / 5 + 60 = 160 frames, of which 60 are left over for things to settle.
    Frames(count / 5 + 60);  // so many get their visuals in each frame
    // The standing gates are done here, so both kinds of raid are the same up to this point.
    if (!isMoving) return;
    Each(World().NewQuery().All<SceneObjectAnimationControllerLink>(), [&](Entity entity) {
      World().Add(entity, InteractiveObjectSetStateRequest{.StateId = 2, .PreventChangeStateAutomatically = true});
    });
    // The requests are taken up in these frames, so that the measurement starts with gates already
    // on the move.
    Frames(2);
  }
};

// Gates that stand still may cost nothing, moving gates in proportion to their number.
void ATickWithGates(benchmark::State& state) {
  Gates raid(static_cast<int>(state.range(0)), state.range(1) != 0);
  raid.Measure(state);
}
// The raid without gates is what the 500 standing ones are compared with, and 250 against 500
// moving ones show whether the cost grows in proportion.
BENCHMARK(ATickWithGates)
    ->ArgNames({"gates", "moving"})
    ->Args({0, 0})
    ->Args({500, 0})
    ->Args({250, 1})
    ->Args({500, 1})
    ->Iterations(1000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

// --- Who judges hits

// Ten players, each of whom shoots at the next one.
class Fight final : public ServerOfRaid {
 public:
  explicit Fight(bool isJudgedByClients) : ServerOfRaid({.roundTripMs = 100}) {
    // The server and every client need the same settings, above all the same answer to who judges
    // hits.
    const auto prepare = [&](engine::World& world) {
      world.SetSingle(net::GlobalGameTime());
      world.SetSingle(engine::LagCompensation());
      world.SetSingle(DamageSystemSettings{.DamageHitsFromClientEnabled = isJudgedByClients});
    };
    prepare(World());
    for (int i = 0; i < kPlayers; ++i) {
      Player& player = Join();
      engine::World& own = player.client.GetWorld();
      prepare(own);
      AddGround(own);
      own.SetSingle(net::LocalPlayerId{player.playerIds[0]});
      // Set on the server alone, five units apart. The clients learn of it by replication.
      World().Get<engine::Position>(CharacterOf(player))->value = {i * 5.0f, 0, 0};
    }
    // A second, so that each client has its copies of all characters. The copies are looked up
    // right after this.
    Frames(60);
    for (int i = 0; i < kPlayers; ++i) {
      Player& player = *players[i];
      // The last player shoots at the first one: (9 + 1) % 10 = 0.
      const Entity target = CharacterOf(*players[(i + 1) % kPlayers]);
      player.client.GetWorld().Add(player.client.Connection(),
                                   engine::CommandTarget{player.client.CopyOf(CharacterOf(player))});
      player.client.Command(UserCommands());
      // Both worlds get the same hit box, one on the server's character and one on the shooter's
      // copy of it, so that a bullet can meet it in either.
      AddArm(World(), target);
      AddArm(player.client.GetWorld(), player.client.CopyOf(target));
    }
    Frames(60);
  }

  // Each player fires once. Returns the seconds that the server has taken until all bullets have ended.
  double Volley() {
    // The shots are kept, because the server has to fire the very same ones later, with the same
    // seed and tick.
    std::vector<ProjectileSpawnRequest> shots;
    for (int i = 0; i < kPlayers; ++i) {
      engine::World& own = players[i]->client.GetWorld();
      const Entity target = players[i]->client.CopyOf(CharacterOf(*players[(i + 1) % kPlayers]));
      // The bullet doesn't start at the shooter but ten units before the target and one above its
      // feet, level with the middle of the arm. At 600 units a second it covers these ten in a
      // single tick of 1/60 s.
      ProjectileSpawnRequest& shot = shots.emplace_back(
          ProjectileSpawnRequest{.DataId = 1,
                                 .Owner = players[i]->client.CopyOf(CharacterOf(*players[i])),
                                 .OwnerId = players[i]->playerIds[0],
                                 .Position = own.Get<engine::Position>(target)->value + Vec3{0, 1, -10},
                                 .Direction = {0, 0, 1},
                                 .Speed = 600,
                                 .Zeroing = 50,
                                 .CollidesWith = 0xFFFFFD95,
                                 .RandomSeed = 7,
                                 .Tick = own.Single<net::GlobalGameTime>()->Time.PredictedTick,
                                 .DamageData = {.Damage = 0.1f, .MinDamage = 0.1f},
                                 .Predicted = true});
      Shoot(own, shot);
    }
    // The shots bear the tick that the client predicted, and the server is behind it. It runs on
    // until it has reached that tick, and this time counts too.
    double seconds = 0;
    while (World().Single<net::GlobalGameTime>()->Time.Tick < shots[0].Tick) seconds += Frame();
    for (int i = 0; i < kPlayers; ++i) {
      // An entity of a client's world means nothing on the server, so the owner is exchanged. All
      // else stays as the client fired it.
      shots[i].Owner = CharacterOf(*players[i]);
      Shoot(World(), shots[i]);
    }
    // Half a second. With a round trip of 100 ms, which is six frames, the clients' reports arrive
    // well within it.
    for (int i = 0; i < 30; ++i) seconds += Frame();
    return seconds;
  }
  // Sums up all body parts of all players. Only the difference of two calls is of use, as it shows
  // the harm done between them.
  float HealthOfAll() {
    float health = 0;
    for (const auto& player : players)
      for (const BodyPart& part : *World().Get<BodyPartsList>(CharacterOf(*player))) health += part.State.Health;
    return health;
  }

 private:
  static constexpr int kPlayers = 10;

  // The entity comes into being only when the system plays its commands back, so the shot isn't
  // there yet when this returns.
  static void Shoot(engine::World& world, const ProjectileSpawnRequest& shot) {
    engine::CommandBuffer& commands = world.Find<BeginProjectileProcessEntityCommandBufferSystem>()->Commands();
    commands.Add(commands.Create(), shot);
  }
  static void AddArm(engine::World& world, Entity character) {
    const Entity arm = AddHitCollider(world, character,
                                      engine::Collider::Box({.center = {0, 1, 0}, .size = {0.3f, 1, 0.3f}}, kHitBoxes));
    world.Add(arm, BodyPartLink{.Id = 2});
  }
};

// Reports of clients may cost no more than the server's own search.
void AVolley(benchmark::State& state, bool isJudgedByClients) {
  Fight fight(isJudgedByClients);
  // Read before the first volley, so that the counter shows the harm of all volleys. If it came
  // out as zero, the times would belong to shots that did nothing.
  const float health = fight.HealthOfAll();
  for (auto _ : state) state.SetIterationTime(fight.Volley());
  state.counters["damage"] = health - fight.HealthOfAll();
}
// The two variants differ only in who judges, and their damage should be looked at along with
// their times.
BENCHMARK_CAPTURE(AVolley, JudgedByClients, true)->Iterations(100)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AVolley, JudgedByServer, false)->Iterations(100)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
