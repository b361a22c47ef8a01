#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "engine/files/Files.h"

namespace net {

// The file with the stored account. Usable from any thread: the main thread makes the texts, workers write them.
class OfflineSaveFile {
 public:
  static constexpr std::string_view kOfflineSave = "offline.save";

  // Nothing when there is no file.
  std::optional<std::string> Read();
  // The content of the file before it was last written.
  static std::optional<std::string> ReadPrevious() { return engine::ReadPrevious(kOfflineSave); }
  // When the file is written next, copies the last read content to another name.
  void KeepWhatWasRead();

  // Whether another process has written the file since the last access.
  bool IsChangedByOthers();

  enum class Result { Written, Outdated, ChangedByOthers, Failed };

  // Texts are numbered in the order in which they were made; a text with an older number than the last written one is
  // rejected. Doesn't overwrite changes of another process since the last access, unless `overwritesOthers` is set. A
  // repeated failure is logged only once.
  Result Write(const std::string& text, int64_t number, bool overwritesOthers);

 private:
  // Returns the reason for a failure.
  std::optional<std::string> Replace(const std::string& text);

  const std::string _folder = engine::PersistentFolder();
  std::mutex _mutex;
  std::optional<std::string> _known;  // the content of the file, as this process knows it
  int64_t _lastNumber = 0;
  bool _keepsWhatWasRead = false;
  Result _lastResult = Result::Written;
};

}  // namespace net
