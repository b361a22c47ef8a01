/*
 * Builds the error for a file that can't be used, and throws it for the first repository without a
 * data hash.
 */
#include "core/data/UnreadableFile.h"

#include <utility>

#include "core/data/LoadableRepository.h"
#include "engine/scope/Scope.h"

namespace core {

// The base is built first, so the message copies path before it is moved.
UnreadableFile::UnreadableFile(std::string path) : Error("Failed to load " + path), Path(std::move(path)) {}

void CheckDesignData(engine::Scope& services) {
  for (const ILoadableRepository* repository : services.GetAll<ILoadableRepository>())
    if (!repository->GetDataHash()) throw UnreadableFile("Repositories/" + std::string(repository->FilePath()));
}

}  // namespace core
