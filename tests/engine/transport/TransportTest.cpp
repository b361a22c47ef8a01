/*
 * Tests packet transports by joining a server and a client in one process and comparing the events
 * that reach both. A Pair owns the two ends, and its Run() moves time on and then polls both,
 * because events are only collected by polling. The usual order is to listen, connect, run until
 * the connection events are there, and then send or disconnect. CheckLink puts the local and the
 * UDP transport through the same exchange. Tests of timeouts move ENet's clock, and others use raw
 * ENet sockets and hosts to act as strangers.
 */
#include <thread>

#include <arpa/inet.h>
#include <enet/enet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/testing/ManualClock.h"
#include "engine/transport/LinkConditions.h"
#include "engine/transport/LocalTransport.h"
#include "engine/transport/UdpTransport.h"

namespace engine {
namespace {

// Writes the number with its lowest byte first, so 258 becomes 2, 1, 0, 0.
std::vector<uint8_t> Number(uint32_t n) {
  return {uint8_t(n), uint8_t(n >> 8), uint8_t(n >> 16), uint8_t(n >> 24)};
}

// Both ends of a link, with the events that arrived at each end.
struct Pair {
  std::unique_ptr<IPacketTransport> server, client;
  ManualClock* clock = nullptr;  // null: the link runs in real time
  std::vector<TransportEvent> atServer, atClient;

  // Advances the link by a number of frames. With a clock, a frame is 1/60 of a second and takes
  // no real time; without one, it is a real pause of a millisecond. Both ends are polled until
  // they have no more events, so a frame leaves nothing behind that was ready.
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) {
      if (clock)
        clock->Advance(Duration::FromSeconds(1 / 60.0));
      else
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      for (TransportEvent event; server->Poll(event);) atServer.push_back(event);
      for (TransportEvent event; client->Poll(event);) atClient.push_back(event);
    }
  }
};

// Takes the pair by value and so owns both transports until the check ends. The clock stays with
// the caller and must outlive the call.
void CheckLink(Pair pair, uint16_t port) {
  while (!pair.server->Listen(port)) ++port;  // other test processes may use the port
  const PeerId toServer = pair.client->Connect("127.0.0.1", port);
  ASSERT_NE(toServer, 0u);
  // Waits for at most 200 frames, so that a broken link fails the checks below instead of hanging
  // the test.
  for (int i = 0; i < 200 && (pair.atServer.empty() || pair.atClient.empty()); ++i) pair.Run(1);
  ASSERT_EQ(pair.atClient.size(), 1u);
  ASSERT_EQ(pair.atServer.size(), 1u);
  EXPECT_EQ(pair.atServer[0].kind, TransportEvent::Kind::Connected);
  const PeerId toClient = pair.atServer[0].peer;

  pair.client->Send(toServer, Number(7), Delivery::Reliable);
  // 5000 bytes are more than a usual network packet of 1500 bytes holds. The message must still
  // arrive as one event of full size, even though it is sent as unreliable.
  pair.server->Send(toClient, std::vector<uint8_t>(5000, 9), Delivery::Unreliable);
  for (int i = 0; i < 200 && (pair.atServer.size() < 2 || pair.atClient.size() < 2); ++i) pair.Run(1);
  ASSERT_EQ(pair.atServer.size(), 2u);
  ASSERT_EQ(pair.atClient.size(), 2u);
  EXPECT_EQ(pair.atServer[1].data, Number(7));
  EXPECT_EQ(pair.atClient[1].data.size(), 5000u);

  pair.server->Disconnect(toClient, DisconnectReason::Protocol);
  for (int i = 0; i < 200 && pair.atClient.size() < 3; ++i) pair.Run(1);
  ASSERT_EQ(pair.atClient.size(), 3u);
  EXPECT_EQ(pair.atClient[2].kind, TransportEvent::Kind::Disconnected);
  EXPECT_EQ(pair.atClient[2].reason, DisconnectReason::Protocol);
  EXPECT_EQ(pair.atServer.size(), 2u) << "the side that leaves gets no event";
}

TEST(Transport, LocalCarriesPacketsAndReasons) {
  ManualClock clock;
  CheckLink({std::make_unique<LocalTransport>(), std::make_unique<LocalTransport>(), &clock}, 7979);
}

TEST(Transport, UdpCarriesPacketsAndReasons) {
  CheckLink({std::make_unique<UdpTransport>(), std::make_unique<UdpTransport>()}, 47979);
}

