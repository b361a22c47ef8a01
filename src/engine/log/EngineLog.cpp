/*
 * Routes the platform layer's messages to a single process-wide handler, which prints to the
 * console until SetHandler replaces it. Each call takes its own shared reference to the handler
 * and runs it after the lock is released.
 */
#include "engine/log/EngineLog.h"

#include <mutex>
#include <string>
#include <utility>

#include "engine/log/LogTarget.h"

namespace engine {

namespace {

class ConsoleHandler : public IEngineLogHandler {
 public:
  void LogFormat(EngineLogKind, std::string_view text, std::span<const FormatArg> args) override {
    WriteConsoleLine(FillLogText(text, args));
  }
  void LogFailure(const LogException& exception) override { WriteConsoleLine(exception.ToString()); }
};

struct Current {
  std::mutex mutex;
  std::shared_ptr<IEngineLogHandler> handler = std::make_shared<ConsoleHandler>();

  static Current& Get() {
    static Current& current = *new Current();  // never destroyed
    return current;
  }
  // Returns a copy, so a handler that another thread replaces stays alive until its running call
  // ends, and a handler may itself call EngineLog without a deadlock.
  static std::shared_ptr<IEngineLogHandler> Handler() {
    std::lock_guard lock(Get().mutex);
    return Get().handler;
  }
};

}  // namespace

std::shared_ptr<IEngineLogHandler> EngineLog::SetHandler(std::shared_ptr<IEngineLogHandler> handler) {
  std::lock_guard lock(Current::Get().mutex);
  return std::exchange(Current::Get().handler, std::move(handler));
}

void EngineLog::Write(EngineLogKind kind, std::string_view text, std::span<const FormatArg> args) {
  Current::Handler()->LogFormat(kind, text, args);
}

void EngineLog::Exception(const LogException& exception) {
  Current::Handler()->LogFailure(exception);
}

}  // namespace engine
