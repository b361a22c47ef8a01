#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// The settings for all scenes, from "project.json" in the packaged folder.
struct Project {
  ENGINE_RECORD(Project)
  std::string firstScene;           // loaded before the first frame
  std::vector<std::string> layers;  // names by number, at most 32

  // Reads the file at the first call.
  static const Project& Get();
};

// The number of a layer; -1, with an error in the log, for an unknown name.
int FindLayer(std::string_view name);

}  // namespace engine