TEST(Transport, SilenceEndsAConnectionAfter15Seconds) {
  Pair pair{std::make_unique<UdpTransport>(), std::make_unique<UdpTransport>()};
  uint16_t port = 48979;
  while (!pair.server->Listen(port)) ++port;
  pair.client->Connect("127.0.0.1", port);
  for (int i = 0; i < 200 && (pair.atServer.empty() || pair.atClient.empty()); ++i) pair.Run(1);
  ASSERT_EQ(pair.atServer.size(), 1u);

  // The client is polled no more. Moving the library's clock on replaces the real wait.
  TransportEvent event;
  int tenths = 0;
  // A poll without an event moves the clock on by 100 ms, so tenths counts tenths of a second and
  // 150 of them are the 15 seconds. The limit of 400 ends the loop after 40 simulated seconds if
  // no event comes.
  for (; tenths < 400 && !pair.server->Poll(event); ++tenths) enet_time_set(enet_time_get() + 100);
  EXPECT_EQ(event.kind, TransportEvent::Kind::Disconnected);
  EXPECT_EQ(event.reason, DisconnectReason::Timeout);
  EXPECT_NEAR(tenths, 150, 10);
}

// This machine's address in its network. Empty without one.
std::string AddressInNetwork() {
  const int probe = socket(AF_INET, SOCK_DGRAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(9), .sin_addr = {htonl(0xC0000201)}};
  // In getsockname, size goes in as the room in address and comes out as the length used. The call
  // overwrites the target in address with the socket's own end, which is the result.
  socklen_t size = sizeof(address);
  // Connecting this socket sends nothing, but chooses the address that packets would come from.
  const bool isKnown = connect(probe, reinterpret_cast<sockaddr*>(&address), size) == 0 &&
                       getsockname(probe, reinterpret_cast<sockaddr*>(&address), &size) == 0;
  close(probe);
  // inet_ntoa returns a static buffer that its next call overwrites, but the conversion to
  // std::string copies the text at once.
  return isKnown ? inet_ntoa(address.sin_addr) : "";
}

TEST(Transport, AProgramThatSleptLearnsAtOnceThatItsServerGaveItUp) {
  const std::string elsewhere = AddressInNetwork();
  // The same server is reached in two ways: by loopback, where it counts as being on this machine,
  // and by the network address, where it counts as a remote one. Without a network the second
  // round is skipped.
  for (const std::string& address : {std::string("127.0.0.1"), elsewhere}) {
    if (address.empty()) continue;
    Pair pair{std::make_unique<UdpTransport>(), std::make_unique<UdpTransport>()};
    uint16_t port = 50979;
    while (!pair.server->Listen(port)) ++port;
    pair.client->Connect(address, port);
    for (int i = 0; i < 200 && (pair.atServer.empty() || pair.atClient.empty()); ++i) pair.Run(1);
    ASSERT_EQ(pair.atClient.size(), 1u);

    // Twenty seconds exceed the limit of 15. The very next Poll must report the timeout for the
    // network address, while the loopback connection must live on without an event.
    enet_time_set(enet_time_get() + 20'000);
    TransportEvent event;
    EXPECT_EQ(pair.client->Poll(event), address == elsewhere) << "a server on this machine has slept, too";
    if (address == elsewhere) EXPECT_EQ(event.reason, DisconnectReason::Timeout);
  }
}

TEST(Transport, LastPacketsOfALeavingServerArrive) {
  Pair pair{std::make_unique<UdpTransport>(), std::make_unique<UdpTransport>()};
  uint16_t port = 51979;
  while (!pair.server->Listen(port)) ++port;
  pair.client->Connect("127.0.0.1", port);
  for (int i = 0; i < 200 && (pair.atServer.empty() || pair.atClient.empty()); ++i) pair.Run(1);
  ASSERT_EQ(pair.atServer.size(), 1u);
  pair.server->Send(pair.atServer[0].peer, Number(7), Delivery::Reliable);
  // The packet has to leave before the server is destroyed, as the client must receive it ahead of
  // the disconnection.
  pair.server->Flush();
  // From here on pair.Run() may not be used, since it would poll the missing server. The client is
  // polled directly instead.
  pair.server.reset();
  // The packets and the farewell both wait in the client's socket.
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  TransportEvent event;
  ASSERT_TRUE(pair.client->Poll(event));
  EXPECT_EQ(event.data, Number(7));
  ASSERT_TRUE(pair.client->Poll(event));
  EXPECT_EQ(event.kind, TransportEvent::Kind::Disconnected);
}

TEST(Transport, EmptyDatagramsDelayNoPackets) {
  Pair pair{std::make_unique<UdpTransport>(), std::make_unique<UdpTransport>()};
  uint16_t port = 49979;
  while (!pair.server->Listen(port)) ++port;
  const PeerId toServer = pair.client->Connect("127.0.0.1", port);
  for (int i = 0; i < 200 && pair.atClient.empty(); ++i) pair.Run(1);
  ASSERT_EQ(pair.atClient.size(), 1u);
  const ENetSocket stranger = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
  const ENetAddress target{ENET_HOST_TO_NET_32(INADDR_LOOPBACK), port};
  // A buffer of length zero makes ENet send a datagram without content.
  const ENetBuffer nothing{};
  constexpr uint32_t kFrames = 20;
  for (uint32_t i = 0; i < kFrames; ++i) {
    // Every packet has 100 empty datagrams ahead of it in the server's socket. If they used up the
    // server's reading for a frame, the packets would fall further behind with each of the 20
    // frames.
    for (int k = 0; k < 100; ++k) enet_socket_send(stranger, &target, &nothing, 1);
    pair.client->Send(toServer, Number(i), Delivery::Reliable);
    pair.client->Flush();
    pair.Run(1);
  }
  enet_socket_destroy(stranger);
  // With all 20 packets and the connection there would be 21 events, so asking for 20 lets one
  // packet be late.
  EXPECT_GE(pair.atServer.size(), kFrames)
      << "the connection event counts, too, and the last packet may still be underway";
}

TEST(Transport, OneAddressCannotTakeAllPlaces) {
  Pair pair{std::make_unique<UdpTransport>(), std::make_unique<UdpTransport>()};
  uint16_t port = 50979;
  while (!pair.server->Listen(port)) ++port;
  const ENetAddress target{ENET_HOST_TO_NET_32(INADDR_LOOPBACK), port};
  // The crowd sends from the second loopback address, so that the client, which comes from the
  // first, counts as somebody else.
  const ENetAddress elsewhere{ENET_HOST_TO_NET_32(INADDR_LOOPBACK + 1), ENET_PORT_ANY};
  ENetHost* crowd = enet_host_create(&elsewhere, 300, 2, 0, 0);
  ASSERT_TRUE(crowd);
  for (int i = 0; i < 300; ++i) enet_host_connect(crowd, &target, 2, 0);
  // The crowd's host must be serviced along with the pair, or its handshakes would not go on. Its
  // events are thrown away, as only the server's view matters.
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      for (ENetEvent event; enet_host_service(crowd, &event, 0) > 0;) {
      }
      pair.Run(1);
    }
  };
  run(100);
  // Of 300 attempts from one address, 16 get a place. The client must still be let in afterwards.
  EXPECT_EQ(pair.atServer.size(), 16u);
  pair.client->Connect("127.0.0.1", port);
  run(50);
  EXPECT_EQ(pair.atClient.size(), 1u);
  enet_host_destroy(crowd);
}

