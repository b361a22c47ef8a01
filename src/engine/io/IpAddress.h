/*
 * Value types for V4 and V6 addresses and for endpoints, which add a port. Both families share one
 * 16-byte array, and `family` tells how much of it counts.
 */
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace engine {

enum class IpFamily : uint8_t { V4, V6 };

struct IpAddress {
  IpFamily family = IpFamily::V4;
  std::array<uint8_t, 16> bytes{};  // the first 4 for V4
  uint32_t scope = 0;               // the interface of a link-local V6 address

  static IpAddress Loopback(IpFamily family = IpFamily::V4);
  // "127.0.0.1" or "::1".
  static std::optional<IpAddress> Parse(const std::string& text);
  std::string ToString() const;

  // Compares all 16 bytes, so the unused ones of a V4 address must stay zero.
  friend bool operator==(const IpAddress&, const IpAddress&) = default;
};

struct IpEndpoint {
  IpAddress address;
  uint16_t port = 0;

  std::string ToString() const;  // "127.0.0.1:80", "[::1]:80"

  friend bool operator==(const IpEndpoint&, const IpEndpoint&) = default;
};

}  // namespace engine
