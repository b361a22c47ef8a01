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

// The two folders of the program, and files that are read and replaced whole. Any thread.
//
// A file's name is relative to its folder and may lead into folders below, with "/". Names may come from content or
// peers:
// "..", absolute paths, NUL and "\" are refused, which is logged and else looks like a missing file.
namespace engine {

// Also the name of the program's folder among those of others.
inline constexpr std::string_view kAppIdentifier = "com.duskhaul.game";

// What the program writes: $XDG_DATA_HOME or ~/.local/share, then the identifier. Made on first use, for this user
// only.
std::string PersistentFolder();
// What came with the program, only read: the folder "content" beside it or above.
std::string PackagedFolder();
// Another place for them (--data-dir, tests); an empty path puts the usual one back.
void SetPersistentFolder(std::string path);
void SetPackagedFolder(std::string path);

// These give nothing when the file is missing.
std::unique_ptr<std::istream> OpenRead(const std::string& folder, std::string_view name);
std::optional<std::string> ReadText(const std::string& folder, std::string_view name);
std::optional<std::vector<uint8_t>> ReadBytes(const std::string& folder, std::string_view name);

// Puts a file into the persistent folder, in place of the one of that name. Whatever happens, power cuts included, the
// whole old or the whole new content is there. False when it can't be written, which is logged.
bool ReplaceFile(std::string_view name, std::span<const uint8_t> bytes, bool keepPrevious = false);
inline bool ReplaceFile(std::string_view name, std::string_view text, bool keepPrevious = false) {
  return ReplaceFile(name, BytesOf(text), keepPrevious);
}
// The same in another folder that the platform gives to the program.
bool ReplaceFileIn(const std::string& folder, std::string_view name, std::span<const uint8_t> bytes);
// The same for who tries again and again, and tells of it himself: logs nothing. Gives why it can't be written, or
// nothing when it is.
std::optional<std::string> TryReplaceFileIn(const std::string& folder, std::string_view name, std::string_view text,
                                            bool keepPrevious = false);
// The same for a file that comes in pieces or doesn't fit into memory: it is there once it is finished.
class FileWriter {
 public:
  // Nothing when it can't be written, or when somebody else is at the same file; both are logged.
  static std::optional<FileWriter> Open(std::string_view name);

  FileWriter(FileWriter&&) noexcept;
  FileWriter& operator=(FileWriter&&) noexcept;
  ~FileWriter();  // what isn't finished is thrown away

  bool Write(std::span<const uint8_t> bytes);
  // Takes until the disk has it all.
  bool Finish();

 private:
  struct File;
  explicit FileWriter(std::unique_ptr<File> file);

  std::unique_ptr<File> _file;
};
// What stood in the persistent folder's file before it was last replaced with `keepPrevious`.
std::optional<std::string> ReadPrevious(std::string_view name);

}  // namespace engine
