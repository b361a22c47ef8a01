#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/platform/AndroidStorage.h"
#include "engine/types/TypeInfo.h"

namespace core {

// Where a file of the player lies.
enum class DeviceStorageType : int32_t {
  Internal,
  External,       // what Android keeps when the game is removed
  ExternalDenied  // the player refused that for good
};
void Describe(engine::TypeBuilder<DeviceStorageType>& t);

// Files outside the game's own folder, as far as the platform and the player allow it.
class ExternalStorage {
 public:
  static constexpr std::string_view kReadPermission = "android.permission.READ_EXTERNAL_STORAGE";
  static constexpr std::string_view kWritePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

  // Null where there is no such thing: it is never accessible then.
  explicit ExternalStorage(engine::IAndroidStorage* android = nullptr) : _android(android) {}

  bool IsAccessible() const;
  // Answers External when the player allows it; Internal at once where there is nothing to ask for.
  void RequestAccess(std::function<void(DeviceStorageType)> callback) const;

  // Nothing when it is missing or not accessible.
  std::optional<std::string> Read(std::string_view fileName) const;
  // False when it can't be written, which is logged.
  bool Write(std::string_view fileName, std::string_view text) const;

 private:
  const std::string& Directory() const;

  engine::IAndroidStorage* const _android;
  mutable std::string _directory;  // found on first use
};

}  // namespace core
