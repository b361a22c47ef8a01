/*
 * Finds the persistent and the packaged folder, turns names into checked paths, and reads or
 * replaces whole files there. A replacement writes a temporary file, flushes it and renames it
 * over the target while FolderLock holds the folder. FileWriter takes the same last steps for
 * content that arrives in pieces, with a locked part file of its own. The folder paths are shared
 * state behind one mutex.
 */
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

const Logger kLog = Logger::Get("Files");

// The mutex guards both paths. An empty path makes the getters fill in the default.
struct Folders {
  std::mutex mutex;
  std::string persistent;
  std::string packaged;

  static Folders& Get() {
    static Folders& folders = *new Folders();  // never destroyed: the last saves come late
    return folders;
  }
};

// An empty variable counts as unset. With only HOME=/home/u this gives
// /home/u/.local/share/com.duskhaul.game.
std::string UsualPersistentFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  const fs::path base = data && *data ? fs::path(data) : fs::path(home && *home ? home : "/tmp") / ".local/share";
  return base / kAppIdentifier;
}

// Climbs from the folder of the running program, whatever the working directory is: for
// /opt/game/bin/app it tries /opt/game/bin/content, then /opt/game/content, and so on below the
// root. If none exists, the result is the path beside the program.
std::string UsualPackagedFolder() {
  std::error_code ignored;
  const fs::path program = fs::read_symlink("/proc/self/exe", ignored).parent_path();
  for (fs::path at = program; at.has_relative_path(); at = at.parent_path())
    if (fs::is_directory(at / "content", ignored)) return at / "content";
  return program / "content";
}

// Makes a folder and its missing parents, for this user only.
bool MakeFolder(const fs::path& folder) {
  std::error_code ignored;
  if (fs::is_directory(folder, ignored)) return true;
  if (folder.has_relative_path()) MakeFolder(folder.parent_path());
  // Another thread or process may make the folder after the check above, so EEXIST counts as
  // success.
  return ::mkdir(folder.c_str(), 0700) == 0 || errno == EEXIST;
}

// Parts are compared whole, so "a..b" passes while "saves/../x" is refused. A NUL would cut the
// path short in system calls, which take C strings.
std::optional<std::string> PathOf(const std::string& folder, std::string_view name) {
  bool good = !name.empty() && name.front() != '/' && name.find('\\') == name.npos && name.find('\0') == name.npos;
  for (const fs::path& part : fs::path(name)) good = good && part != "..";
  if (good) return folder + "/" + std::string(name);
  kLog.Error("Refused file name {Name}", name);
  return std::nullopt;
}

// Owns a descriptor; closing it also gives up a flock held through it. A negative handle stands
// for a failed open.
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

// One call may write only a part: after 4 of 10 bytes, the loop goes on with the other 6. A result
// of 0 counts as failure, so that the loop can't spin without progress.
bool WriteAll(int file, std::span<const uint8_t> bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes = bytes.subspan(static_cast<size_t>(written));
  }
  return true;
}

// Locks a file's folder while a file is put in place there, against other threads and processes.
class FolderLock {
 public:
  // The folder must exist by now. Each lock opens it anew, because flock belongs to the open file:
  // a shared descriptor wouldn't keep threads of one process apart.
  explicit FolderLock(const std::string& path)
      : _folder(::open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {}

  bool Take() { return _folder && ::flock(*_folder, LOCK_EX) == 0; }

  // Puts a complete file in the place of the one at the path.
  bool Rename(const std::string& complete, const std::string& path) {
    // The rename swaps the file in one step; the fsync of the folder then makes the new name last
    // through a power failure.
    return ::rename(complete.c_str(), path.c_str()) == 0 && ::fsync(*_folder) == 0;
  }

 private:
  FileHandle _folder;
};

bool Replace(const std::string& path, std::span<const uint8_t> bytes, bool keepPrevious) {
  if (!MakeFolder(fs::path(path).parent_path())) return false;
  FolderLock lock(path);
  if (!lock.Take()) return false;
  // All writers use the same temporary file, under the lock, so that none is left behind.
  const std::string next = path + ".tmp", previous = path + ".prev";
  FileHandle file(::open(next.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
  // The data must be on disk before the rename, or a power failure could leave incomplete content
  // under the final name.
  if (!file || !WriteAll(*file, bytes) || ::fsync(*file) != 0) return false;
  // A hard link keeps the old content under a second name without a copy, and the path itself
  // stays in place. link fails if the new name exists, hence the unlink. ENOENT means that there
  // is no old file yet, as on the first save.
  if (keepPrevious) {
    ::unlink(previous.c_str());
    if (::link(path.c_str(), previous.c_str()) != 0 && errno != ENOENT) return false;
  }
  return lock.Rename(next, path);
}

// Reads errno, so call it right after the failure. The constant false lets callers chain it with
// ||.
bool LogCantWrite(const std::string& path) {
  kLog.Error("Can't write {File}: {Reason}", path, std::strerror(errno));
  return false;
}

template <class Content>
std::optional<Content> Read(const std::string& folder, std::string_view name) {
  std::unique_ptr<std::istream> file = OpenRead(folder, name);
  if (!file) return std::nullopt;
  file->seekg(0, std::ios::end);
  Content content(static_cast<size_t>(std::max<std::streamoff>(file->tellg(), 0)), {});
  file->seekg(0);
  file->read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()));
  // Drops the unread rest if the file became shorter after it was measured.
  content.resize(static_cast<size_t>(file->gcount()));
  return content;
}

}  // namespace

