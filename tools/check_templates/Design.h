#pragma once

#include <string>

// What the program would pass over in silence: each is told with its file and place. All types have to be registered.

// Reads the design data below "Repositories" as the program does. Members that no class has are errors.
struct MembersReport {
  int files = 0;
  int errors = 0;
};
MembersReport CheckMembers(const std::string& folder);

// Gives the number of ids and texts that are named somewhere, and that nothing has.
int CheckIds(const std::string& folder);
