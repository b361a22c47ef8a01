#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// What "project.json" of the packaged folder says about all scenes.
struct Project {
  ENGINE_RECORD(Project)
  std::string firstScene;           // loaded before the first frame
  std::vector<std::string> layers;  // names by number, at most 32

  // Read once.
  static const Project& Get();
};

// The number of a layer; -1 and an Error when there is none of that name.
int FindLayer(std::string_view name);

}  // namespace engine
