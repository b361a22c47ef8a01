/*
 * Runs log events through the two adapters between the engine's services and the log.
 * CrashReporterTarget listens to the log and passes lines and error reports on to a crash
 * reporter, here one that records them. EngineLogHandler works the other way and turns calls of
 * the engine's own log into log events, which a LogCapture counts.
 */
#include <gtest/gtest.h>

#include "core/log/CrashReporterTarget.h"
#include "core/log/EngineLogHandler.h"
#include "engine/services/CrashReporter.h"
#include "engine/testing/LogCapture.h"

namespace core {

namespace {

using engine::LogLevel;

class RecordingReporter : public engine::ICrashReporter {
 public:
  std::vector<std::string> lines;
  std::vector<std::string> reports;
  std::string inner;

  engine::Task<bool> Prepare() override { co_return true; }
  void Log(std::string_view line) override { lines.emplace_back(line); }
  void ReportNonFatal(std::string_view message, std::string_view exception) override {
    reports.emplace_back(message);
    inner = exception;
  }
};

}  // namespace

TEST(CrashReporterTarget, NamesErrorsByTheirMarker) {
  struct Case {
    LogLevel level;
    const char* text;
    const char* argument;
    const char* line;
    const char* report;  // null: no report
  };
  const engine::Logger kLog = engine::Logger::Get("CrashTest");
  // The marker ~#~ works even when it arrives through the argument: it gives the report a fixed
  // name and the line loses the layout's brackets. The marker ~#0 gives a fixed name in the third
  // row, but where it comes from the argument or stands alone, the report is the laid-out line.
  for (const Case& c : {Case{LogLevel::Warn, "late {A}", "x", "<late x>", nullptr},
                        Case{LogLevel::Error, "delta {A}", "3 ~#~", "delta 3 ~#~", "Large serverTick prediction error"},
                        Case{LogLevel::Error, "failed ({A}) ~#0", "x", "<failed (x) ~#0>", "Can't process request"},
                        Case{LogLevel::Error, "failed {A}", "~#0", "<failed ~#0>", "<failed ~#0>"},
                        Case{LogLevel::Fatal, "~#0", "", "<~#0>", "<~#0>"}}) {
    RecordingReporter reporter;
    bool isEnabled = false;
    // Declared after reporter and isEnabled, which the target refers to, so that it is destroyed
    // before them.
    engine::Subscription listening = engine::AddLogTarget(std::make_shared<CrashReporterTarget>(
        reporter, [&] { return isEnabled; }, engine::LogLayout("<${message}>")));
    kLog.Write(c.level, c.text, c.argument);
    isEnabled = true;
    kLog.Write(c.level, c.text, c.argument);

    // The first write came while isEnabled was false and must leave no trace, hence exactly one
    // line.
    EXPECT_EQ(reporter.lines, std::vector<std::string>{c.line});
    std::vector<std::string> expected;
    if (c.report) expected.emplace_back(c.report);
    EXPECT_EQ(reporter.reports, expected) << c.text;
  }
}

TEST(CrashReporterTarget, CutsLongLinesAndKeepsTheException) {
  RecordingReporter reporter;
  engine::Subscription listening = engine::AddLogTarget(std::make_shared<CrashReporterTarget>(
      reporter, [] { return true; }, engine::LogLayout("${message}")));
  std::string text;
  // Each ä takes two bytes in UTF-8, so the text has 20,002 bytes and the cut to 20,000 drops one
  // whole character.
  for (int i = 0; i < 10'001; ++i) text += "ä";
  engine::Logger::Get("CrashTest").Error(std::runtime_error("inside"), text);

  ASSERT_EQ(reporter.reports.size(), 1u);
  EXPECT_EQ(reporter.reports[0].size(), 20'000u);
  EXPECT_NE(reporter.inner.find("inside"), std::string::npos);
}

TEST(EngineLogHandler, TakesAllButAssertions) {
  engine::LogCapture kLog;
  const std::shared_ptr<EngineLogHandler> handler = EngineLogHandler::Install();
  engine::EngineLog::Log("braces {stay}");
  engine::EngineLog::Warning("file {0}", "a");
  engine::EngineLog::Exception(std::runtime_error("broken"));
  engine::EngineLog::Write(engine::EngineLogKind::Assert, "never", {});
  // Puts the former handler back, since the engine's log is shared with the tests that follow.
  engine::EngineLog::SetHandler(handler->DefaultLogHandler());

  EXPECT_EQ(kLog.Count(LogLevel::Debug, "braces {stay}"), 1);
  EXPECT_EQ(kLog.Count(LogLevel::Warn, "file a"), 1);
  EXPECT_EQ(kLog.Count(LogLevel::Error, "broken"), 1);
  EXPECT_EQ(kLog.Events().size(), 3u) << kLog.Text();
}

}  // namespace core
