/*
 * Answers the platform's questions on Linux from the system's own text files, environment
 * variables and programs. Apart from the device id nothing is remembered: each call reads its
 * sources again, and a file that can't be opened yields no lines, which leaves the default answer.
 * The device id is made on first use and then read from the key-values.
 */
#include "engine/platform/LinuxPlatform.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <thread>

#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Guid.h"
#include "engine/files/KeyValues.h"

namespace engine {

namespace {

constexpr unsigned kRouteIsUp = 1;  // RTF_UP

// Compares only the beginning, so "wwan0" and "ppp1" are Carrier; other names, such as "eth0", are
// Local.
NetworkReachability KindOfInterface(std::string_view name) {
  for (std::string_view carrier : {"wwan", "rmnet", "ccmni", "ppp"})
    if (name.starts_with(carrier)) return NetworkReachability::Carrier;
  return NetworkReachability::Local;
}

}  // namespace

std::string LinuxPlatform::OsDescription() const {
  std::string system = "Linux";
  std::ifstream release("/etc/os-release");
  constexpr std::string_view kName = "PRETTY_NAME=\"";
  for (std::string line; std::getline(release, line);)
    if (line.starts_with(kName)) system = line.substr(kName.size(), line.size() - kName.size() - 1);
  utsname kernel{};
  ::uname(&kernel);
  return system + " (" + kernel.sysname + " " + kernel.release + " " + kernel.machine + ")";
}

std::string LinuxPlatform::Language() const {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    std::string language(value);  // such as "de_AT.UTF-8"
    // Without a dot or an at sign the search gives npos, and the minimum keeps the whole text.
    // "de_AT.UTF-8" becomes "de_AT", then "de-AT"; "C.UTF-8" becomes "C" and thus empty.
    language.resize(std::min(language.size(), language.find_first_of(".@")));
    std::replace(language.begin(), language.end(), '_', '-');
    return language == "C" || language == "POSIX" ? "" : language;
  }
  return {};
}

NetworkReachability LinuxPlatform::Reachability() const {
  NetworkReachability best = NetworkReachability::None;
  const auto found = [&](const std::string& interface) {
    // Relies on the order None, Carrier, Local of the enum: with both kinds up, Local wins. The
    // loopback interface leads to no network.
    if (interface != "lo") best = std::max(best, KindOfInterface(interface));
  };
  // Each line below the heading has interface, destination, gateway, flags ...
  std::ifstream routes("/proc/net/route");
  std::string line, interface, destination, gateway;
  unsigned flags = 0;
  std::getline(routes, line);
  while (std::getline(routes, line))
    if (std::istringstream(line) >> interface >> destination >> gateway >> std::hex >> flags && flags & kRouteIsUp)
      found(interface);
  // Each line has the destination and its length first, flags and interface last. Every interface has a local route, so
  // only routes that lead everywhere count.
  std::ifstream routes6("/proc/net/ipv6_route");
  while (std::getline(routes6, line)) {
    std::istringstream fields(line);
    std::string length, skipped;
    fields >> destination >> length;
    for (int i = 0; i < 6; ++i) fields >> skipped;
    if (fields >> std::hex >> flags >> interface && length == "00" && flags & kRouteIsUp) found(interface);
  }
  return best;
}

std::string LinuxPlatform::DeviceId() {
  constexpr std::string_view kKey = "device-id";
  // Held from reading to saving; otherwise two first callers could each make an id, and one would
  // return an id that the other has replaced.
  std::lock_guard lock(_deviceIdMutex);
  KeyValues& values = KeyValues::Shared();
  std::string id = values.GetText(kKey);
  if (id.empty()) {
    id = Guid::New().ToString();
    values.Set(kKey, id);
    values.Save();
  }
  return id;
}

bool LinuxPlatform::Open(const std::string& address) {
  std::string program = "xdg-open", argument = address;
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t process = 0;
  // No shell takes part, so the address arrives as one argument whatever characters it has. True
  // only means that the program was started; its exit code isn't read.
  if (::posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
  std::thread([process] { ::waitpid(process, nullptr, 0); }).detach();  // xdg-open may run as long as the browser
  return true;
}

}  // namespace engine
