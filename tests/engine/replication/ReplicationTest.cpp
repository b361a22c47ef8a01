#include <random>

#include <gtest/gtest.h>

#include "Movers.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Prediction.h"
#include "engine/replication/Relevancy.h"
#include "engine/replication/Ticks.h"
#include "engine/testing/LogCapture.h"
#include "engine/transport/LocalTransport.h"

namespace engine {
namespace {

Walk Circle(int i) {
  return {std::sin(static_cast<float>(i) / 40), std::cos(static_cast<float>(i) / 40)};
}

// Frames until the client has its copy.
Entity WaitForCopy(SimulationBench& bench, const SimulationBench::Client& client, Entity replica) {
  for (int i = 0; i < 120 && !client.CopyOf(replica); ++i) bench.Frame();
  return client.CopyOf(replica);
}

TEST(Replication, PredictedMoverNeverDrifts) {
  SimulationBench bench(Movers(), {.roundTripMs = 100, .loss = 0.01f, .seed = 7});
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  ASSERT_TRUE(WaitForCopy(bench, client, mover));
  for (int i = 0; i < 600; ++i) {
    client.Command(Circle(i));
    bench.Frame();
  }
  EXPECT_EQ(client.GetNet().TakePredictionErrors(), 0u);
  client.Command(Walk());
  ASSERT_TRUE(bench.Settle());
  bench.Frames(60);
  EXPECT_EQ(bench.Server().Words(mover), client.Words(client.CopyOf(mover)));
  EXPECT_GT(bench.Server().GetWorld().Get<Position>(mover)->value.z, 0);
}

TEST(Replication, ClientPlaysSoFarAheadThatCommandsArriveInTime) {
  struct Case {
    double roundTripMs;
    uint32_t ahead;  // of the newest snapshot
  };
  for (const Case& c : {Case{100, 9}, {0, 3}}) {
    SimulationBench bench(Movers(), {.roundTripMs = c.roundTripMs});
    auto& client = bench.AddClient();
    const Entity mover = bench.SpawnFor(client, "Mover");
    WaitForCopy(bench, client, mover);
    bench.Frames(120);
    const uint32_t newest =
        bench.Server().GetNet().ServerTick() - static_cast<uint32_t>(std::round(c.roundTripMs * 0.03));
    EXPECT_EQ(client.GetNet().ServerTick() - newest, c.ahead) << c.roundTripMs;

    const auto* ring = bench.Server().GetWorld().Get<CommandRing<Walk>>(mover);
    for (int i = 0; i < 60; ++i) {
      client.Command(Circle(i));
      bench.Frame();
      if (i < 20) continue;
      ASSERT_GT(ring->Count(), 0u);
      EXPECT_GT(ring->Tick(ring->Count() - 1), bench.Server().GetNet().ServerTick())
          << "commands come before their tick";
    }
  }
}

TEST(Replication, FastFramesPlayEachTickInParts) {
  SimulationBench bench(Movers(), {.roundTripMs = 60});
  auto& client = bench.AddClient();
  const Entity copy = WaitForCopy(bench, client, bench.SpawnFor(client, "Mover"));
  bench.Frames(300, 1 / 144.0);
  std::map<uint32_t, std::vector<float>> parts;
  for (int i = 0; i < 144; ++i) {
    client.Command(Walk{0, 1});
    const uint32_t steps = client.GetWorld().Get<Gait>(copy)->steps;
    bench.Frame(1 / 144.0);
    const auto played = client.GetNet().PlayedTicks();
    ASSERT_FALSE(played.empty());
    parts[played.back().tick].push_back(played.back().part);
    for (const PlayedTick& tick : played.first(played.size() - 1)) EXPECT_EQ(tick.part, 1);
    EXPECT_EQ(client.GetWorld().Get<Gait>(copy)->steps, steps + played.size()) << "local fields aren't taken back";
  }
  parts.erase(parts.begin());
  parts.erase(std::prev(parts.end()));
  for (const auto& [tick, list] : parts) {
    EXPECT_TRUE(list.size() == 2 || list.size() == 3) << tick << " in " << list.size();
    EXPECT_TRUE(std::ranges::is_sorted(list));
  }
}

TEST(Replication, CorrectionTakesTheServersWord) {
  SimulationBench bench(Movers(), {.roundTripMs = 50});
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  const Entity copy = WaitForCopy(bench, client, mover);
  bench.Frames(60);
  client.GetNet().TakePredictionErrors();
  client.GetWorld().Get<Gait>(copy)->speed = 99;  // lasts until the next row or backup
  client.GetWorld().Get<Gait>(copy)->steps = 7000;
  bench.Server().GetWorld().Get<Gait>(mover)->speed = 2.5f;
  bench.Frames(20);
  EXPECT_EQ(client.GetWorld().Get<Gait>(copy)->speed, 2.5f);
  EXPECT_GE(client.GetWorld().Get<Gait>(copy)->steps, 7000u);
  EXPECT_GT(client.GetNet().TakePredictionErrors(), 0u);
}

TEST(Replication, BadLinkLosesNothingThatMatters) {
  SimulationBench bench(Movers(), {.roundTripMs = 100, .spreadMs = 40, .loss = 0.05f, .duplicates = 0.05f, .seed = 5});
  auto& client = bench.AddClient();
  std::vector<Entity> boxes;
  for (int i = 0; i < 300; ++i) boxes.push_back(bench.Spawn("Box"));
  World& server = bench.Server().GetWorld();
  World& world = client.GetWorld();
  const EntityQuery received = world.NewQuery().All<Note, ReceivedFrom>();
  std::vector<int32_t> notes;
  for (int i = 0; i < 1000; ++i) {
    Call(server, Note{.number = i}, To(bench.ConnectionOf(client)));
    if (Position* position = server.Get<Position>(boxes[static_cast<size_t>(i) % boxes.size()]))
      position->value.x += 1.25f;
    if (i == 500) server.Destroy(boxes[9]);
    if (i % 3 == 0) bench.Frame();
    Each(received, [&](Entity e) {
      notes.push_back(world.Get<Note>(e)->number);
      world.Destroy(e);
    });
  }
  bench.Frames(120);
  Each(received, [&](Entity e) { notes.push_back(world.Get<Note>(e)->number); });
  ASSERT_EQ(notes.size(), 1000u);
  for (int i = 0; i < 1000; ++i) ASSERT_EQ(notes[static_cast<size_t>(i)], i);
  int copies = 0;
  for (const Entity box : boxes) {
    if (!server.Exists(box)) continue;
    ++copies;
    ASSERT_TRUE(client.CopyOf(box));
    EXPECT_EQ(bench.Server().Words(box), client.Words(client.CopyOf(box)));
  }
  EXPECT_EQ(copies, 299);
  EXPECT_EQ(EntityQuery(world.NewQuery().All<Replica>()).Count(), 299);
}

TEST(Replication, CopiesFollowTheirOwner) {
  SimulationBench bench(Movers(), {.roundTripMs = 40});
  auto& first = bench.AddClient();
  auto& second = bench.AddClient();
  const Entity mover = bench.SpawnFor(first, "Mover");
  const auto isPredicted = [&](const SimulationBench::Client& client) {
    return client.GetWorld().Has<Predicted>(client.CopyOf(mover));
  };
  bench.Frames(30);
  EXPECT_TRUE(isPredicted(first));
  EXPECT_FALSE(isPredicted(second));
  bench.Server().GetWorld().Add(mover, ReplicaOwner{second.NetworkId()});
  bench.Frames(30);
  EXPECT_TRUE(first.CopyOf(mover));
  EXPECT_FALSE(isPredicted(first));
  EXPECT_TRUE(isPredicted(second));
}

// Counts the initialization groups that see a connection without stream.
struct LossWatch final : System {
  ENGINE_TYPE(LossWatch)
  static void Place(SystemPlace& p) { p.In("InitializationGroup").On(WorldKind::Server); }
  void OnUpdate() override { seen += EntityQuery(NewQuery().All<NetworkId>().None<ConnectionStream>()).Count(); }
  static inline int seen = 0;
};
void LossWatch::Describe(TypeBuilder<LossWatch>& t) {
  t.Base<System>();
}

TEST(Replication, LostConnectionStaysForOneInitialization) {
  BenchGame game = Movers();
  game.addSystems = [](SystemRegistry& registry) { registry.Add<MoveSystem, LossWatch>(); };
  SimulationBench bench(game);
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  ASSERT_TRUE(WaitForCopy(bench, client, mover));
  const Entity copy = client.CopyOf(mover), connection = bench.ConnectionOf(client);

  bench.Server().GetNet().Disconnect(connection);
  bench.Frame();
  EXPECT_EQ(LossWatch::seen, 1);
  EXPECT_FALSE(client.GetWorld().Exists(copy));
  EXPECT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(client.GetNet().StateOf(client.Connection()), ConnectionState::Disconnected);
  bench.Frames(3);
  EXPECT_FALSE(bench.Server().GetWorld().Exists(connection));
}

// A template with everything: a linked member, lists, references, and a component that only predicted copies keep.
struct Plate {
  int32_t part = 0;
  float durability = 0;
};
struct Bearer {
  Entity friendOf;
};
struct Secret {
  int32_t value = 0;
};

TEST(Replication, WholeTemplatesTravel) {
  SimulationBench bench({.prepare = [](World& world) {
    LayoutRegistry& layouts = world.Net().Layouts();
    layouts.List<Plate>("Plates").Field("part", &Plate::part).Field("durability", &Plate::durability);
    layouts.Component<Bearer>("Bearer").Field("friendOf", &Bearer::friendOf);
    layouts.Component<Secret>("Secret")
        .Field("value", &Secret::value)
        .SendTo(Copies::Predicted)
        .KeepOn(Copies::Predicted);
    const Entity root = world.Create(IsTemplate(), Bearer(), Secret(), DynamicList<Plate>(),
                                     ReplicaSettings{.name = "Bearer", .mode = ReplicaMode::OwnerPredicted});
    AddLinked(world, root, world.Create(IsTemplate(), Position(), DynamicList<Plate>{{1, 1}}));
    world.Net().GetReplicas().AddTemplate(root);
  }});
  auto& owner = bench.AddClient();
  auto& other = bench.AddClient();
  World& server = bench.Server().GetWorld();
  const Entity first = bench.Spawn("Bearer"), second = bench.SpawnFor(owner, "Bearer");
  const Entity member = (*server.Get<LinkedEntities>(second))[0].value;
  server.Get<Bearer>(first)->friendOf = second;
  server.Get<Bearer>(second)->friendOf = first;
  server.Get<Secret>(second)->value = 7;

  const auto check = [&](const char* step) {
    bench.Frames(10);
    for (const SimulationBench::Client* client : {&owner, &other}) {
      World& world = client->GetWorld();
      const Entity copy = client->CopyOf(second);
      ASSERT_TRUE(copy) << step;
      const Entity copiedMember = (*world.Get<LinkedEntities>(copy))[0].value;
      EXPECT_EQ(world.Get<Bearer>(copy)->friendOf, client->CopyOf(first)) << step;
      for (const auto& [there, here] : {std::pair{second, copy}, {member, copiedMember}}) {
        const DynamicList<Plate>&sent = *server.Get<DynamicList<Plate>>(there),
              &got = *world.Get<DynamicList<Plate>>(here);
        ASSERT_EQ(got.Count(), sent.Count()) << step;
        for (int i = 0; i < got.Count(); ++i) {
          EXPECT_EQ(got[i].part, sent[i].part) << step;
          EXPECT_EQ(got[i].durability, sent[i].durability) << step;
        }
      }
    }
    EXPECT_EQ(owner.GetWorld().Get<Secret>(owner.CopyOf(second))->value, 7) << step;
    EXPECT_FALSE(other.GetWorld().Has<Secret>(other.CopyOf(second))) << step;
  };
  check("as made");
  DynamicList<Plate>& plates = *server.Get<DynamicList<Plate>>(second);
  plates.Add({2, 0.5f});
  plates.Add({3, 0.25f});
  check("grown");
  plates[0].durability = 0.125f;
  server.Get<DynamicList<Plate>>(member)->Clear();
  check("changed");
  plates.RemoveAt(0);
  check("shrunk");
}

// The order of a frame, on which rules of the game rest.
TEST(Replication, FramesKeepTheirOrder) {
  SimulationBench bench(Movers(), {.roundTripMs = 34});
  auto& client = bench.AddClient();
  WaitForCopy(bench, client, bench.SpawnFor(client, "Mover"));
  bench.Frames(60);
  const auto trace = [](const SimulationBench::Side& side) {
    std::string text;
    for (const std::string& line : side.Trace())
      if (!line.ends_with("Group")) text += line + "; ";
    return text;
  };
  EXPECT_EQ(
      trace(bench.Server()),
      "ReceiveSystem; BeginInitializationPoint; EndInitializationPoint; LostConnectionSystem; BeginSimulationPoint; "
      "ReplicaArrivalSystem; MoveSystem; EndFixedStepPoint; TransformSystem; SnapshotSystem; EndSimulationPoint; "
      "CallSendSystem; ");
  EXPECT_EQ(
      trace(client),
      "ReceiveSystem; BeginInitializationPoint; EndInitializationPoint; BeginSimulationPoint; CommandSendSystem; "
      "ReplicaArrivalSystem; ReplicaCopySystem; MoveSystem; EndFixedStepPoint; TransformSystem; EndSimulationPoint; "
      "CallSendSystem; BeginPresentationPoint; tick 72 whole; tick 73 whole; tick 74 whole; tick 75 whole; "
      "tick 76 whole; tick 77 whole; tick 78 whole; ");
}

TEST(Connections, DestroyingTheEntityEndsTheLink) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  const Entity box = bench.Spawn("Box");
  bench.Frames(5);
  bench.Server().GetWorld().Destroy(bench.ConnectionOf(client));
  bench.Server().GetWorld().Destroy(box);
  bench.Frames(2);
  EXPECT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(bench.Server().GetWorld().Get<Replica>(bench.Spawn("Box"))->name.id, 1) << "nobody holds the id any more";
}

TEST(Connections, CallsWaitForTheirTurn) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  World& server = bench.Server().GetWorld();
  Note note;
  note.text.AssignCut(std::string(509, 'x'));
  for (int i = 0; i < 30; ++i) Call(server, note, ToAll());
  const EntityQuery received = client.GetWorld().NewQuery().All<Note, ReceivedFrom>();
  bench.Frame();
  EXPECT_EQ(received.Count(), 9) << "4,800 bytes a tick";
  EXPECT_EQ(bench.Server().GetNet().PendingCallBytes(bench.ConnectionOf(client)), 21u * 519);
  bench.Frames(3);
  EXPECT_EQ(received.Count(), 30);
}

