/*
 * Passes log events to the targets whose filters accept them, and keeps in each logger the lowest
 * level that a target wants. A published target list is never changed: SetTargets, AddTarget and
 * Write build a new one through Replace, so a thread can walk the list it fetched without holding
 * the hub's lock. Replace also updates the loggers' levels, by which Logger skips unwanted
 * messages before it converts their arguments.
 */
#include "engine/log/LogHub.h"

#include <exception>
#include <utility>

#include "engine/base/Error.h"

namespace engine {

namespace {

// A level above all others, for loggers that no target listens to.
constexpr auto kNobody = static_cast<LogLevel>(static_cast<int>(LogLevel::Fatal) + 1);

// Set while a target writes on this thread.
thread_local bool t_insideTarget = false;

}  // namespace

LogHub& LogHub::Get() {
  static LogHub& hub = *new LogHub();
  return hub;
}

LogHub::LogHub() : _targets(std::make_shared<Targets>(Targets{{std::make_shared<ConsoleTarget>(), nullptr}})) {}

const Logger::State* LogHub::FindLogger(std::string_view name) {
  std::lock_guard lock(_mutex);
  auto found = _loggers.find(name);
  if (found == _loggers.end()) {
    auto state = std::make_unique<Logger::State>(std::string(name), LowestFor(name));
    found = _loggers.emplace(state->name, std::move(state)).first;
  }
  return found->second.get();
}

void LogHub::Write(const LogEvent& event) {
  // The lock of a target isn't recursive: if a target's own message went through the loop below,
  // it would wait for the lock that this thread already holds.
  if (t_insideTarget) return WriteConsoleLine(LogLayout().Render(event));
  bool someEnded = false;
  for (const Entry& entry : *CurrentTargets()) {
    if (entry.alive && !*entry.alive) {
      someEnded = true;
      continue;
    }
    LogTarget& target = *entry.target;
    const LogFilter& filter = target.Filter();
    if (event.level < filter.lowest || event.level > filter.highest || !filter.Matches(event.logger)) continue;
    std::lock_guard lock(target._mutex);
    t_insideTarget = true;
    ScopeGuard leave([] { t_insideTarget = false; });
    try {
      target.Write(event);
    } catch (...) {
      WriteConsoleLine("A log target failed: " + LogException(std::current_exception()).ToString());
    }
  }
  if (someEnded) {
    std::lock_guard lock(_mutex);
    // Starts from the current list, not the one walked above, because another thread may have
    // replaced it since. Replace drops the ended entries.
    Replace(*_targets);
  }
}

void LogHub::SetTargets(std::vector<std::shared_ptr<LogTarget>> targets) {
  std::lock_guard lock(_mutex);
  Targets next;
  for (auto& target : targets) next.push_back({std::move(target), nullptr});
  // Entries with a flag come from AddTarget and outlast a change of the program's targets.
  for (const Entry& entry : *_targets)
    if (entry.alive) next.push_back(entry);
  Replace(std::move(next));
}

Subscription LogHub::AddTarget(std::shared_ptr<LogTarget> target) {
  auto alive = std::make_shared<std::atomic<bool>>(true);
  std::lock_guard lock(_mutex);
  Targets next = *_targets;
  next.push_back({std::move(target), alive});
  Replace(std::move(next));
  return Subscription(std::move(alive));
}

void LogHub::Flush() {
  for (const Entry& entry : *CurrentTargets()) {
    std::lock_guard lock(entry.target->_mutex);
    entry.target->Flush();
  }
}

std::shared_ptr<const LogHub::Targets> LogHub::CurrentTargets() {
  std::lock_guard lock(_mutex);
  return _targets;
}

void LogHub::Replace(Targets targets) {
  std::erase_if(targets, [](const Entry& entry) { return entry.alive && !*entry.alive; });
  _targets = std::make_shared<Targets>(std::move(targets));
  // Must follow the assignment of _targets, which LowestFor reads.
  for (const auto& [name, state] : _loggers) state->lowest = LowestFor(name);
}

LogLevel LogHub::LowestFor(std::string_view logger) const {
  // With matching filters from Debug and from Warn the result is Debug; without a match it stays
  // above Fatal, so IsOn is false for all levels.
  LogLevel lowest = kNobody;
  for (const Entry& entry : *_targets)
    if (entry.target->Filter().Matches(logger)) lowest = std::min(lowest, entry.target->Filter().lowest);
  return lowest;
}

}  // namespace engine
