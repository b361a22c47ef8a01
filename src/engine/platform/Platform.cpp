/*
 * Holds the pointer to the platform in use, an atomic that threads may read while another replaces
 * it, and checks addresses before that platform opens them.
 */
#include "engine/platform/Platform.h"

#include <atomic>

#include "engine/base/Event.h"
#include "engine/log/Log.h"
#include "engine/platform/LinuxPlatform.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Platform");

std::atomic<IPlatform*>& Current() {
  static std::atomic<IPlatform*> current = new LinuxPlatform();  // never destroyed
  return current;
}

}  // namespace

IPlatform& CurrentPlatform() {
  return *Current();
}

IPlatform* SetPlatform(IPlatform* platform) {
  // Has to come before the exchange: the first call remembers the machine's own platform here, so
  // that null can restore it later.
  static IPlatform* const ofThisMachine = Current();
  return Current().exchange(platform ? platform : ofThisMachine);
}

bool IsMobile() {
  return Platform() == PlatformKind::Android || Platform() == PlatformKind::IOs;
}

std::string_view AppVersion() {
  return DUSKHAUL_VERSION;
}

bool OpenAddress(const std::string& address) {
  // The schemes are compared with case. A null character is refused because it would end the
  // address early as a C string.
  const bool allowed =
      (address.starts_with("https://") || address.starts_with("market://")) && address.find('\0') == std::string::npos;
  if (allowed && CurrentPlatform().Open(address)) return true;
  kLog.Warn("Can't open the address '{Address}'", address);
  if (allowed) AddressNotOpened().Raise(address);
  return false;
}

Event<const std::string&>& AddressNotOpened() {
  static Event<const std::string&> event;
  return event;
}

}  // namespace engine
