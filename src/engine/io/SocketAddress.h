#pragma once

#include <sys/socket.h>

#include "engine/io/IpAddress.h"

namespace engine {

// An endpoint in the format of the system's socket functions.
struct SocketAddress {
  sockaddr_storage storage{};
  socklen_t size = sizeof(sockaddr_storage);

  SocketAddress() = default;
  explicit SocketAddress(const IpEndpoint& endpoint);

  IpEndpoint Endpoint() const;
  sockaddr* Get() { return reinterpret_cast<sockaddr*>(&storage); }
  const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&storage); }
};

}  // namespace engine
