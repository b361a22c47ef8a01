#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Android's external storage, which keeps files when the program is removed, and its permissions. Main thread only.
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
  // Asks the player for permissions. `onAnswer` is called separately for each permission, at any later time.
  virtual void Request(const std::vector<std::string>& permissions,
                       std::function<void(std::string_view permission, Answer answer)> onAnswer) = 0;
  // This program's external folders, one for each storage volume.
  virtual std::vector<Directory> ExternalFilesDirs() const = 0;
};

}  // namespace engine