// Checks the folder at each call, so one that was deleted meanwhile is made again.
std::string PersistentFolder() {
  Folders& folders = Folders::Get();
  std::lock_guard lock(folders.mutex);
  if (folders.persistent.empty()) folders.persistent = UsualPersistentFolder();
  if (!MakeFolder(folders.persistent)) kLog.Error("Can't make the folder {Folder}", folders.persistent);
  return folders.persistent;
}

std::string PackagedFolder() {
  Folders& folders = Folders::Get();
  std::lock_guard lock(folders.mutex);
  if (folders.packaged.empty()) folders.packaged = UsualPackagedFolder();
  return folders.packaged;
}

// A relative path is resolved now, so that a later change of the working directory doesn't move
// the folder.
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
  // Missing files end here without a log entry.
  if (!path || !fs::is_regular_file(*path, ignored)) return nullptr;
  auto file = std::make_unique<std::ifstream>(*path, std::ios::binary);
  if (*file) return file;
  kLog.Error("Can't read {File}: {Reason}", *path, std::strerror(errno));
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
  return path && (Replace(*path, bytes, keepPrevious) || LogCantWrite(*path));
}

bool ReplaceFileIn(const std::string& folder, std::string_view name, std::span<const uint8_t> bytes) {
  const std::optional<std::string> path = PathOf(folder, name);
  return path && (Replace(*path, bytes, false) || LogCantWrite(*path));
}

std::optional<std::string> TryReplaceFileIn(const std::string& folder, std::string_view name, std::string_view text,
                                            bool keepPrevious) {
  const std::optional<std::string> path = PathOf(folder, name);
  if (!path) return "Refused file name";
  if (Replace(*path, BytesOf(text), keepPrevious)) return std::nullopt;
  return std::strerror(errno);
}

struct FileWriter::File {
  std::string path;
  std::string partPath;
  FileHandle part;
  bool isFinished = false;
};

std::optional<FileWriter> FileWriter::Open(std::string_view name) {
  const std::optional<std::string> path = PathOf(PersistentFolder(), name);
  if (!path) return std::nullopt;
  MakeFolder(fs::path(*path).parent_path());
  const std::string partPath = *path + ".part";
  // Writes over what a dead process left; a living one holds the lock.
  std::unique_ptr<File> file(
      new File{*path, partPath, FileHandle(::open(partPath.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600))});
  // The open has no O_TRUNC, because that would wipe the pieces of a writer that still runs; the
  // file is emptied only under the lock. On failure no FileWriter exists whose destructor could
  // delete the other writer's file.
  if (file->part && ::flock(*file->part, LOCK_EX | LOCK_NB) == 0 && ::ftruncate(*file->part, 0) == 0)
    return FileWriter(std::move(file));
  LogCantWrite(*path);
  return std::nullopt;
}

FileWriter::FileWriter(std::unique_ptr<File> file) : _file(std::move(file)) {}
FileWriter::FileWriter(FileWriter&&) noexcept = default;
FileWriter& FileWriter::operator=(FileWriter&&) noexcept = default;

// Removes the name while the part file is still locked, since _file is closed only after this
// body. A moved-from writer has no _file.
FileWriter::~FileWriter() {
  if (_file && !_file->isFinished) ::unlink(_file->partPath.c_str());
}

bool FileWriter::Write(std::span<const uint8_t> bytes) {
  return WriteAll(*_file->part, bytes) || LogCantWrite(_file->path);
}

bool FileWriter::Finish() {
  FolderLock lock(_file->path);
  // Flushes before taking the folder lock, so that a long flush doesn't hold up other writers in
  // that folder.
  _file->isFinished = ::fsync(*_file->part) == 0 && lock.Take() && lock.Rename(_file->partPath, _file->path);
  return _file->isFinished || LogCantWrite(_file->path);
}

// The suffix must match the one in Replace.
std::optional<std::string> ReadPrevious(std::string_view name) {
  return ReadText(PersistentFolder(), std::string(name) + ".prev");
}

}  // namespace engine
