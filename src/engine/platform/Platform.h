#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// The device and the operating system. Usable on any thread.
namespace engine {

template <class... Args>
class Event;
class IAndroidStorage;

enum class PlatformKind : uint8_t { Unknown, Android, Windows, Linux, MacOs, IOs };

// How the device reaches the network: through the carrier, or through a local network such as Wi-Fi or a cable.
enum class NetworkReachability : uint8_t { None, Carrier, Local };

class IPlatform {
 public:
  virtual ~IPlatform() = default;

  virtual PlatformKind Kind() const = 0;
  virtual std::string OsDescription() const = 0;
  // The system's language: "de-AT" or "de"; empty when unknown.
  virtual std::string Language() const = 0;
  // Only checks whether a network interface is up and has a route; sends nothing.
  virtual NetworkReachability Reachability() const = 0;
  // A constant id of this device without personal data. The first login id is derived from it: treat it as a secret.
  virtual std::string DeviceId() = 0;
  // Opens an address, which has to be checked before, with the system's program for it.
  virtual bool Open(const std::string& address) = 0;
  // Null on other systems. The object exists as long as the process.
  virtual IAndroidStorage* AndroidStorage() { return nullptr; }
};

// The platform of this machine, unless a test has replaced it. Null restores it; SetPlatform returns the previous one.
IPlatform& CurrentPlatform();
IPlatform* SetPlatform(IPlatform* platform);

inline PlatformKind Platform() {
  return CurrentPlatform().Kind();
}
bool IsMobile();
// Whether the program runs inside a content editor. Always false, because there is no editor.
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

// Opens a web page, or the game's page in the store, outside the game. Only allows https and the store's scheme; false,
// with a warning, when the address is refused or can't be opened.
bool OpenAddress(const std::string& address);
// Raised by OpenAddress, on its thread, with each allowed address that the system can't open.
Event<const std::string&>& AddressNotOpened();

}  // namespace engine
