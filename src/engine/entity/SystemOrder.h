#pragma once

#include <vector>

namespace engine {

class System;

// Sorts the members of a group into the order in which they run; `added` is in the order of addition. Logs an error for
// systems that wait for each other; they still run.
std::vector<System*> SortSystems(const std::vector<System*>& added);

}  // namespace engine
