/*
 * Creates a uniquely named folder and makes it the persistent folder until the object is
 * destroyed.
 */
#include "engine/testing/TemporaryFolder.h"

#include <filesystem>

#include "engine/base/Error.h"
#include "engine/files/Files.h"

namespace engine {

TemporaryFolder::TemporaryFolder() : _path((std::filesystem::temp_directory_path() / "duskhaul-XXXXXX").string()) {
  // Replaces the six X's within `_path` itself, so the path is final only after this call.
  if (!::mkdtemp(_path.data())) throw InvalidOperation("No temporary folder");
  SetPersistentFolder(_path);
}

TemporaryFolder::~TemporaryFolder() {
  SetPersistentFolder({});
  // With an error code remove_all doesn't report failures by throwing, which would end the program
  // in a destructor.
  std::error_code ignored;
  std::filesystem::remove_all(_path, ignored);
}

}  // namespace engine
