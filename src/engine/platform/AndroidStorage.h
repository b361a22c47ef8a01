#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What Android has for files that outlive the program, and asks the player about. Main thread.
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
  // Asks the player; each permission is answered by a call of its own, at any later time.
  virtual void Request(const std::vector<std::string>& permissions,
                       std::function<void(std::string_view permission, Answer answer)> onAnswer) = 0;
  // Those of this program, one for each storage volume.
  virtual std::vector<Directory> ExternalFilesDirs() const = 0;
};

}  // namespace engine
