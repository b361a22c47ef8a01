#pragma once

#include <cstdint>
#include <string>

namespace net {

struct ServerAddress {
  std::string IpAddress;
  uint16_t Port = 0;

  std::string ToString() const { return IpAddress + ":" + std::to_string(Port); }
};

}  // namespace net
