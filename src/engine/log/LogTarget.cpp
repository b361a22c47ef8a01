/*
 * Implements the console and file targets on spdlog sinks, the filter by logger name, and the free
 * functions that forward to LogHub. Lines arrive already rendered by LogLayout, so the sinks only
 * output them.
 */
#include "engine/log/LogTarget.h"

#include <utility>

#include <spdlog/details/log_msg.h>
#include <spdlog/pattern_formatter.h>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/sinks/stdout_sinks.h>

#include "engine/log/LogHub.h"

namespace engine {

namespace {

// Writes a complete line: the sink adds only its end.
void WriteLine(spdlog::sinks::sink& sink, std::string_view line) {
  sink.log(spdlog::details::log_msg(spdlog::string_view_t(), spdlog::level::info, {line.data(), line.size()}));
}

template <class Sink, class... Args>
std::unique_ptr<Sink> MakeSink(Args&&... args) {
  auto sink = std::make_unique<Sink>(std::forward<Args>(args)...);
  // The default pattern of spdlog would put a time and level of its own before each line; "%v" is
  // the bare message.
  sink->set_formatter(std::make_unique<spdlog::pattern_formatter>("%v"));
  return sink;
}

}  // namespace

bool LogFilter::Matches(std::string_view logger) const {
  if (loggers == "*") return true;
  // When a character doesn't fit, goes back to the last star and tries the pattern after it one character further on.
  std::string_view pattern = loggers, patternAfterStar, loggerAfterStar;
  bool star = false;
  while (!logger.empty()) {
    if (!pattern.empty() && pattern.front() == '*') {
      pattern.remove_prefix(1);
      patternAfterStar = pattern;
      loggerAfterStar = logger;
      star = true;
    } else if (!pattern.empty() && pattern.front() == logger.front()) {
      pattern.remove_prefix(1);
      logger.remove_prefix(1);
    } else if (star) {
      // For "Net*Log" and "NetLogLog", the first "Log" uses up the pattern while "Log" remains of
      // the name. The star then takes one character more at a time, until the pattern's "Log"
      // meets the last one.
      loggerAfterStar.remove_prefix(1);
      pattern = patternAfterStar;
      logger = loggerAfterStar;
    } else {
      return false;
    }
  }
  // The name is used up, so what remains of the pattern may only be stars, which match nothing:
  // "Shop*" accepts "Shop".
  return pattern.find_first_not_of('*') == std::string_view::npos;
}

void ConsoleTarget::Write(const LogEvent& event) {
  WriteConsoleLine(_layout.Render(event));
}

struct FileTarget::File {
  // The sink has no lock of its own; LogHub holds the target's mutex around Write and Flush.
  std::unique_ptr<spdlog::sinks::basic_file_sink_st> sink;
};

FileTarget::FileTarget(const std::string& path, LogLayout layout, LogFilter filter)
    : LogTarget(std::move(filter)),
      _layout(std::move(layout)),
      _file(new File{MakeSink<spdlog::sinks::basic_file_sink_st>(path)}) {}

// Defined here because deleting _file needs the complete type File, which the header only
// declares.
FileTarget::~FileTarget() = default;

void FileTarget::Write(const LogEvent& event) {
  WriteLine(*_file->sink, _layout.Render(event));
}

void FileTarget::Flush() {
  _file->sink->flush();
}

void SetLogTargets(std::vector<std::shared_ptr<LogTarget>> targets) {
  LogHub::Get().SetTargets(std::move(targets));
}

Subscription AddLogTarget(std::shared_ptr<LogTarget> target) {
  return LogHub::Get().AddTarget(std::move(target));
}

void FlushLog() {
  LogHub::Get().Flush();
}

void WriteConsoleLine(std::string_view line) {
  // Unlike the file sink, this one locks itself, because any thread may call this function
  // directly.
  static auto& console = *MakeSink<spdlog::sinks::stdout_sink_mt>().release();  // never destroyed
  WriteLine(console, line);
}

}  // namespace engine
