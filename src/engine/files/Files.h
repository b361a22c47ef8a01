#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Encoding.h"

// The two folders of the program, and functions that read and replace whole files. Usable on any thread.
//
// File names are relative to the folder and may contain subfolders, with
// "/". Because names may come from content or peers, "..", absolute paths,
// NUL and "\" are refused, with a log entry, and treated like missing files.
namespace engine {

// The program's id, also the name of its folder.
inline constexpr std::string_view kAppIdentifier = "com.duskhaul.game";

// The folder for files that the program writes: $XDG_DATA_HOME or ~/.local/share, then kAppIdentifier. Made at the
// first use, and only accessible for this user.
std::string PersistentFolder();
// The read-only folder with the program's content: "content" beside the program or above.
std::string PackagedFolder();
// Sets other folders (--data-dir, tests); an empty path restores the default.
void SetPersistentFolder(std::string path);
void SetPackagedFolder(std::string path);

// These functions return nothing when the file is missing.
std::unique_ptr<std::istream> OpenRead(const std::string& folder, std::string_view name);
std::optional<std::string> ReadText(const std::string& folder, std::string_view name);
std::optional<std::vector<uint8_t>> ReadBytes(const std::string& folder, std::string_view name);

// Writes a file in the persistent folder, and replaces an existing one. Even after a power failure, the file has either
// the whole old or the whole new content. False, with a log entry, when it can't be written.
bool ReplaceFile(std::string_view name, std::span<const uint8_t> bytes, bool keepPrevious = false);
inline bool ReplaceFile(std::string_view name, std::string_view text, bool keepPrevious = false) {
  return ReplaceFile(name, BytesOf(text), keepPrevious);
}
// Does the same in another folder that the platform provides.
bool ReplaceFileIn(const std::string& folder, std::string_view name, std::span<const uint8_t> bytes);
// Does the same without a log entry, for callers that try repeatedly. Returns the reason for a failure, or nothing on
// success.
std::optional<std::string> TryReplaceFileIn(const std::string& folder, std::string_view name, std::string_view text,
                                            bool keepPrevious = false);
// Writes such a file in several pieces, for downloads and large files. The file only appears when it is finished.
class FileWriter {
 public:
  // Nothing, with a log entry, when the file can't be written, or when another writer has it open.
  static std::optional<FileWriter> Open(std::string_view name);

  FileWriter(FileWriter&&) noexcept;
  FileWriter& operator=(FileWriter&&) noexcept;
  ~FileWriter();  // drops an unfinished file

  bool Write(std::span<const uint8_t> bytes);
  // Waits until the disk has all data.
  bool Finish();

 private:
  struct File;
  explicit FileWriter(std::unique_ptr<File> file);

  std::unique_ptr<File> _file;
};
// The previous content of a file in the persistent folder that was replaced with `keepPrevious`.
std::optional<std::string> ReadPrevious(std::string_view name);

}  // namespace engine
