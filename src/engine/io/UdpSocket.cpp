/*
 * Wraps a datagram socket whose descriptor belongs to the object. Open binds it at once, and
 * ReceiveFrom waits with poll against a fixed deadline before it reads without blocking.
 */
#include "engine/io/UdpSocket.h"

#include <cerrno>
#include <chrono>

#include <poll.h>
#include <unistd.h>

#include "engine/io/SocketAddress.h"

namespace engine {

std::optional<UdpSocket> UdpSocket::Open(IpFamily family) {
  // Wrapped before the checks, so that the destructor closes the descriptor if bind fails.
  UdpSocket socket(::socket(family == IpFamily::V4 ? AF_INET : AF_INET6, SOCK_DGRAM | SOCK_CLOEXEC, 0), family);
  // Zero bytes and port 0 mean any local address and a port picked by the system.
  const SocketAddress any(IpEndpoint{{family}, 0});
  if (socket._socket < 0 || ::bind(socket._socket, any.Get(), any.size) != 0) return std::nullopt;
  return socket;
}

UdpSocket::~UdpSocket() {
  if (_socket >= 0) ::close(_socket);
}

uint16_t UdpSocket::Port() const {
  SocketAddress own;
  ::getsockname(_socket, own.Get(), &own.size);
  return own.Endpoint().port;
}

bool UdpSocket::SendTo(const IpEndpoint& endpoint, std::span<const uint8_t> bytes) const {
  const SocketAddress to(endpoint);
  const ssize_t sent = ::sendto(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL, to.Get(), to.size);
  return sent == static_cast<ssize_t>(bytes.size());
}

UdpSocket::Received UdpSocket::ReceiveFrom(std::span<uint8_t> buffer, int timeoutMs) const {
  // Real time, even when the program goes by another clock.
  using Clock = std::chrono::steady_clock;
  const auto end = Clock::now() + std::chrono::milliseconds(timeoutMs);
  while (true) {
    // Rounded up: 0.4 ms left becomes 1, where rounding down would give 0 and end the wait early.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
    if (left.count() <= 0) return {UdpResult::Timeout, 0, {}};
    pollfd waiting{_socket, POLLIN, 0};
    const int ready = ::poll(&waiting, 1, static_cast<int>(left.count()));
    if (ready < 0 && errno != EINTR) return {};
    if (ready <= 0) continue;
    SocketAddress from;
    const ssize_t size = ::recvfrom(_socket, buffer.data(), buffer.size(), MSG_DONTWAIT, from.Get(), &from.size);
    if (size >= 0) return {UdpResult::Data, static_cast<size_t>(size), from.Endpoint()};
    // Data announced by poll can be gone by now; then the loop waits for the remaining time.
    if (errno != EAGAIN && errno != EINTR) return {};
  }
}

}  // namespace engine
