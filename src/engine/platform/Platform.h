#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// The device and system that the program runs on. Any thread.
namespace engine {

class IAndroidStorage;

enum class PlatformKind : uint8_t { Unknown, Android, Windows, Linux, MacOs, IOs };

// How the device reaches the network: over the carrier's, or over one nearby such as Wi-Fi or a cable.
enum class NetworkReachability : uint8_t { None, Carrier, Local };

class IPlatform {
 public:
  virtual ~IPlatform() = default;

  virtual PlatformKind Kind() const = 0;
  virtual std::string OsDescription() const = 0;
  // That of the system's texts: "de-AT", or "de"; empty when it has none.
  virtual std::string Language() const = 0;
  // Looks only whether an interface is up and has a route; sends nothing.
  virtual NetworkReachability Reachability() const = 0;
  // Stays the same on this device, and tells nothing about it. The first login id is made of it: treat it as a secret.
  virtual std::string DeviceId() = 0;
  // Hands an address, already checked, to the system's program for it.
  virtual bool Open(const std::string& address) = 0;
  // Null where there is no such thing. It lasts as long as the process.
  virtual IAndroidStorage* AndroidStorage() { return nullptr; }
};

// That of this machine, unless a test put another in its place. Null puts this machine's back; returns the one before.
IPlatform& CurrentPlatform();
IPlatform* SetPlatform(IPlatform* platform);

inline PlatformKind Platform() {
  return CurrentPlatform().Kind();
}
bool IsMobile();
// Whether the program runs inside a content editor. There is none.
constexpr bool IsEditor() {
  return false;
}
inline std::string OsDescription() {
  return CurrentPlatform().OsDescription();
}
inline std::string SystemLanguage() {
  return CurrentPlatform().Language();
}
inline NetworkReachability Reachability() {
  return CurrentPlatform().Reachability();
}
inline std::string DeviceId() {
  return CurrentPlatform().DeviceId();
}

std::string_view AppVersion();
std::string_view AppIdentifier();

// Opens a web page, or the store's page of the game, outside the game. Only https and the store's scheme are allowed;
// false, with a warning, when the address is refused or nothing can open it.
bool OpenAddress(const std::string& address);

}  // namespace engine
