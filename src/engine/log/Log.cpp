/*
 * Turns calls on a Logger into events for LogHub, and exceptions into text. Describe and
 * LogException::ToString call each other to follow nested exceptions from the outermost inwards.
 * WriteList drops messages below Fatal while the thread's pause count is above zero.
 */
#include "engine/log/Log.h"

#include "engine/base/Clock.h"
#include "engine/log/LogHub.h"
#include "engine/log/LogPause.h"

namespace engine {

namespace {

std::string Describe(const std::exception& exception) {
  std::string text = SimpleClassName(typeid(exception)) + ": " + exception.what();
  if (const auto* outer = dynamic_cast<const std::nested_exception*>(&exception))
    if (std::exception_ptr inner = outer->nested_ptr()) text += " ---> " + LogException(inner).ToString();
  return text;
}

// A count rather than a flag, so that the end of an inner LogPause doesn't end an outer one.
thread_local int t_pauses = 0;

}  // namespace

std::string LogException::ToString() const {
  if (_exception) return Describe(*_exception);
  if (!_pointer || !*_pointer) return {};
  try {
    // An exception_ptr gives no access to its object, so it is thrown again to be caught by type.
    std::rethrow_exception(*_pointer);
  } catch (const std::exception& e) {
    return Describe(e);
  } catch (...) {
    return "Unknown exception";
  }
}

Logger Logger::Get(std::string_view name) {
  return Logger(LogHub::Get().FindLogger(name));
}

void Logger::WriteList(LogLevel level, const LogException& exception, std::string_view text,
                       std::span<const FormatArg> args) const {
  if (t_pauses > 0 && level < LogLevel::Fatal) return;
  LogHub::Get().Write(
      {UtcNow(), level, _state->name, std::string(text), FillLogText(text, args), exception.ToString()});
}

LogPause::LogPause(bool isOn) : _isOn(isOn) {
  if (_isOn) ++t_pauses;
}

LogPause::~LogPause() {
  if (_isOn) --t_pauses;
}

}  // namespace engine
