#include "engine/files/Files.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <system_error>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

const Logger _log = Logger::Get("Files");

struct Folders {
  std::mutex mutex;
  std::string persistent;
  std::string packaged;

  static Folders& Get() {
    static Folders& folders = *new Folders();  // never destroyed: the last saves come late
    return folders;
  }
};

std::string UsualPersistentFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  const fs::path base = data && *data ? fs::path(data) : fs::path(home && *home ? home : "/tmp") / ".local/share";
  return base / kAppIdentifier;
}

std::string UsualPackagedFolder() {
  std::error_code ignored;
  const fs::path program = fs::read_symlink("/proc/self/exe", ignored).parent_path();
  for (fs::path at = program; at.has_relative_path(); at = at.parent_path())
    if (fs::is_directory(at / "content", ignored)) return at / "content";
  return program / "content";
}

// Makes a folder and those above it, for this user only.
bool MakeFolder(const fs::path& folder) {
  std::error_code ignored;
  if (fs::is_directory(folder, ignored)) return true;
  if (folder.has_relative_path()) MakeFolder(folder.parent_path());
  return ::mkdir(folder.c_str(), 0700) == 0 || errno == EEXIST;
}

std::optional<std::string> PathOf(const std::string& folder, std::string_view name) {
  bool good = !name.empty() && name.front() != '/' && name.find('\\') == name.npos && name.find('\0') == name.npos;
  for (const fs::path& part : fs::path(name)) good = good && part != "..";
  if (good) return folder + "/" + std::string(name);
  _log.Error("Refused file name {Name}", name);
  return std::nullopt;
}

class FileHandle {
 public:
  explicit FileHandle(int handle) : _handle(handle) {}
  FileHandle(const FileHandle&) = delete;
  FileHandle& operator=(const FileHandle&) = delete;
  ~FileHandle() {
    if (_handle >= 0) ::close(_handle);
  }

  explicit operator bool() const { return _handle >= 0; }
  int operator*() const { return _handle; }

 private:
  int _handle;
};

bool WriteNew(const std::string& path, std::span<const uint8_t> bytes) {
  FileHandle file(::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
  if (!file) return false;
  while (!bytes.empty()) {
    const ssize_t written = ::write(*file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes = bytes.subspan(static_cast<size_t>(written));
  }
  return ::fsync(*file) == 0;
}

bool Replace(const std::string& path, std::span<const uint8_t> bytes, bool keepPrevious) {
  const fs::path folder = fs::path(path).parent_path();
  if (!MakeFolder(folder)) return false;
  FileHandle held(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  // One writer at a time, other processes included: all use the same temporary file, so that none is left behind.
  if (!held || ::flock(*held, LOCK_EX) != 0) return false;
  const std::string next = path + ".tmp", previous = path + ".prev";
  if (!WriteNew(next, bytes)) return false;
  if (keepPrevious) {
    ::unlink(previous.c_str());
    if (::link(path.c_str(), previous.c_str()) != 0 && errno != ENOENT) return false;
  }
  return ::rename(next.c_str(), path.c_str()) == 0 && ::fsync(*held) == 0;
}

template <class Content>
std::optional<Content> Read(const std::string& folder, std::string_view name) {
  std::unique_ptr<std::istream> file = OpenRead(folder, name);
  if (!file) return std::nullopt;
  file->seekg(0, std::ios::end);
  Content content(static_cast<size_t>(std::max<std::streamoff>(file->tellg(), 0)), {});
  file->seekg(0);
  file->read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()));
  content.resize(static_cast<size_t>(file->gcount()));
  return content;
}

}  // namespace

std::string PersistentFolder() {
  Folders& folders = Folders::Get();
  std::lock_guard lock(folders.mutex);
  if (folders.persistent.empty()) folders.persistent = UsualPersistentFolder();
  if (!MakeFolder(folders.persistent)) _log.Error("Can't make the folder {Folder}", folders.persistent);
  return folders.persistent;
}

std::string PackagedFolder() {
  Folders& folders = Folders::Get();
  std::lock_guard lock(folders.mutex);
  if (folders.packaged.empty()) folders.packaged = UsualPackagedFolder();
  return folders.packaged;
}

void SetPersistentFolder(std::string path) {
  std::lock_guard lock(Folders::Get().mutex);
  Folders::Get().persistent = path.empty() ? path : fs::absolute(path).string();
}

void SetPackagedFolder(std::string path) {
  std::lock_guard lock(Folders::Get().mutex);
  Folders::Get().packaged = path.empty() ? path : fs::absolute(path).string();
}

std::unique_ptr<std::istream> OpenRead(const std::string& folder, std::string_view name) {
  const std::optional<std::string> path = PathOf(folder, name);
  std::error_code ignored;
  if (!path || !fs::is_regular_file(*path, ignored)) return nullptr;
  auto file = std::make_unique<std::ifstream>(*path, std::ios::binary);
  if (*file) return file;
  _log.Error("Can't read {File}: {Reason}", *path, std::strerror(errno));
  return nullptr;
}

std::optional<std::string> ReadText(const std::string& folder, std::string_view name) {
  return Read<std::string>(folder, name);
}

std::optional<std::vector<uint8_t>> ReadBytes(const std::string& folder, std::string_view name) {
  return Read<std::vector<uint8_t>>(folder, name);
}

bool ReplaceFile(std::string_view name, std::span<const uint8_t> bytes, bool keepPrevious) {
  const std::optional<std::string> path = PathOf(PersistentFolder(), name);
  if (!path) return false;
  if (Replace(*path, bytes, keepPrevious)) return true;
  _log.Error("Can't write {File}: {Reason}", *path, std::strerror(errno));
  return false;
}

std::optional<std::string> ReadPrevious(std::string_view name) {
  return ReadText(PersistentFolder(), std::string(name) + ".prev");
}

}  // namespace engine
