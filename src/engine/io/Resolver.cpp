/*
 * Wraps the blocking getaddrinfo in a task: each lookup gets its own detached thread, which
 * completes the task with the addresses or with the exception.
 */
#include "engine/io/Resolver.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <thread>
#include <utility>

#include <netdb.h>

#include "engine/io/SocketAddress.h"

namespace engine {

namespace {

std::vector<IpAddress> LookUpNow(const std::string& host) {
  addrinfo hints{};
  hints.ai_socktype = SOCK_DGRAM;  // else each address comes once for every kind of socket
  addrinfo* found = nullptr;
  const int error = ::getaddrinfo(host.c_str(), nullptr, &hints, &found);
  // A known host without addresses gives an empty list rather than an error.
  if (error == EAI_NODATA) return {};
  if (error) throw std::runtime_error("Can't resolve " + host + ": " + ::gai_strerror(error));
  // Frees the list on each way out, including an exception from the vector.
  const std::unique_ptr<addrinfo, decltype(&::freeaddrinfo)> list(found, &::freeaddrinfo);
  std::vector<IpAddress> addresses;
  for (const addrinfo* info = found; info; info = info->ai_next) {
    if (info->ai_family != AF_INET && info->ai_family != AF_INET6) continue;
    SocketAddress address;
    std::copy_n(reinterpret_cast<const char*>(info->ai_addr), info->ai_addrlen, reinterpret_cast<char*>(address.Get()));
    addresses.push_back(address.Endpoint().address);
  }
  return addresses;
}

}  // namespace

Task<std::vector<IpAddress>> Resolver::Lookup(std::string host) {
  TaskSource<std::vector<IpAddress>> source;
  // The lambda owns the host and a copy of the source, as Lookup can return before the thread is
  // done.
  std::thread([source, host = std::move(host)]() mutable {
    try {
      source.TrySet(LookUpNow(host));
    } catch (...) {
      source.TryFail(std::current_exception());
    }
  }).detach();
  return source.GetTask();
}

}  // namespace engine
