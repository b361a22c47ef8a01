#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "engine/files/Files.h"

namespace net {

// The file of the account that is kept. Any thread: the main thread makes the texts, workers wait for the disk.
class OfflineSaveFile {
 public:
  static constexpr std::string_view kOfflineSave = "offline.save";

  // Nothing when there is none.
  std::optional<std::string> Read();
  // What stood there before it was last written.
  static std::optional<std::string> ReadPrevious() { return engine::ReadPrevious(kOfflineSave); }
  // What was read last stays under another name, once something is written.
  void KeepWhatWasRead();

  enum class Result { Written, Outdated, ChangedByOthers, Failed };

  // Texts have numbers in the order in which they were made: who comes late with an old one is turned away. What
  // another process has written since this one last read or wrote stays, unless it is to be overwritten. The log tells
  // once of what goes on failing.
  Result Write(const std::string& text, int64_t number, bool overwritesOthers);

 private:
  // Why it can't be written.
  std::optional<std::string> Replace(const std::string& text);

  const std::string _folder = engine::PersistentFolder();
  std::mutex _mutex;
  std::optional<std::string> _known;  // the file, as this process knows it
  int64_t _lastNumber = 0;
  bool _keepsWhatWasRead = false;
  Result _lastResult = Result::Written;
};

}  // namespace net