TEST(Replication, HiddenReplicasVanishOnThatClientOnly) {
  SimulationBench bench(Movers());
  auto& first = bench.AddClient();
  auto& second = bench.AddClient();
  const Entity box = bench.Spawn("Box");
  bench.Frames(10);
  ASSERT_TRUE(first.CopyOf(box));
  Relevancy& relevancy = bench.Server().GetNet().GetRelevancy();
  relevancy.Hide(first.NetworkId(), bench.Server().GetWorld().Get<Replica>(box)->name.id);
  bench.Frames(10);
  EXPECT_FALSE(first.CopyOf(box));
  EXPECT_TRUE(second.CopyOf(box));
  relevancy.Clear();
  bench.Frames(10);
  EXPECT_TRUE(first.CopyOf(box));
}

// The rule by which a client finds its own throws among the replicas that come.
class MatchSystem final : public System {
 public:
  ENGINE_TYPE(MatchSystem)
  static void Place(SystemPlace& p) { p.In("ClassificationGroup"); }

 private:
  void OnUpdate() override {
    Replicas& replicas = GetWorld().Net().GetReplicas();
    std::vector<OwnSpawn>& spawns = replicas.OwnSpawns();
    for (NewReplica& arrival : replicas.Arrivals()) {
      const auto match = std::ranges::find_if(spawns, [&](const OwnSpawn& spawn) {
        return spawn.type == arrival.type && IsNewer(spawn.spawnTick, arrival.spawnTick - 5) &&
               !IsNewer(spawn.spawnTick, arrival.spawnTick + 5);
      });
      if (!arrival.predicted || match == spawns.end()) continue;
      arrival.takeOver = match->entity;
      spawns.erase(match);
    }
  }
};
void MatchSystem::Describe(TypeBuilder<MatchSystem>& t) {
  t.Base<System>();
}

