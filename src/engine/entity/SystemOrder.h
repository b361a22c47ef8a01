#pragma once

#include <vector>

namespace engine {

class System;

// The members of a group in the order in which they run; given in order of addition. Those that wait for each other are
// an Error in the log and run all the same.
std::vector<System*> SortSystems(const std::vector<System*>& added);

}  // namespace engine
