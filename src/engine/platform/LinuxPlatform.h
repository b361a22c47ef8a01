#pragma once

#include <mutex>

#include "engine/platform/Platform.h"

namespace engine {

class LinuxPlatform : public IPlatform {
 public:
  PlatformKind Kind() const override { return PlatformKind::Linux; }
  std::string OsDescription() const override;
  std::string Language() const override;
  NetworkReachability Reachability() const override;
  // Makes a random id once and stores it in the key-values, because the machine's own id would identify the player.
  std::string DeviceId() override;
  bool Open(const std::string& address) override;

 private:
  std::mutex _deviceIdMutex;
};

}  // namespace engine
