#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <thread>
#include <vector>

#include "engine/io/UdpSocket.h"

namespace engine {

// Responds to datagrams on this machine, as long as the object exists.
class LocalUdpPeer {
 public:
  // Called on the peer's thread for each datagram. Returns the response, or nothing to send none.
  using Handler = std::function<std::optional<std::vector<uint8_t>>(std::span<const uint8_t>)>;

  // Without a handler, each datagram is sent back.
  explicit LocalUdpPeer(Handler handler = {});
  ~LocalUdpPeer();

  IpEndpoint Endpoint() const { return {IpAddress::Loopback(), _socket.Port()}; }

 private:
  void Run();

  const Handler _handler;
  const UdpSocket _socket;
  std::atomic<bool> _isEnding{false};
  std::thread _thread;
};

}  // namespace engine
