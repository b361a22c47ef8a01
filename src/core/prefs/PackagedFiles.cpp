/*
 * Loads a packaged text file and parses it as JSON into an object whose type is known only through
 * its ValueKind. Both kinds of failure end in a log entry and false, not in an exception for the
 * caller.
 */
#include "core/prefs/PackagedFiles.h"

#include <exception>
#include <optional>
#include <string>

#include "engine/files/Files.h"
#include "engine/log/Log.h"

namespace core {

bool detail::ReadJsonStreamingAsset(std::string_view path, const JsonAbstractionSerializer& serializer,
                                    const engine::ValueKind& kind, void* result) {
  static const engine::Logger kLog = engine::Logger::Get("FileUtils");
  const std::optional<std::string> text = engine::ReadText(engine::PackagedFolder(), path);
  if (!text) {
    kLog.Error("There is no streaming asset with name {AssetFileName}", path);
    return false;
  }
  // Parsing may stop with `result` partly filled. The template in the header therefore resets it
  // after a false.
  try {
    engine::ValueFromJson(*text, kind, result, serializer.Options());
    return true;
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Error during streaming asset deserailization from json file {AssetFileName}", path);
    return false;
  }
}

}  // namespace core
