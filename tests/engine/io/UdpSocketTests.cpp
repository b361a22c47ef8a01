/*
 * Exchanges datagrams with peers on this machine and looks up addresses. ReceiveFrom blocks up to
 * a number of milliseconds and tells data from silence by its result.
 */
#include <chrono>

#include "engine/io/Resolver.h"
#include "engine/io/UdpSocket.h"
#include "engine/testing/Await.h"
#include "engine/testing/LocalUdpPeer.h"

namespace engine {
namespace {

TEST(UdpSocket, GetsAnswersAndTellsSilence) {
  LocalUdpPeer echo;
  // Returning nothing makes this peer swallow what it gets.
  LocalUdpPeer silent([](std::span<const uint8_t>) { return std::nullopt; });
  const UdpSocket socket = UdpSocket::Open(IpFamily::V4).value();
  std::array<uint8_t, 8> buffer{};
  const std::array<uint8_t, 2> ping{'W', 7};

  ASSERT_TRUE(socket.SendTo(echo.Endpoint(), ping));
  const UdpSocket::Received answer = socket.ReceiveFrom(buffer, 5000);
  EXPECT_EQ(answer.result, UdpResult::Data);
  EXPECT_EQ(answer.sender, echo.Endpoint());
  EXPECT_EQ(answer.size, 2u);
  EXPECT_EQ(buffer[1], 7);

  // The echo was already taken out of the socket above, so nothing is left that could end this
  // wait early.
  ASSERT_TRUE(socket.SendTo(silent.Endpoint(), ping));
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(socket.ReceiveFrom(buffer, 200).result, UdpResult::Timeout);
  EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(200));
}

// Written addresses give exactly themselves, in both families; a name with a blank must throw.
TEST(Resolver, FindsAddresses) {
  EXPECT_EQ(Await(Resolver::Lookup("127.0.0.1")), std::vector{IpAddress::Loopback()});
  EXPECT_EQ(Await(Resolver::Lookup("::1")), std::vector{IpAddress::Loopback(IpFamily::V6)});
  EXPECT_THROW(Await(Resolver::Lookup("no host")), std::runtime_error);
}

}  // namespace
}  // namespace engine
