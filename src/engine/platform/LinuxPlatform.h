#pragma once

#include <mutex>

#include "engine/platform/Platform.h"

namespace engine {

class LinuxPlatform final : public IPlatform {
 public:
  PlatformKind Kind() const override { return PlatformKind::Linux; }
  std::string OsDescription() const override;
  std::string Language() const override;
  NetworkReachability Reachability() const override;
  // A random id made once and kept among the key-values: the machine's own id would tell who the player is.
  std::string DeviceId() override;
  bool Open(const std::string& address) override;

 private:
  std::mutex _deviceIdMutex;
};

}  // namespace engine