TEST(Replication, PredictedSpawnBecomesTheReplica) {
  for (const auto& [late, isSame] : {std::pair{-3, true}, {-6, false}}) {
    BenchGame game = Movers();
    game.addSystems = [](SystemRegistry& registry) { registry.Add<MoveSystem, MatchSystem>(); };
    SimulationBench bench(game, {.roundTripMs = 160});
    auto& client = bench.AddClient();
    bench.Frames(60);
    Replicas& replicas = client.GetNet().GetReplicas();
    const Entity spawn = replicas.InstantiatePredicted(client.GetWorld().Commands(Point::BeginSimulation),
                                                       replicas.Templates()[0].entity);
    bench.Frame();
    const uint32_t tick = client.GetWorld().Get<PredictedSpawn>(spawn)->tick;
    while (bench.Server().GetNet().ServerTick() < tick + static_cast<uint32_t>(late)) bench.Frame();
    const Entity thrown = bench.SpawnFor(client, "Mover");
    ASSERT_EQ(bench.Server().GetWorld().Get<Replica>(thrown)->name.spawnTick, tick + static_cast<uint32_t>(late));
    const Entity copy = WaitForCopy(bench, client, thrown);
    EXPECT_EQ(copy == spawn, isSame);
    bench.Frames(30);
    EXPECT_EQ(client.GetWorld().Exists(spawn), isSame);
    EXPECT_EQ(client.CopyOf(thrown), copy);
  }
}

