#pragma once

#include <string>

#include "engine/base/Error.h"

namespace engine {
class Scope;
}

namespace core {

// A file that came with the game is missing or damaged.
class UnreadableFile final : public engine::Error {
 public:
  explicit UnreadableFile(std::string path);

  const std::string Path;  // below the folder of the content
};

// After the design data was loaded: throws UnreadableFile when there is none from a file that somebody reads.
void CheckDesignData(engine::Scope& services);

}  // namespace core
