#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <utility>

#include "engine/io/IpAddress.h"

namespace engine {

enum class UdpResult : uint8_t { Data, Timeout, Error };

// Sends and receives single datagrams, for pings. Receiving blocks: only use it on workers. (Battles use transport/.)
class UdpSocket {
 public:
  struct Received {
    UdpResult result = UdpResult::Error;
    size_t size = 0;  // of the data in the buffer; the rest of a longer datagram is dropped
    IpEndpoint sender;
  };

  // Opens a free port. Nothing when the system doesn't support that. Only addresses of that family can be used.
  static std::optional<UdpSocket> Open(IpFamily family);

  UdpSocket(UdpSocket&& other) noexcept : _socket(std::exchange(other._socket, -1)), _family(other._family) {}
  UdpSocket& operator=(UdpSocket&& other) noexcept {
    std::swap(_socket, other._socket);
    std::swap(_family, other._family);
    return *this;
  }
  ~UdpSocket();

  uint16_t Port() const;
  bool SendTo(const IpEndpoint& endpoint, std::span<const uint8_t> bytes) const;
  // Waits for a datagram from any sender.
  Received ReceiveFrom(std::span<uint8_t> buffer, int timeoutMs) const;

 private:
  UdpSocket(int socket, IpFamily family) : _socket(socket), _family(family) {}

  int _socket;
  IpFamily _family;
};

}  // namespace engine
