/*
 * Protects the stored account from stale texts and from other processes by comparing the file with
 * `_known`, the content this process last read or wrote. Read sets that baseline; Write checks the
 * number, then the baseline, and only then lets Replace touch the file. Replace takes no lock
 * itself and relies on Write holding `_mutex`.
 */
#include "net/offline/OfflineSaveFile.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/log/Log.h"

namespace net {

static const engine::Logger kLog = engine::Logger::Get("OfflineMetaServer");

std::optional<std::string> OfflineSaveFile::Read() {
  const std::lock_guard lock(_mutex);
  _keepsWhatWasRead = false;
  return _known = engine::ReadText(_folder, kOfflineSave);
}

void OfflineSaveFile::KeepWhatWasRead() {
  const std::lock_guard lock(_mutex);
  _keepsWhatWasRead = true;
}

bool OfflineSaveFile::IsChangedByOthers() {
  const std::lock_guard lock(_mutex);
  return engine::ReadText(_folder, kOfflineSave) != _known;
}

OfflineSaveFile::Result OfflineSaveFile::Write(const std::string& text, int64_t number, bool overwritesOthers) {
  const std::lock_guard lock(_mutex);
  if (number <= _lastNumber) return Result::Outdated;
  // Taken before the outcome is known, so after a refusal or failure a retry needs a higher
  // number.
  _lastNumber = number;
  const Result before = _lastResult;
  if (!overwritesOthers && engine::ReadText(_folder, kOfflineSave) != _known) {
    if (before != Result::ChangedByOthers) kLog.Info("Another process has saved the account: its save stays");
    return _lastResult = Result::ChangedByOthers;
  }
  if (const std::optional<std::string> reason = Replace(text)) {
    if (before != Result::Failed) kLog.Error("Can't save the account, trying again: {Reason}", *reason);
    return _lastResult = Result::Failed;
  }
  if (before == Result::Failed) kLog.Info("The account is saved again");
  _known = text;
  return _lastResult = Result::Written;
}

std::optional<std::string> OfflineSaveFile::Replace(const std::string& text) {
  if (_keepsWhatWasRead && _known) {
    // sizeof counts the terminating zero, so this keeps 19 characters, up to the seconds. The
    // colons are replaced because Windows forbids them in file names.
    std::string time = engine::UtcNow().ToString().substr(0, sizeof("2026-12-22T17:40:37") - 1);
    std::ranges::replace(time, ':', '-');
    const std::string name = std::string(kOfflineSave) + "." + time;
    // A failed copy ends the write with the flag still set, so the next Write tries the copy again
    // before replacing anything.
    if (const auto reason = engine::TryReplaceFileIn(_folder, name, *_known)) return reason;
    kLog.Warn("The save as it was read is kept as {Name}", name);
  }
  _keepsWhatWasRead = false;
  return engine::TryReplaceFileIn(_folder, kOfflineSave, text, true);
}

}  // namespace net
