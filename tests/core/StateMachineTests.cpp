/*
 * Drives StateMachine through immediate and delayed switches, shutdown and refused calls, and
 * checks the order in which the functions of its states run. Traced gathers these calls in one
 * string, which the tests compare as a whole. The last test reads the log instead.
 */
#include <gtest/gtest.h>

#include "core/utils/StateMachine.h"
#include "engine/base/Error.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

// Records the functions of the states: "+a" for enter, "a" for update, "-a" for leave.
struct Traced {
  // The functions capture this, so a Traced must stay where it was built; a copy's machine would
  // write into the first one's trace.
  std::string trace;
  StateMachine<std::string> machine{"Test"};

  Traced() {
    for (const char* id : {"a", "b"})
      machine.Add(
          id, [this, id] { trace += std::string("+") + id; }, [this, id] { trace += id; },
          [this, id] { trace += "-" + machine.CurrentState() + "(" + id + ")"; });
  }
};

}  // namespace

TEST(StateMachine, RunsTheFunctionsOfItsStates) {
  Traced t;
  t.machine.Update();
  t.machine.SwitchToOnNextUpdate("a");
  // Replaces the waiting switch to a, which therefore never appears in the trace.
  t.machine.SwitchToOnNextUpdate("b");
  EXPECT_FALSE(t.machine.HasCurrentState());
  t.machine.Update();
  t.machine.SwitchTo("b");
  t.machine.SwitchToOnNextUpdate("a");
  t.machine.Shutdown();
  EXPECT_FALSE(t.machine.CurrentStateIs("b"));
  t.machine.Update();
  // The first useful Update enters b and updates it at once: +bb. Switching to the current state
  // leaves and enters it again: -b(b)+b. Shutdown leaves b but keeps the waiting switch, so the
  // last Update adds +aa.
  EXPECT_EQ(t.trace, "+bb-b(b)+b-b(b)+aa");
}

TEST(StateMachine, SwitchesInsideAFunction) {
  StateMachine<int> machine;
  // The outer switch to 1 is still under way here and must not overwrite the 2 when it resumes.
  machine.Add(1, [&] { machine.SwitchTo(2); });
  machine.Add(2, {});
  machine.SwitchTo(1);
  EXPECT_TRUE(machine.CurrentStateIs(2));
}

TEST(StateMachine, RefusesUnknownStates) {
  Traced t;
  t.machine.SwitchTo("a");
  EXPECT_THROW(t.machine.SwitchTo("c"), engine::Error);
  EXPECT_THROW(t.machine.SwitchToOnNextUpdate("c"), engine::Error);
  EXPECT_THROW(t.machine.Add("a", {}), engine::Error);
  t.machine.Update();
  // Neither refused switch has left a, and the refused Add has not replaced its functions.
  EXPECT_EQ(t.trace, "+aa");
}

enum class Phase { Countdown, MainTime };
// An enum can't have member functions, so its names for the log come from this free one.
static void Describe(engine::TypeBuilder<Phase>& t) {
  t.Value("Countdown", Phase::Countdown).Value("MainTime", Phase::MainTime);
}

TEST(StateMachine, LogsItsSwitches) {
  engine::LogCapture log;
  StateMachine<Phase> machine("Raid");
  machine.Add(Phase::Countdown, {});
  machine.Add(Phase::MainTime, {});
  machine.SwitchTo(Phase::Countdown);
  machine.SwitchTo(Phase::MainTime);
  machine.LogEnabled = false;
  machine.SwitchTo(Phase::Countdown);
  // There is no state to leave at first, hence the two spaces before the arrow.
  EXPECT_EQ(log.Count(engine::LogLevel::Debug, "[Raid SM] switching state  -> Countdown"), 1);
  EXPECT_EQ(log.Count(engine::LogLevel::Debug, "[Raid SM] switching state Countdown -> MainTime"), 1);
  EXPECT_EQ(log.Events().size(), 2u) << log.Text();
}

}  // namespace core