TEST(Transport, PortIsTakenOncePerScope) {
  // The number given to a LocalTransport is its scope. A port taken in scope 1 is refused there
  // but is still free in scope 2.
  LocalTransport first(1), second(1), other(2);
  EXPECT_TRUE(first.Listen(7979));
  EXPECT_FALSE(second.Listen(7979));
  EXPECT_TRUE(other.Listen(7979));
}

TEST(Transport, BadLinkLosesAndReordersOnlyUnreliablePackets) {
  ManualClock clock;
  // Only the client's end is wrapped in bad conditions, so the test looks at packets from client
  // to server.
  Pair pair{std::make_unique<LocalTransport>(),
            std::make_unique<ConditionedTransport>(
                std::make_unique<LocalTransport>(),
                LinkConditions{.delay = 0.05, .spread = 0.04, .loss = 0.1f, .duplicates = 0.1f, .seed = 3}),
            &clock};
  pair.server->Listen(1);
  const PeerId toServer = pair.client->Connect("", 1);
  pair.Run(2);
  // Drops the connection event, because the loop over atServer below reads data bytes from every
  // event that is left.
  pair.atServer.clear();
  for (uint32_t i = 0; i < 1000; ++i) {
    pair.client->Send(toServer, Number(i), Delivery::Reliable);
    pair.client->Send(toServer, Number(i), Delivery::Unreliable);
    pair.Run(1);
  }
  // 120 frames are two simulated seconds, far more than the delay and spread of less than a tenth
  // of a second, so late packets are in before the counting.
  pair.Run(120);

  std::vector<uint32_t> reliable, unreliable;
  for (const TransportEvent& event : pair.atServer) {
    // Two bytes are enough for numbers below 1000: 999 arrives as 231 and 3, and 231 + 3 * 256 is
    // 999.
    const uint32_t number = event.data[0] | event.data[1] << 8;
    (event.delivery == Delivery::Reliable ? reliable : unreliable).push_back(number);
  }
  ASSERT_EQ(reliable.size(), 1000u);
  EXPECT_TRUE(std::ranges::is_sorted(reliable));
  EXPECT_FALSE(std::ranges::is_sorted(unreliable));
  // The set drops duplicates and so counts the different numbers that arrived. A loss of 0.1
  // leaves about 900 of 1000, and the surplus in unreliable over this set shows the duplicates.
  const std::set<uint32_t> arrived(unreliable.begin(), unreliable.end());
  EXPECT_NEAR(static_cast<double>(arrived.size()), 905, 40);
  EXPECT_GT(unreliable.size(), arrived.size() + 50);
}

}  // namespace
}  // namespace engine
