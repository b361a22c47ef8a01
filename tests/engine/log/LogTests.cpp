/*
 * Checks the way of a log message from a Logger through the filters to the targets, and its text
 * on the way. A logger puts the arguments into the template and hands the event to the targets
 * whose filter takes its name and level. Targets are shared by the process; a Subscription holds
 * one until it ends.
 */
#include <cstdio>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "engine/base/Guid.h"
#include "engine/log/EngineLog.h"
#include "engine/log/Log.h"
#include "engine/log/LogTarget.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

enum class Weather { Rain = 1 };
// Gives the value its name, so the log shows Rain instead of 1.
void Describe(TypeBuilder<Weather>& t) {
  t.Value("Rain", Weather::Rain);
}

// Keeps the events for the tests to look at.
class Listener : public LogTarget {
 public:
  using LogTarget::LogTarget;
  std::vector<LogEvent> events;

 protected:
  void Write(const LogEvent& event) override {
    events.push_back(event);
    // Logging from inside a target must return. A logger that waited here for a lock it holds
    // itself would hang the test. The name doesn't match "Shop*", so the event isn't recorded
    // either.
    Logger::Get("Listener").Error("Not for any target");
  }
};

class LogTest : public testing::Test {
 protected:
  // The members are built before this runs, so _heard is added already. It still gets events,
  // which means that SetLogTargets leaves targets from AddLogTarget alone.
  void SetUp() override { SetLogTargets({}); }
  void TearDown() override { SetLogTargets({std::make_shared<ConsoleTarget>()}); }

  std::shared_ptr<Listener> _heard = std::make_shared<Listener>(LogFilter{.loggers = "Shop*"});
  Subscription _listening = AddLogTarget(_heard);
  Logger _log = Logger::Get("ShopManager");
};

// Names in holes don't matter, arguments are taken in order: {r.StatusCode} gets 500. Numbers
// choose an argument and may repeat. Holes without an argument stay as they are, and surplus
// arguments are dropped.
TEST_F(LogTest, FillsHoles) {
  struct Shop {
    std::string ToLogText() const { return "shop 7"; }
  } shop;
  const std::optional<int> none;
  _log.Warn("Failed (Code={r.StatusCode};Uri={Uri}) ~#0", 500, "x");
  _log.Warn("{0} {1} {0}", "a", "b");
  _log.Warn("{x}");
  // Doubled braces stand for one brace, so "{{{}}}" is a brace, a hole and a brace: {1.5}.
  _log.Warn("{{{}}} {after} {open", 1.5f);
  // Pointers show what they point to, an empty optional shows null, lists are joined, and a class
  // may bring its own ToLogText.
  _log.Warn("{a}, {b:0.000}, {c}, {d}, {e}, {f}, {g}", std::make_unique<int>(3), 0.25, none, std::vector{1, 2}, shop,
            true, Weather::Rain);
  // The allocator has no text form, so the name of its type is logged.
  _log.Warn("{id} {other}", Guid(), std::allocator<Guid>(), "surplus");
  _log.Warn("{parameters}", OrderedMap<std::string, AnyValue>{{"level", 3}, {"price", 0.5}, {"sku", "gold"}});
  std::vector<std::string> texts;
  for (const LogEvent& event : _heard->events) texts.push_back(event.message);
  EXPECT_EQ(texts, (std::vector<std::string>{"Failed (Code=500;Uri=x) ~#0", "a b a", "{x}", "{1.5} {after} {open",
                                             "3, 0.250, null, 1, 2, shop 7, True, Rain",
                                             "00000000-0000-0000-0000-000000000000 allocator<engine::Guid>",
                                             "level=3, price=0.5, sku=gold"}));
  EXPECT_EQ(_heard->events[0].messageTemplate, "Failed (Code={r.StatusCode};Uri={Uri}) ~#0");
}

// Without a level of its own, the filter starts at Debug. "Workshop" fails because "Shop*" must
// match from the beginning. After the subscription ends no target is left, so even Fatal is off.
TEST_F(LogTest, ListenersGetTheirLevelsOnly) {
  EXPECT_FALSE(_log.IsOn(LogLevel::Trace));
  EXPECT_TRUE(_log.IsOn(LogLevel::Debug));
  EXPECT_FALSE(Logger::Get("Workshop").IsOn(LogLevel::Fatal));
  _listening.End();
  _log.Info("nobody hears");
  EXPECT_TRUE(_heard->events.empty());
  EXPECT_FALSE(_log.IsOn(LogLevel::Fatal));
}

TEST_F(LogTest, KeepsExceptionsWithTheirCauses) {
  try {
    try {
      throw std::out_of_range("row 3");
    } catch (...) {
      std::throw_with_nested(std::runtime_error("No shops"));
    }
  } catch (const std::exception& e) {
    _log.Error(e, "Refresh {0}", 1);
    // Passing the exception or a pointer to it must give the same text.
    _log.Error(std::current_exception(), "Refresh {0}", 1);
  }
  ASSERT_EQ(_heard->events.size(), 2u);
  for (LogEvent& event : _heard->events) {
    // A fixed time makes the line comparable. 1,234,567 ticks are 0.1234567 s, and the layout cuts
    // this to .1234 rather than rounding it to .1235.
    event.time = UtcTime::FromDate(2026, 12, 22, 17, 40, 37) + Duration::FromTicks(1'234'567);
    event.exception.erase(0, event.exception.find("No shops"));  // compilers name the outer class in different ways
    EXPECT_EQ(LogLayout().Render(event),
              "2026-12-22 17:40:37.1234 | ERROR | ShopManager | Refresh 1 No shops ---> out_of_range: row 3");
  }
}

TEST(FileTarget, Appends) {
  const std::string path = testing::TempDir() + "FileTarget.log";
  // A file from an earlier run would add its lines to the expected ones.
  std::remove(path.c_str());
  for (const char* text : {"one", "two"}) {
    // Ends with each round, so "two" goes to the second target only. That target opens an existing
    // file and must add to it.
    const Subscription listening =
        AddLogTarget(std::make_shared<FileTarget>(path, LogLayout("${level:uppercase=true} ${message}")));
    Logger::Get("Any").Info(text);
    FlushLog();
  }
  std::stringstream content;
  content << std::ifstream(path).rdbuf();
  EXPECT_EQ(content.str(), "INFO one\nINFO two\n");
}

// The expected line is counted back from __LINE__, so the check must stay directly below the call
// of CurrentStackText.
TEST(StackText, BeginsWithTheCaller) {
  const std::string text = CurrentStackText();
  EXPECT_TRUE(text.substr(0, text.find('\n')).ends_with("LogTests.cpp:" + std::to_string(__LINE__ - 1))) << text;
}

// The pattern must cover the whole name and is case-sensitive: "*Loop" fails because "_1" follows,
// and "Client" because it has no star.
TEST(LogFilter, TakesStarsForAnything) {
  const std::pair<const char*, bool> cases[] = {{"*", true},      {"Client*", true},  {"*_1", true}, {"C*Loop*1", true},
                                                {"*Loop", false}, {"client*", false}, {"", false},   {"Client", false}};
  for (const auto& [pattern, expected] : cases)
    EXPECT_EQ(LogFilter{.loggers = pattern}.Matches("ClientGameLoop_1"), expected) << pattern;
}

}  // namespace
}  // namespace engine
