#include "core/prefs/ExternalStorage.h"

#include <memory>
#include <utility>

#include "engine/files/Files.h"
#include "engine/types/TypeBuilder.h"

namespace core {

using engine::IAndroidStorage;

void Describe(engine::TypeBuilder<DeviceStorageType>& t) {
  using Type = DeviceStorageType;
  t.Value("Internal", Type::Internal).Value("External", Type::External).Value("ExternalDenied", Type::ExternalDenied);
}

bool ExternalStorage::IsAccessible() const {
  return _android && _android->IsGranted(kReadPermission) && _android->IsGranted(kWritePermission);
}

void ExternalStorage::RequestAccess(std::function<void(DeviceStorageType)> callback) const {
  if (!_android) return callback(DeviceStorageType::Internal);
  struct Answers {
    size_t count = 0;
    bool isReadGranted = false, isWriteGranted = false, isDeniedForGood = false;
  };
  const std::vector<std::string> permissions{std::string(kReadPermission), std::string(kWritePermission)};
  _android->Request(permissions,
                    [callback = std::move(callback), answers = std::make_shared<Answers>(),
                     expected = permissions.size()](std::string_view permission, IAndroidStorage::Answer answer) {
                      if (answer == IAndroidStorage::Answer::DeniedForGood) answers->isDeniedForGood = true;
                      if (answer == IAndroidStorage::Answer::Granted) {
                        if (permission == kReadPermission) answers->isReadGranted = true;
                        if (permission == kWritePermission) answers->isWriteGranted = true;
                      }
                      if (++answers->count != expected) return;
                      callback(answers->isDeniedForGood                            ? DeviceStorageType::ExternalDenied
                               : answers->isReadGranted && answers->isWriteGranted ? DeviceStorageType::External
                                                                                   : DeviceStorageType::Internal);
                    });
}

std::optional<std::string> ExternalStorage::Read(std::string_view fileName) const {
  if (!IsAccessible() || Directory().empty()) return std::nullopt;
  return engine::ReadText(Directory(), fileName);
}

bool ExternalStorage::Write(std::string_view fileName, std::string_view text) const {
  return IsAccessible() && !Directory().empty() && engine::ReplaceFileIn(Directory(), fileName, engine::BytesOf(text));
}

// Returns the directory on a memory card, or without a card the one in the device's own memory.
const std::string& ExternalStorage::Directory() const {
  if (!_directory.empty()) return _directory;
  std::string card, emulated;
  for (const IAndroidStorage::Directory& directory : _android->ExternalFilesDirs()) {
    if (directory.IsEmulated) {
      emulated = directory.Path;
    } else if (directory.IsRemovable) {
      card = directory.Path;
    }
  }
  const std::string& found = card.empty() ? emulated : card;
  if (!found.empty()) _directory = found + "/" + std::string(engine::kAppIdentifier);
  return _directory;
}

}  // namespace core
