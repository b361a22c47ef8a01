/*
 * Collects log events in a list that a mutex guards, and lets tests read, count and print them.
 * Loggers reach the list through a registered Target. Messages of EngineLog take a detour: a
 * replacement handler passes them to a logger named "Engine", whose events arrive at the same
 * Target.
 */
#include "engine/testing/LogCapture.h"

#include <mutex>
#include <utility>

#include "engine/base/Error.h"
#include "engine/log/EngineLog.h"

namespace engine {

class LogCapture::Target : public LogTarget {
 public:
  using LogTarget::LogTarget;

  // Returns a copy, so that the caller can go through it without the lock while other threads log.
  std::vector<LogEvent> Events() const {
    std::lock_guard lock(_mutex);
    return _events;
  }
  void Clear() {
    std::lock_guard lock(_mutex);
    _events.clear();
  }

 protected:
  void Write(const LogEvent& event) override {
    std::lock_guard lock(_mutex);
    _events.push_back(event);
  }

 private:
  mutable std::mutex _mutex;
  std::vector<LogEvent> _events;
};

namespace {

class EngineHandler : public IEngineLogHandler {
 public:
  void LogFormat(EngineLogKind kind, std::string_view text, std::span<const FormatArg> args) override {
    _log.WriteList(LevelOf(kind), {}, text, args);
  }
  void LogFailure(const LogException& exception) override { _log.Error(exception, ""); }

 private:
  static LogLevel LevelOf(EngineLogKind kind) {
    switch (kind) {
      case EngineLogKind::Log:
        return LogLevel::Debug;
      case EngineLogKind::Warning:
        return LogLevel::Warn;
      // Every kind except Log and Warning counts as an error.
      default:
        return LogLevel::Error;
    }
  }

  const Logger _log = Logger::Get("Engine");
};

}  // namespace

LogCapture::LogCapture(LogLevel lowest)
    : _target(std::make_shared<Target>(LogFilter{.lowest = lowest})),
      _listening(AddLogTarget(_target)),
      _engineHandler(EngineLog::SetHandler(std::make_shared<EngineHandler>())) {}

LogCapture::~LogCapture() {
  // Runs before the members are destroyed, so EngineLog has its previous handler back before the
  // target goes.
  EngineLog::SetHandler(std::move(_engineHandler));
}

std::vector<LogEvent> LogCapture::Events() const {
  return _target->Events();
}

int LogCapture::Count(LogLevel level, std::string_view text) const {
  int count = 0;
  // Each comparison adds 1 or 0. An empty text is found in every message, so then the level alone
  // decides.
  for (const LogEvent& event : Events()) count += event.level == level && event.message.find(text) != std::string::npos;
  return count;
}

std::string LogCapture::Text() const {
  std::string text;
  for (const LogEvent& event : Events()) text += LogLayout().Render(event) + "\n";
  return text;
}

void LogCapture::Clear() {
  _target->Clear();
}

}  // namespace engine