TEST(RemoteCalls, BrokenRulesChangeOnlyCounters) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  World& server = bench.Server().GetWorld();
  const Entity connection = bench.ConnectionOf(client);
  const EntityQuery received = server.NewQuery().All<ReceivedFrom>();
  {
    LogCapture log;
    Call(client.GetWorld(), ServerOnly{1}, ToServer());
    bench.Frames(3);
    EXPECT_EQ(log.Count(LogLevel::Error), 1) << log.Text();
  }
  Call(client.GetWorld(), Note{2, {}}, To(Entity()));
  Call(client.GetWorld(), Note{3, {}}, To(client.GetWorld().Create()));
  bench.Frames(3);
  EXPECT_TRUE(received.IsEmpty());
  Call(client.GetWorld(), Note{4, {}}, ToServer());
  bench.Frames(3);
  EXPECT_EQ(server.Get<Note>(received.Only())->number, 4);
  EXPECT_EQ(server.Get<ReceivedFrom>(received.Only())->connection, connection);
}

TEST(Replication, NearReplicasGoFirst) {
  const DistanceImportance importance{.tile = {32, 32, 32}, .border = {4, 4, 4}};
  struct Case {
    float x, factor;
  };
  for (const Case& c : {Case{10, 1}, {40, 1}, {67, 1}, {69, 0.5f}, {-50, 0.5f}, {330, 0.1f}})
    EXPECT_EQ(importance.Factor({c.x, 0, 0}, {5, 0, 0}), c.factor) << c.x;
}

