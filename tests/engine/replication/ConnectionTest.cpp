/*
 * Runs a server and clients in a SimulationBench and checks how links begin and end, how calls are
 * delivered, and what malformed packets can change. Tests act on a world, run frames so that
 * packets travel, then look at entities and components on either side. A Babbler joins through its
 * own LocalTransport in the bench's scope, greets with the right layout hash and then sends
 * hand-made bytes. Those message layouts are spelled out here and have to follow the protocol when
 * it changes.
 */
#include <random>

#include <gtest/gtest.h>

#include "Movers.h"
#include "engine/replication/NetStats.h"
#include "engine/testing/LogCapture.h"
#include "engine/transport/LocalTransport.h"

namespace engine {
namespace {

// Counts the updates in which the initialization group sees a connection without a stream.
struct LossWatch final : System {
  ENGINE_TYPE(LossWatch)
  static void Place(SystemPlace& p) { p.In("InitializationGroup").On(WorldKind::Server); }
  // Counts connections that have lost their ConnectionStream but still carry a NetworkId. The sum
  // is static so that the test can read it without finding the system.
  void OnUpdate() override { seen += EntityQuery(NewQuery().All<NetworkId>().None<ConnectionStream>()).Count(); }
  static inline int seen = 0;
};
void LossWatch::Describe(TypeBuilder<LossWatch>& t) {
  t.Base<System>();
}

TEST(Connections, LostConnectionStaysForOneInitialization) {
  BenchGame game = Movers();
  game.addSystems = [](SystemRegistry& registry) { registry.Add<MoveSystem, LossWatch>(); };
  SimulationBench bench(game);
  auto& client = bench.AddClient();
  const Entity mover = bench.SpawnFor(client, "Mover");
  ASSERT_TRUE(WaitForCopy(bench, client, mover));
  const Entity copy = client.CopyOf(mover), connection = bench.ConnectionOf(client);

  bench.Server().GetNet().Disconnect(connection);
  // One frame runs the initialization group once, so seen must be 1. The client has to lose its
  // copy and be marked Disconnected within the same frame.
  bench.Frame();
  EXPECT_EQ(LossWatch::seen, 1);
  EXPECT_FALSE(client.GetWorld().Exists(copy));
  EXPECT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(client.GetNet().StateOf(client.Connection()), ConnectionState::Disconnected);
  bench.Frames(3);
  EXPECT_FALSE(bench.Server().GetWorld().Exists(connection));
}

TEST(Connections, DestroyingTheEntityEndsTheLink) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  const Entity box = bench.Spawn("Box");
  bench.Frames(5);
  // The connection entity goes without a call to Disconnect, and before the box, so the box's id
  // has to come free with no client left to confirm its removal.
  bench.Server().GetWorld().Destroy(bench.ConnectionOf(client));
  bench.Server().GetWorld().Destroy(box);
  bench.Frames(2);
  EXPECT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(bench.Server().GetWorld().Get<Replica>(bench.Spawn("Box"))->name.id, 1)
      << "the id of the destroyed box is free again";
}

// The game may end a connection and begin the next in the same frame.
TEST(Connections, RejoiningBringsEverythingAnew) {
  SimulationBench bench(Movers(), {.roundTripMs = 50});
  auto& client = bench.AddClient();
  const Entity box = bench.Spawn("Box");
  const Entity old = WaitForCopy(bench, client, box);
  ASSERT_TRUE(old);
  World& world = client.GetWorld();
  client.GetNet().Disconnect(client.Connection());
  world.Destroy(client.Connection());
  const Entity connection = client.GetNet().Connect("127.0.0.1", bench.Port());
  EXPECT_EQ(client.GetNet().StateOf(connection), ConnectionState::Connecting);
  bench.Frame();
  EXPECT_FALSE(world.Exists(old));
  bench.Frames(20);
  ASSERT_TRUE(world.Has<NetworkId>(connection));
  EXPECT_EQ(world.Get<NetworkId>(connection)->value, 2) << "network ids are not used again";
  world.Add(connection, InGame());
  const EntityQuery clients = bench.Server().GetWorld().NewQuery().All<NetworkId>();
  bench.Server().GetWorld().Add(clients.Only(), InGame());
  EXPECT_TRUE(WaitForCopy(bench, client, box));
  EXPECT_GT(client.GetNet().ServerTick(), bench.Server().GetNet().ServerTick());
}

TEST(Connections, CallsWaitForTheirTurn) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  World& server = bench.Server().GetWorld();
  Note note;
  note.text.AssignCut(std::string(509, 'x'));
  // Each call takes 519 bytes, 509 of them text. Nine make 4,671 and a tenth would pass 4,800, so
  // 30 calls leave in four ticks as 9, 9, 9 and 3.
  for (int i = 0; i < 30; ++i) Call(server, note, ToAll());
  const EntityQuery received = client.GetWorld().NewQuery().All<Note, ReceivedFrom>();
  bench.Frame();
  EXPECT_EQ(received.Count(), 9) << "a tick sends at most 4,800 bytes of calls";
  EXPECT_EQ(bench.Server().GetNet().PendingCallBytes(bench.ConnectionOf(client)), 21u * 519);
  bench.Frames(3);
  EXPECT_EQ(received.Count(), 30);
}

