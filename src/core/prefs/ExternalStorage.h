#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace core {

// Where a file of the player lies.
enum class DeviceStorageType : int32_t {
  Internal,
  External,       // what Android keeps when the game is removed
  ExternalDenied  // the player refused that for good
};
void Describe(engine::TypeBuilder<DeviceStorageType>& t);

// Android's side of it; other platforms have none.
class IAndroidStorage {
 public:
  enum class Answer : uint8_t { Granted, Denied, DeniedForGood };
  struct Directory {
    std::string Path;
    bool IsRemovable = false;
    bool IsEmulated = false;
  };

  virtual ~IAndroidStorage() = default;

  virtual bool IsGranted(std::string_view permission) const = 0;
  // Asks the player; each permission is answered by a call of its own, at any later time on the main thread.
  virtual void Request(const std::vector<std::string>& permissions,
                       std::function<void(std::string_view permission, Answer answer)> onAnswer) = 0;
  // Those of this game, one for each storage volume.
  virtual std::vector<Directory> ExternalFilesDirs() const = 0;
};

// Files outside the game's own folder, as far as the platform and the player allow it.
class ExternalStorage {
 public:
  static constexpr std::string_view kReadPermission = "android.permission.READ_EXTERNAL_STORAGE";
  static constexpr std::string_view kWritePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

  // Null where there is no such thing: it is never accessible then.
  explicit ExternalStorage(IAndroidStorage* android = nullptr) : _android(android) {}

  bool IsAccessible() const;
  // Answers External when the player allows it; Internal at once where there is nothing to ask for.
  void RequestAccess(std::function<void(DeviceStorageType)> callback) const;

  // Nothing when it is missing or not accessible.
  std::optional<std::string> Read(std::string_view fileName) const;
  // False when it can't be written, which is logged.
  bool Write(std::string_view fileName, std::string_view text) const;

 private:
  const std::string& Directory() const;

  IAndroidStorage* const _android;
  mutable std::string _directory;  // found on first use
};

}  // namespace core