TEST(Connections, ExchangedFieldsAreRefused) {
  struct Pair {
    int32_t a = 0, b = 0;
  };
  SimulationBench bench({.prepare = [](World& world) {
    auto pair = world.Net().Layouts().Component<Pair>("Pair");
    world.IsServer() ? pair.Field("a", &Pair::a).Field("b", &Pair::b) : pair.Field("b", &Pair::b).Field("a", &Pair::a);
  }});
  LogCapture log;
  auto& client = bench.AddClient();
  EXPECT_EQ(client.NetworkId(), 0);
  ASSERT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(client.GetWorld().Get<Disconnected>(client.Connection())->reason, DisconnectReason::Protocol);
}

TEST(Connections, MissingTemplatesEndTheLink) {
  SimulationBench bench({.prepare = [](World& world) {
    if (world.IsServer()) AddTemplate(world, "Mover", ReplicaMode::Interpolated);
  }});
  LogCapture log;
  auto& client = bench.AddClient();
  bench.Frames(5);
  EXPECT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(log.Count(LogLevel::Error, "Mover"), 1) << log.Text();
}

// A peer that greets well and then sends whatever comes to its mind.
struct Babbler {
  LocalTransport transport;
  std::mt19937 random{3};
  std::vector<uint8_t> packet;