TEST(Connections, CallsReachOnlyTheirTargets) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  World& server = bench.Server().GetWorld();
  const Entity connection = bench.ConnectionOf(client);
  const EntityQuery received = server.NewQuery().All<ReceivedFrom>();
  {
    LogCapture log;
    // ServerOnly is registered with Direction::ToClient, so a client that sends it gets one error
    // in the log.
    Call(client.GetWorld(), ServerOnly{1}, ToServer());
    bench.Frames(3);
    EXPECT_EQ(log.Count(LogLevel::Error), 1) << log.Text();
  }
  // A null entity and an entity that is no connection are both targets that reach nobody. The Note
  // to the server afterwards shows that the query would have seen a call.
  Call(client.GetWorld(), Note{2, {}}, To(Entity()));
  Call(client.GetWorld(), Note{3, {}}, To(client.GetWorld().Create()));
  bench.Frames(3);
  EXPECT_TRUE(received.IsEmpty());
  Call(client.GetWorld(), Note{4, {}}, ToServer());
  bench.Frames(3);
  EXPECT_EQ(server.Get<Note>(received.Only())->number, 4);
  EXPECT_EQ(server.Get<ReceivedFrom>(received.Only())->connection, connection);
}

// Both fields are int32_t, so exchanged ones would read without failure and land in the wrong
// members. The layout hash depends on the order and stops the client before it gets a network id.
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
  // The client's world registers no template, so it has nothing to match the server's Mover, and
  // the link ends with one error that names it.
  SimulationBench bench({.prepare = [](World& world) {
    if (world.IsServer()) AddTemplate(world, "Mover", ReplicaMode::Interpolated);
  }});
  LogCapture log;
  auto& client = bench.AddClient();
  bench.Frames(5);
  EXPECT_TRUE(client.GetWorld().Has<Disconnected>(client.Connection()));
  EXPECT_EQ(log.Count(LogLevel::Error, "Mover"), 1) << log.Text();
}

// A peer that greets correctly and then sends random packets.
struct Babbler {
  LocalTransport transport;
  std::mt19937 random{3};
  std::vector<uint8_t> packet;

  explicit Babbler(int scope) : transport(scope) {}

