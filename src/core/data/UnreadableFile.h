#pragma once

#include <string>

#include "engine/base/Error.h"

namespace engine {
class Scope;
}

namespace core {

// Thrown when a file of the game is missing or damaged.
class UnreadableFile final : public engine::Error {
 public:
  explicit UnreadableFile(std::string path);

  const std::string Path;  // relative to the content folder
};

// Call it after loading the design data: throws UnreadableFile when a repository that is in use has no data.
void CheckDesignData(engine::Scope& services);

}  // namespace core