  explicit Babbler(int scope) : transport(scope) {}

  void Greet(PeerId peer, uint64_t hash) {
    BitWriter hello;
    hello.U8(0);
    hello.U64(hash);
    transport.Send(peer, hello.Data(), Delivery::Reliable);
  }
  void Babble(PeerId peer, int packets) {
    for (int i = 0; i < packets; ++i) {
      packet.resize(1 + random() % 40);
      for (uint8_t& byte : packet) byte = static_cast<uint8_t>(random());
      packet[0] = static_cast<uint8_t>(1 + random() % 6);
      transport.Send(peer, packet, Delivery::Unreliable);
    }
  }
};

TEST(Connections, RandomPacketsChangeOnlyCounters) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  WaitForCopy(bench, client, mover);
  World& server = bench.Server().GetWorld();
  Babbler babbler(bench.Scope());
  const PeerId peer = babbler.transport.Connect("", bench.Port());
  TransportEvent event;
  babbler.transport.Poll(event);
  babbler.Greet(peer, bench.Server().GetNet().Layouts().Hash());
  bench.Frame();
  const EntityQuery connections = server.NewQuery().All<NetworkId>();
  ASSERT_EQ(connections.Count(), 2);
  const Entity connection = connections.ToList()[1];
  server.Add(connection, InGame());
  server.Add(connection, CommandTarget{mover});
  bench.Frames(5);
  const size_t entities = server.Entities().All().size();
  for (int i = 0; i < 500; ++i) {
    babbler.Babble(peer, 1000);
    bench.Frame();
    while (babbler.transport.Poll(event)) {
    }
  }
  EXPECT_EQ(server.Entities().All().size(), entities);
  EXPECT_EQ(server.Get<CommandRing<Walk>>(mover)->Count(), 0u);
  EXPECT_GT(server.Get<NetStats>(connection)->packetsDropped, 400'000u);

  // the same to a client
  Babbler host(bench.Scope());
  host.transport.Listen(1);
  World& world = client.GetWorld();
  client.GetNet().Disconnect(client.Connection());
  const Entity link = client.GetNet().Connect("", 1);
  world.Add(link, InGame());
  bench.Frame();
  ASSERT_TRUE(host.transport.Poll(event));
  host.Greet(event.peer, client.GetNet().Layouts().Hash());
  bench.Frame();
  const size_t before = world.Entities().All().size();
  for (int i = 0; i < 500; ++i) {
    host.Babble(event.peer, 1000);
    bench.Frame();
  }
  EXPECT_EQ(world.Entities().All().size(), before);
  EXPECT_GT(world.Get<NetStats>(link)->packetsDropped, 400'000u);
}

}  // namespace
}  // namespace engine
