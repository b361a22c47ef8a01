/*
 * Converts addresses between text, the engine's own structs and the system's socket structs.
 * Address bytes are in network order on both sides and are copied unchanged, while ports go
 * through htons and ntohs. V4 addresses fill the first 4 of the 16 bytes and leave the others
 * zero.
 */
#include "engine/io/IpAddress.h"

#include <cstring>

#include <arpa/inet.h>
#include <netinet/in.h>

#include "engine/io/SocketAddress.h"

namespace engine {

namespace {

int FamilyOf(IpFamily family) {
  return family == IpFamily::V4 ? AF_INET : AF_INET6;
}

}  // namespace

IpAddress IpAddress::Loopback(IpFamily family) {
  return *Parse(family == IpFamily::V4 ? "127.0.0.1" : "::1");
}

// Tries V4, then V6, each with a fresh address: "::1" fails as V4 and succeeds as V6. The scope
// stays 0.
std::optional<IpAddress> IpAddress::Parse(const std::string& text) {
  for (IpFamily family : {IpFamily::V4, IpFamily::V6}) {
    IpAddress address{family};
    if (::inet_pton(FamilyOf(family), text.c_str(), address.bytes.data()) == 1) return address;
  }
  return std::nullopt;
}

std::string IpAddress::ToString() const {
  char text[INET6_ADDRSTRLEN] = "";
  return ::inet_ntop(FamilyOf(family), bytes.data(), text, sizeof(text));
}

std::string IpEndpoint::ToString() const {
  const std::string host = address.ToString();
  // The brackets keep the colons of a V6 address apart from the one before the port.
  return (address.family == IpFamily::V4 ? host : "[" + host + "]") + ":" + std::to_string(port);
}

SocketAddress::SocketAddress(const IpEndpoint& endpoint) {
  if (endpoint.address.family == IpFamily::V4) {
    auto& address = reinterpret_cast<sockaddr_in&>(storage);
    address.sin_family = AF_INET;
    address.sin_port = htons(endpoint.port);
    std::memcpy(&address.sin_addr, endpoint.address.bytes.data(), 4);
    // The size of the family's own struct, not of the whole storage.
    size = sizeof(address);
  } else {
    auto& address = reinterpret_cast<sockaddr_in6&>(storage);
    address.sin6_family = AF_INET6;
    address.sin6_port = htons(endpoint.port);
    std::memcpy(&address.sin6_addr, endpoint.address.bytes.data(), 16);
    address.sin6_scope_id = endpoint.address.scope;
    size = sizeof(address);
  }
}

IpEndpoint SocketAddress::Endpoint() const {
  IpEndpoint endpoint;
  if (storage.ss_family == AF_INET) {
    const auto& address = reinterpret_cast<const sockaddr_in&>(storage);
    endpoint.port = ntohs(address.sin_port);
    std::memcpy(endpoint.address.bytes.data(), &address.sin_addr, 4);
  } else {
    // A family other than AF_INET is read as V6, so an untouched storage gives an all-zero V6
    // endpoint with port 0.
    const auto& address = reinterpret_cast<const sockaddr_in6&>(storage);
    endpoint.port = ntohs(address.sin6_port);
    endpoint.address.family = IpFamily::V6;
    std::memcpy(endpoint.address.bytes.data(), &address.sin6_addr, 16);
    endpoint.address.scope = address.sin6_scope_id;
  }
  return endpoint;
}

}  // namespace engine
