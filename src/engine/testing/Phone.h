#pragma once

#include "engine/platform/Platform.h"

namespace engine {

// As long as it exists, the program runs on an Android phone without a network.
class Phone : public IPlatform {
 public:
  Phone() { SetPlatform(this); }
  ~Phone() override { SetPlatform(nullptr); }

  PlatformKind Kind() const override { return PlatformKind::Android; }
  std::string OsDescription() const override { return {}; }
  std::string Language() const override { return {}; }
  NetworkReachability Reachability() const override { return NetworkReachability::None; }
  std::string DeviceId() override { return {}; }
  bool Open(const std::string&) override { return false; }
};

}  // namespace engine
