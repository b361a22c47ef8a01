#pragma once

#include <string>
#include <vector>

#include "engine/io/IpAddress.h"
#include "engine/tasks/Task.h"

namespace engine {

class Resolver {
 public:
  // All addresses of a host, in the system's order; empty when it has none. Fails with std::runtime_error when the name
  // can't be looked up. Runs on a separate thread, because a lookup can't be cancelled.
  static Task<std::vector<IpAddress>> Lookup(std::string host);
};

}  // namespace engine