  // Sends message kind 0 with the layout hash, reliably. Given the hash of the other side's own
  // layouts, it passes for a proper peer.
  void Greet(PeerId peer, uint64_t hash) {
    BitWriter hello;
    hello.U8(0);
    hello.U64(hash);
    transport.Send(peer, hello.Data(), Delivery::Reliable);
  }
  // Packets are 1 to 40 bytes long, and their first byte is drawn from 1 to 6, so the greeting's
  // kind 0 isn't among them. The fixed seed repeats the same packets in each run.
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
  // With InGame and a real mover as its target, the babbler's command packets have a CommandRing
  // they could fill; the ring must still be empty at the end.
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
  // 500 frames of 1,000 packets make 500,000, of which over 400,000 must be counted as dropped.
  EXPECT_GT(server.Get<NetStats>(connection)->packetsDropped, 400'000u);

  // Random packets to a client must change only counters, too.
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

TEST(Connections, ClientsCantClaimToSeeOthersLongAgo) {
  SimulationBench bench(Movers());
  World& server = bench.Server().GetWorld();
  const Entity mover = bench.SpawnFor(bench.AddClient(), "Mover");
  server.Add(mover, CommandDelay());
  Babbler liar(bench.Scope());
  const PeerId peer = liar.transport.Connect("", bench.Port());
  TransportEvent event;
  liar.transport.Poll(event);
  liar.Greet(peer, bench.Server().GetNet().Layouts().Hash());
  bench.Frame();
  const std::vector<Entity> connections = EntityQuery(server.NewQuery().All<NetworkId>()).ToList();
  ASSERT_EQ(connections.size(), 2u);
  // The honest client gives up the mover, so that the delay read below comes from the liar's
  // commands.
  server.Remove<CommandTarget>(connections[0]);
  server.Add(connections[1], InGame());
  server.Add(connections[1], CommandTarget{mover});
  uint32_t newest = 0;
  // Plays one exchange: takes the waiting snapshots, answers with a hand-made command packet that
  // claims the given ticks, and returns the delay the server then holds for the mover. Without
  // confirms, newest stays as it was, so the last confirmed snapshot falls further and further
  // behind.
  const auto claim = [&](uint32_t ticks, bool confirms) {
    bench.Frame();
    while (liar.transport.Poll(event)) {
      // Kind 4 is a snapshot; the number to confirm follows the kind byte, a U32 and a U16.
      if (event.kind != TransportEvent::Kind::Packet || event.data.empty() || event.data[0] != 4) continue;
      BitReader snapshot(event.data);
      snapshot.U8();
      snapshot.U32();
      snapshot.U16();
      if (confirms) newest = snapshot.U32();
    }
    BitWriter commands;
    commands.U8(5);
    for (const uint32_t value : {newest, 0u, 0u}) commands.U32(value);
    commands.PackedUInt(ticks, 0);
    liar.transport.Send(peer, commands.Data(), Delivery::Unreliable);
    bench.Frame();
    return server.Get<CommandDelay>(mover)->ticks;
  };
  // Five exchanges that claim no delay come first. Then 10 ticks are believed in full, while 63 is
  // cut to at most 20.
  for (int i = 0; i < 5; ++i) claim(0, true);
  EXPECT_EQ(claim(10, true), 10u);
  EXPECT_LE(claim(63, true), 20u) << "the claimed delay can't exceed the time that packets were underway";
  // Each claim runs two frames, so about 120 pass without a new confirmation. The time underway is
  // then too long to limit the claim, and the cap of 41 has to.
  for (int i = 0; i < 60; ++i) claim(0, false);
  EXPECT_LE(claim(63, false), 41u) << "the claimed delay can't exceed the longest prediction";
}

// A server sends snapshots with valid headers and random contents. The sanitizers see whether the client survives them.
TEST(Connections, GarbledSnapshotsDoNoHarm) {
  SimulationBench bench(Movers());
  auto& client = bench.AddClient();
  World& world = client.GetWorld();
  client.GetNet().Disconnect(client.Connection());
  Babbler host(bench.Scope());
  host.transport.Listen(1);
  world.Add(client.GetNet().Connect("", 1), InGame());
  bench.Frame();
  TransportEvent event;
  ASSERT_TRUE(host.transport.Poll(event));
  host.Greet(event.peer, client.GetNet().Layouts().Hash());
  BitWriter packet;
  packet.U8(2);  // message kind: templates
  // The count and the hashes match the two templates that Movers adds, so that the snapshots below
  // can refer to templates the client knows.
  packet.U16(2);
  for (const ReplicaTemplate& type : client.GetNet().GetReplicas().Templates()) {
    packet.U64(type.hash);
    packet.Text("", 64);
  }
  host.transport.Send(event.peer, packet.Data(), Delivery::Reliable);
  for (uint32_t i = 1; i < 20'000; ++i) {
    packet.Clear();
    packet.U8(4);  // message kind: snapshot, followed by valid tick numbers
    packet.U32(i % 3);
    packet.U16(0);
    packet.U32(i);
    packet.U32(i);
    packet.PackedUInt(host.random() % 8 ? 0 : 1, 0);
    // Up to 29 random words follow, then three zero words, so a reader that runs on meets 48 zero
    // bits before the end.
    for (uint32_t k = host.random() % 30; k > 0; --k) packet.U16(static_cast<uint16_t>(host.random()));
    for (uint32_t k = 0; k < 3; ++k) packet.U16(0);
    host.transport.Send(event.peer, packet.Data(), Delivery::Unreliable);
    if (i % 10 == 0) bench.Frame();
  }
  // Without this check, the test would also pass for a client that dropped each snapshot unread.
  EXPECT_GT(EntityQuery(world.NewQuery().All<Replica>()).Count(), 0) << "some random snapshots made replicas";
}

}  // namespace
}  // namespace engine
