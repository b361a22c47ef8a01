#pragma once

#include <cstdint>
#include <map>
#include <set>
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

// The numbers by which design data names objects of scenes, for each scene file.
using ObjectNumbers = std::map<std::string, std::set<int32_t>>;

// Gives the number of objects that the scripts of maps name, and that no scene of these maps has.
int CheckMapScripts(const std::string& folder, const ObjectNumbers& objects);
