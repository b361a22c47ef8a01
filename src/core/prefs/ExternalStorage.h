#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/platform/AndroidStorage.h"
#include "engine/types/TypeInfo.h"

namespace core {

// The place of a player's file.
enum class DeviceStorageType : int32_t {
  Internal,
  External,       // kept by Android when the game is removed
  ExternalDenied  // the player has refused the access permanently
};
void Describe(engine::TypeBuilder<DeviceStorageType>& t);

// Files outside the game's own folder, if the platform and the player allow them.
class ExternalStorage {
 public:
  static constexpr std::string_view kReadPermission = "android.permission.READ_EXTERNAL_STORAGE";
  static constexpr std::string_view kWritePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

  // `android` is null on other platforms, where the storage is never accessible.
  explicit ExternalStorage(engine::IAndroidStorage* android = nullptr) : _android(android) {}

  bool IsAccessible() const;
  // The callback gets External when the player allows it; Internal at once on platforms without external storage.
  void RequestAccess(std::function<void(DeviceStorageType)> callback) const;

  // Nothing when the file is missing or not accessible.
  std::optional<std::string> Read(std::string_view fileName) const;
  // False, with a log entry, when the file can't be written.
  bool Write(std::string_view fileName, std::string_view text) const;

 private:
  const std::string& Directory() const;

  engine::IAndroidStorage* const _android;
  mutable std::string _directory;  // set at the first use
};

}  // namespace core
