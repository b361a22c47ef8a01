#pragma once

#include <string>
#include <vector>

#include "engine/io/IpAddress.h"
#include "engine/tasks/Task.h"

namespace engine {

class Resolver {
 public:
  // All addresses of a host in the system's order, none when it has none. Fails with std::runtime_error when the name
  // can't be looked up. Runs on a thread of its own, for nothing can hurry it.
  static Task<std::vector<IpAddress>> Lookup(std::string host);
};

}  // namespace engine
