/*
 * Tests the transport that carries messages between a server and its clients as packets of at most
 * 510 bytes and joins them again on arrival. The fixture runs both sides in a simulated bench
 * where nothing moves until a frame is stepped, so tests send first and then wait with `WaitFor`.
 * Some tests go around the transport and send or read packets by hand, to check the numbering of
 * parts and odd arrivals. The last ones overload the server and expect it to drop the client at
 * fault and keep serving the other.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/replication/BitStream.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/RemoteCall.h"
#include "engine/simtest/SimulationBench.h"
#include "net/Register.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/rpc/RpcPacket.h"
#include "net/rpc/RpcTransport.h"
#include "net/rpc/RpcTransportSystems.h"

namespace net {

using Bytes = std::vector<uint8_t>;

namespace {

// Each byte depends on its position, so that a wrong order shows.
Bytes Message(size_t size, int seed = 1) {
  Bytes bytes(size);
  // `i * 31` alone repeats every 256 bytes; `i / 251` shifts the later rounds. With seed 1, byte 0
  // is 1 and byte 256 is 2.
  for (size_t i = 0; i < size; ++i) bytes[i] = static_cast<uint8_t>(i * 31 + i / 251 + static_cast<size_t>(seed));
  return bytes;
}

// A server and its clients, each with a transport.
class RpcTransportTest : public testing::Test {
 protected:
  // The transports work on the worlds of the bench, so the bench comes first. Clients are
  // appended, so a test that starts again has to clear both lists and reset the server before this
  // call replaces the old bench.
  void Start(const engine::BenchSettings& settings = {}, int clientCount = 1) {
    bench.emplace(engine::BenchGame{.addSystems = RegisterSystems,
                                    .prepare = [](engine::World& w) { RegisterLayouts(w.Net().Layouts()); }},
                  settings);
    server = std::make_unique<RpcTransport>(bench->Server().GetWorld());
    for (int i = 0; i < clientCount; ++i) {
      clients.push_back(&bench->AddClient());
      transports.push_back(std::make_unique<RpcTransport>(clients.back()->GetWorld()));
    }
  }

  struct Received {
    Bytes data;
    engine::Entity sender;
  };
  // Drains the transport. `Receive` fills the same two variables on each round, so the data is
  // copied into the list.
  static std::vector<Received> TakeAll(RpcTransport& transport) {
    std::vector<Received> all;
    Bytes data;
    core::ConnectionIdPtr sender;
    while (transport.Receive(data, sender)) all.push_back({data, RpcConnectionId::EntityOf(sender)});
    return all;
  }
  // Steps until `count` messages have arrived, at most `frames` times.
  std::vector<Received> WaitFor(RpcTransport& transport, size_t count, int frames = 600) {
    std::vector<Received> all;
    // Everything that arrived in a frame is taken, so the result can hold more than `count`. When
    // the frames run out it holds fewer, which is why callers check the size.
    for (int i = 0; i < frames && all.size() < count; ++i) {
      bench->Frame();
      std::ranges::move(TakeAll(transport), std::back_inserter(all));
    }
    return all;
  }

  // Sends a message of this size from the server and returns its packets.
  std::vector<RpcPacket> PacketsOf(size_t size) {
    std::vector<RpcPacket> packets;
    engine::World& world = clients[0]->GetWorld();
    const engine::EntityQuery query = world.NewQuery().All<RpcPacket, engine::ReceivedFrom>();
    transports[0].reset();  // without a transport the packets stay in the world
    // Packets of an earlier call are still in this world and would otherwise be counted again.
    world.DestroyAll(query);
    server->Send(Message(size), nullptr);
    for (int i = 0; i < 10; ++i) bench->Frame();
    Each(query, [&](engine::Entity entity) { packets.push_back(*world.Get<RpcPacket>(entity)); });
    return packets;
  }

  // Declared first and so destroyed last, after the transports that use its worlds.
  std::optional<engine::SimulationBench> bench;
  std::unique_ptr<RpcTransport> server;
  std::vector<engine::SimulationBench::Client*> clients;
  std::vector<std::unique_ptr<RpcTransport>> transports;
};

}  // namespace

TEST_F(RpcTransportTest, MessagesAreCutIntoPackets) {
  Start();
  // `sequenceLength` is size / 510 + 1, so 1020 bytes give 3. Sequence ids count down to 0, and
  // the part with id 0 may be empty, as for 1020 bytes. A message of up to 510 bytes travels as
  // one packet with the id 65535, even where the length says 2.
  struct Case {
    size_t size;
    uint16_t sequenceLength;
    std::vector<std::pair<uint16_t, size_t>> packets;  // SequenceId, bytes
  };
  // Message ids begin at 1 and grow by one with each message the server sends, which is one per
  // case.
  uint32_t messageId = 0;
  for (const Case& c : {Case{0, 1, {{65535, 0}}}, Case{510, 2, {{65535, 510}}}, Case{511, 2, {{1, 510}, {0, 1}}},
                        Case{1020, 3, {{2, 510}, {1, 510}, {0, 0}}}, Case{1200, 3, {{2, 510}, {1, 510}, {0, 180}}}}) {
    ++messageId;
    std::vector<std::pair<uint16_t, size_t>> packets;
    Bytes joined;
    for (const RpcPacket& packet : PacketsOf(c.size)) {
      EXPECT_EQ(packet.PacketId, messageId);
      EXPECT_EQ(packet.SequenceLength, c.sequenceLength) << c.size;
      packets.emplace_back(packet.SequenceId, packet.Length);
      joined.insert(joined.end(), packet.Data().begin(), packet.Data().end());
    }
    EXPECT_EQ(packets, c.packets) << c.size;
    EXPECT_EQ(joined, Message(c.size));
  }
}

TEST_F(RpcTransportTest, MessagesOfManySendersStayApartOnABadLink) {
  for (const bool overUdp : {false, true}) {
    // These refer to the worlds of the previous bench, so they must go before `Start` replaces it.
    transports.clear(), clients.clear(), server.reset();
    Start({.roundTripMs = 80, .spreadMs = 20, .loss = 0.1f, .overUdp = overUdp}, 3);
    const std::vector<size_t> sizes{1200, 0, 5000, 20};
    for (size_t client = 0; client < 3; ++client)  // all clients begin with the same message id
      for (const size_t size : sizes) transports[client]->Send(Message(size, static_cast<int>(client)), nullptr);
    // Three clients send four messages each. The seed tells their contents apart, except for the
    // empty message, which only the sender can tell apart.
    std::vector<Received> received = WaitFor(*server, 12, 3000);
    ASSERT_EQ(received.size(), 12u);
    for (size_t client = 0; client < 3; ++client)
      for (const size_t size : sizes)
        EXPECT_EQ(std::ranges::count_if(received,
                                        [&](const Received& message) {
                                          return message.sender == bench->ConnectionOf(*clients[client]) &&
                                                 message.data == Message(size, static_cast<int>(client));
                                        }),
                  1)
            << client << " " << size;

    // The first message is for client 1 alone, the second, with a null receiver, is for everyone.
    // So client 1 gets two and client 0 one; asking client 0 for two makes it wait 60 frames for a
    // message that must not come.
    server->Send(Message(3000), RpcConnectionId::Of(bench->ConnectionOf(*clients[1])));
    server->Send(Message(600), nullptr);
    EXPECT_EQ(WaitFor(*transports[1], 2, 3000).size(), 2u);
    EXPECT_EQ(WaitFor(*transports[0], 2, 60).size(), 1u);
  }
}

TEST_F(RpcTransportTest, MessagesToOnePeerKeepTheirOrder) {
  Start({.roundTripMs = 80, .spreadMs = 20, .loss = 0.1f}, 2);
  const core::ConnectionIdPtr first = RpcConnectionId::Of(bench->ConnectionOf(*clients[0]));
  // The first message needs 6 packets and the later ones at most 2, so on a link with loss a short
  // message can be complete earlier. It still has to wait for its turn.
  for (const size_t size : {3000, 100, 1000, 0}) server->Send(Message(size), first);
  server->Send(Message(50), RpcConnectionId::Of(bench->ConnectionOf(*clients[1])));
  std::vector<size_t> sizes;
  for (const Received& message : WaitFor(*transports[0], 4)) sizes.push_back(message.data.size());
  EXPECT_EQ(sizes, (std::vector<size_t>{3000, 100, 1000, 0}));
  EXPECT_EQ(WaitFor(*transports[1], 1).size(), 1u);
}

TEST_F(RpcTransportTest, PartsInAnyOrderAndTwiceMakeTheMessage) {
  Start();
  engine::World& world = clients[0]->GetWorld();
  const auto send = [&](uint32_t id, uint16_t sequenceId, const Bytes& data) {
    RpcPacket packet{id, 3, sequenceId, 0, {}};
    packet.SetData(data);
    engine::Call(world, packet, engine::ToServer());
  };
  // Part n has n + 1 bytes of value n. Ids count down, so part 2 is the beginning of the message
  // and the result is 2, 2, 2, 1, 1, 0. Parts 0 and 2 come twice and must neither be joined twice
  // nor complete the message without part 1.
  for (const uint16_t part : {0, 2, 0, 2, 1}) send(9, part, Bytes(part + 1u, static_cast<uint8_t>(part)));
  const std::vector<Received> received = WaitFor(*server, 1);
  ASSERT_EQ(received.size(), 1u);
  EXPECT_EQ(received[0].data, (Bytes{2, 2, 2, 1, 1, 0}));
}

TEST(RpcPacket, HoldsNoMoreThanItCan) {
  engine::LayoutRegistry layouts;
  RpcPacket::RegisterLayout(layouts);
  for (const uint16_t length : {510, 511}) {
    engine::BitWriter writer;
    // Writes the packet as it travels: a 32-bit id, three 16-bit fields, the last of them the
    // length, and then the bytes. A length of 511 has to fail the reader, although the bytes are
    // there.
    writer.U32(7);
    for (const uint16_t field : {uint16_t{2}, uint16_t{1}, length}) writer.U16(field);
    writer.Bytes(Message(length));
    engine::BitReader reader(writer.Data());
    RpcPacket packet;
    layouts.Calls().back().read(reader, &packet);
    EXPECT_EQ(reader.Failed(), length > 510);
  }
}

// Disconnects a client that begins messages without end; other clients stay connected.
TEST_F(RpcTransportTest, FloodingClientIsDisconnected) {
  Start({}, 2);
  engine::World& world = clients[0]->GetWorld();
  const engine::Entity connection = bench->ConnectionOf(*clients[0]);
  // Claims 1000 parts, but only part 5 is ever sent, each time under a new id. No message can be
  // completed, so 300 more unfinished ones reach the server per frame.
  RpcPacket packet{0, 1000, 5, 0, {}};
  uint32_t frames = 0;
  while (bench->Server().GetNet().StateOf(connection) == engine::ConnectionState::Connected && ++frames < 100) {
    for (int i = 0; i < 300; ++i, ++packet.PacketId) engine::Call(world, packet, engine::ToServer());
    bench->Frame();
  }
  // The counter reaches 100 only if the client was still connected at the end, so a smaller number
  // means that the server dropped it.
  EXPECT_LT(frames, 100u);
  transports[1]->Send(Message(700), nullptr);
  EXPECT_EQ(WaitFor(*server, 1).size(), 1u);
  // This message is cut into 589 packets, and a client has to accept that many from its server.
  server->Send(Message(300'000), nullptr);
  EXPECT_EQ(WaitFor(*transports[1], 1).size(), 1u) << "the limit doesn't hold for servers";
}

// Disconnects a client that asks faster than answers can be sent; other clients get their answers.
TEST_F(RpcTransportTest, AnswersDoNotFillTheServer) {
  Start({}, 2);
  const engine::Entity greedy = bench->ConnectionOf(*clients[0]), patient = bench->ConnectionOf(*clients[1]);
  const auto isConnected = [&](engine::Entity connection) {
    return bench->Server().GetNet().StateOf(connection) == engine::ConnectionState::Connected;
  };
  int frames = 0;
  while (isConnected(greedy) && ++frames < 200) {
    // Queues 200 answers per frame for one client, without waiting for any of them to be
    // delivered.
    for (int i = 0; i < 200; ++i) server->Send(Message(50), RpcConnectionId::Of(greedy));
    // One large message, sent once, must not count as greed: the patient client stays connected
    // and receives it whole.
    if (frames == 1) server->Send(Message(300'000), RpcConnectionId::Of(patient));
    bench->Frame();
  }
  EXPECT_LT(frames, 200);
  EXPECT_TRUE(isConnected(patient));
  EXPECT_EQ(WaitFor(*transports[1], 1).size(), 1u);
}

}  // namespace net
