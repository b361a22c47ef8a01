#pragma once

#include <string>

namespace engine {

// An empty folder that is deleted with this object. Meanwhile it is the program's persistent folder.
class TemporaryFolder {
 public:
  TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;
  ~TemporaryFolder();

  const std::string& Path() const { return _path; }

 private:
  std::string _path;
};

}  // namespace engine
