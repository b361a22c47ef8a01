#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log/LogTarget.h"

namespace engine {

// Connects loggers and targets. Made at the first use, never destroyed: destructors of static objects log, too.
class LogHub {
 public:
  static LogHub& Get();

  const Logger::State* FindLogger(std::string_view name);
  void Write(const LogEvent& event);

  void SetTargets(std::vector<std::shared_ptr<LogTarget>> targets);
  Subscription AddTarget(std::shared_ptr<LogTarget> target);
  void Flush();

 private:
  struct Entry {
    std::shared_ptr<LogTarget> target;
    std::shared_ptr<std::atomic<bool>> alive;  // null for targets from SetTargets
  };
  using Targets = std::vector<Entry>;

  LogHub();
  std::shared_ptr<const Targets> CurrentTargets();
  // Both functions need the lock.
  void Replace(Targets targets);
  LogLevel LowestFor(std::string_view logger) const;

  std::mutex _mutex;
  std::map<std::string, std::unique_ptr<Logger::State>, std::less<>> _loggers;
  std::shared_ptr<const Targets> _targets;
};

}  // namespace engine
