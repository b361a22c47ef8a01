/*
 * Receives datagrams on a thread of its own and sends the handler's answer, or the same bytes,
 * back to the sender, until the destructor sets a flag and joins the thread.
 */
#include "engine/testing/LocalUdpPeer.h"

#include <array>
#include <utility>

namespace engine {

// The thread is the last member, so the handler, the socket and the flag exist before Run uses
// them.
LocalUdpPeer::LocalUdpPeer(Handler handler)
    : _handler(std::move(handler)), _socket(UdpSocket::Open(IpFamily::V4).value()), _thread([this] { Run(); }) {}

LocalUdpPeer::~LocalUdpPeer() {
  _isEnding = true;
  _thread.join();
}

void LocalUdpPeer::Run() {
  std::array<uint8_t, 2048> buffer;
  while (!_isEnding) {
    const UdpSocket::Received received = _socket.ReceiveFrom(buffer, 20);
    if (received.result != UdpResult::Data) continue;
    const std::span<const uint8_t> data = std::span(buffer).first(received.size);
    if (!_handler) {
      _socket.SendTo(received.sender, data);
    } else if (const auto answer = _handler(data)) {
      _socket.SendTo(received.sender, *answer);
    }
  }
}

}  // namespace engine
