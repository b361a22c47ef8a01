/*
 * Checks how coroutine tasks start, wait, fail and end together with their owners. A task runs at
 * once up to its first wait, and what it waits for resumes it in a later frame step, so the tests
 * alternate between completing something and stepping the frames. The order of events is read from
 * a shared log text. Semaphores, posted functions and waits for time or frame phases are tested
 * the same way.
 */
#include <memory>
#include <stdexcept>
#include <string>

#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Semaphore.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "engine/tasks/Workers.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"

namespace engine {

namespace {

class Tasks : public testing::Test {
 protected:
  TestFrames frames;
  std::string log;
};

// A local variable that records its destruction.
struct Local {
  std::string& log;
  ~Local() { log += "~"; }
};

class Shop : public TaskOwner {
 public:
  Shop(Semaphore& gate, std::string& log) : _gate(gate), _log(log) {}
  // Ends the coroutines while the members they use still exist; the base class destructor would
  // come after those are gone.
  ~Shop() { EndTasks(); }

  Task<int> Refresh(Task<int> answer) {
    // The lock lives in the coroutine, so destroying the coroutine also frees the gate. Being
    // declared before local, it is released after the "~" is logged.
    auto lock = co_await _gate.Acquire();
    Local local{_log};
    _log += "w";
    const int shops = co_await answer;
    _log += "!";
    co_return shops;
  }

 private:
  Semaphore& _gate;
  std::string& _log;
};

// Turns the three possible endings into a text. It belongs to no owner, so it lives on to report
// that the awaited task was cancelled.
Task<std::string> Outcome(Task<int> task) {
  try {
    const int value = co_await task;
    co_return std::to_string(value);
  } catch (const TaskCancelled&) {
    co_return "cancelled";
  } catch (const std::exception& e) {
    co_return e.what();
  }
}

Task<int> Fail(std::string text) {
  // Puts the failure into a later frame, so it doesn't happen inside the call.
  co_await NextFrame();
  throw std::runtime_error(text);
}

Task<> Log(std::string& log, Semaphore& gate, std::string text) {
  auto lock = co_await gate.Acquire();
  log += text;
  // The lock is held across this wait, so the next in line enters in a later frame at the
  // earliest.
  co_await NextFrame();
}

}  // namespace

TEST_F(Tasks, OwnersEndTakesItsCoroutinesAlong) {
  Semaphore gate;
  TaskSource<int> answer;
  auto shop = std::make_unique<Shop>(gate, log);
  auto other = Outcome(shop->Refresh(answer.GetTask()));
  EXPECT_EQ(log, "w");
  EXPECT_FALSE(gate.TryAcquire());

  shop.reset();
  EXPECT_EQ(log, "w~");
  EXPECT_TRUE(gate.TryAcquire());
  // The late answer finds no coroutine to resume, so "!" never appears.
  answer.Set(5);
  frames.Step();
  EXPECT_EQ(log, "w~");
  EXPECT_EQ(other.Result(), "cancelled");
}

// A state that ends itself while its coroutine runs: the coroutine has no members any more.
TEST_F(Tasks, RunningCoroutineEndsAtItsNextWait) {
  struct State : TaskOwner {
    Task<> Leave(std::unique_ptr<State>& self, std::string& log) {
      co_await NextFrame();
      Local local{log};
      // Destroys the object whose method is running. The code after it may still use log, a
      // reference to the test's string, but no member of State.
      self.reset();
      log += "left";
      co_await NextFrame();
      log += "!";
    }
    ~State() { EndTasks(); }
  };
  auto state = std::make_unique<State>();
  Task<> leaving = state->Leave(state, log);
  frames.Step();
  // The "~" after "left" shows that local lasts until the next wait and doesn't end inside the
  // reset.
  EXPECT_EQ(log, "left~");
  EXPECT_EQ(leaving.State(), TaskState::Cancelled);
}

TEST_F(Tasks, AllAwaitersGetTheOutcome) {
  const struct {
    void (*complete)(TaskSource<int>&);
    const char* wanted;
  } cases[] = {
      {[](TaskSource<int>& s) { s.Set(7); }, "7"},
      {[](TaskSource<int>& s) { s.Fail(std::make_exception_ptr(std::runtime_error("offline"))); }, "offline"},
      {[](TaskSource<int>& s) { s.Cancel(); }, "cancelled"},
      {[](TaskSource<int>& s) { s.GetTask().Stop(); }, "cancelled"},
      {[](TaskSource<int>& s) { s = {}; }, "cancelled"},  // a source that is gone can't complete its task
  };
  for (const auto& [complete, wanted] : cases) {
    TaskSource<int> source;
    auto first = Outcome(source.GetTask()), second = Outcome(source.GetTask());
    complete(source);
    EXPECT_FALSE(first.IsFinished()) << "awaiting coroutines must not run inside the call that completes the task";
    frames.Step();
    EXPECT_EQ(first.Result(), wanted);
    EXPECT_EQ(second.Result(), wanted);
  }
  TaskSource<int> twice;
  twice.Set(1);
  // A refused second completion leaves the first value in place. TrySet reports it, Set throws.
  EXPECT_FALSE(twice.TrySet(2));
  EXPECT_THROW(twice.Set(2), Error);
  EXPECT_EQ(twice.GetTask().Result(), 1);
}

TEST_F(Tasks, UnseenFailureIsLoggedOnce) {
  LogCapture captured;
  // Nobody holds this task, so its error would be lost without the log. The other task's state is
  // read before it is dropped, and it adds no entry.
  Fail("unseen");
  Task<int> seen = Fail("seen");
  frames.Step();
  EXPECT_EQ(seen.State(), TaskState::Failed);
  seen = {};
  EXPECT_EQ(captured.Count(LogLevel::Error), 1) << captured.Text();
  EXPECT_NE(captured.Text().find("unseen"), std::string::npos) << captured.Text();
}

TEST_F(Tasks, WhenAllWaitsForTheLastAndThrowsTheFirst) {
  TaskSource<int> last;
  // Both failures are known long before the last task ends, yet the whole waits for it, so no task
  // is still running when the error comes out.
  Task<> all = WhenAll(std::vector<Task<int>>{last.GetTask(), Fail("first"), Fail("second")});
  for (int i = 0; i < 3; ++i) frames.Step();
  EXPECT_FALSE(all.IsFinished());
  last.Set(1);
  frames.Step();
  try {
    all.Result();
    FAIL();
  } catch (const std::runtime_error& e) {
    EXPECT_STREQ(e.what(), "first");
  }
}

TEST_F(Tasks, ThenIsDroppedWithItsOwner) {
  struct Screen : TaskOwner {
    ~Screen() { EndTasks(); }
  };
  TaskSource<int> source;
  Screen open;
  auto closed = std::make_unique<Screen>();
  source.GetTask().Then(open, [&](const Task<int>& task) { log += std::to_string(task.Result()); });
  source.GetTask().Then(*closed, [&](const Task<int>&) { log += "closed"; });
  // Goes before the source is completed, so its callback must be dropped although it was
  // registered in time.
  closed.reset();
  source.Set(4);
  // The callback doesn't run inside Set but in the next step.
  EXPECT_EQ(log, "");
  frames.Step();
  EXPECT_EQ(log, "4");
}

TEST_F(Tasks, PostedFunctionsWaitForTheNextFrame) {
  PostToMain([&] {
    log += "1";
    // Posted while the posted functions run, these wait one more frame and keep their order. Each
    // copies c, since the loop variable is gone by then.
    for (char c : {'a', 'b', 'c'}) PostToMain([&, c] { log += c; });
  });
  frames.Step();
  EXPECT_EQ(log, "1");
  frames.Step();
  EXPECT_EQ(log, "1abc");
}

TEST_F(Tasks, RoutinesGoOnWithinTheFrame) {
  // The references are parameters and not captures, because parameters are kept in the coroutine
  // while captures would stay in the lambda object.
  auto routine = [](std::string& log, bool& isOpen) -> Task<> {
    co_await NextFrame();
    log += "n";
    co_await EndOfFrame();
    log += "e";
    co_await Seconds(1);  // at half speed: two frames of half a second each
    log += "s";
    co_await RealSeconds(1);
    log += "r";
    co_await Until([&isOpen] { return isOpen; });
    log += "u";
  };
  bool isOpen = false;
  // The brackets mark two phases of each frame: NextFrame resumes between them, EndOfFrame after
  // both.
  auto tweens = frames.Host().Attach(FrameStep::Tweens, "tweens", [&] { log += "("; });
  auto worlds = frames.Host().Attach(FrameStep::Worlds, "worlds", [&] { log += ")"; });
  Task<> task = routine(log, isOpen);
  frames.Step(0.5);
  EXPECT_EQ(std::exchange(log, ""), "(n)e");
  FrameClock::Get().SetTimeScale(0.5f);
  for (int i = 0; i < 6; ++i) frames.Step(0.5);
  // At half speed a step of 0.5 counts as 0.25 for Seconds, so "s" comes in the fourth step.
  // RealSeconds ignores the scale and needs two more.
  EXPECT_EQ(std::exchange(log, ""), "()()()(s)()(r)");
  // The condition is still false in this frame, which therefore shows empty brackets.
  frames.Step();
  isOpen = true;
  frames.Step();
  EXPECT_EQ(log, "()(u)");
  EXPECT_TRUE(task.IsFinished());
}

TEST_F(Tasks, SemaphoreServesInOrderAndPassesOverTheGone) {
  Semaphore gate;
  auto held = gate.TryAcquire();
  Task<> first = Log(log, gate, "1"), gone = Log(log, gate, "2"), third = Log(log, gate, "3");
  auto late = gate.AcquireFor(100);
  gone.Stop();
  // 0.2 seconds exceed the 100 ms of the timed request, which ends with an empty lock while the
  // others wait on.
  frames.Step(0.2);
  EXPECT_TRUE(late.IsFinished());
  EXPECT_FALSE(late.Result());
  EXPECT_EQ(log, "");
  held.Release();
  // Release hands the gate to the first in line at once, so nobody can slip in before that
  // coroutine resumes.
  EXPECT_FALSE(gate.TryAcquire());
  for (int i = 0; i < 4; ++i) frames.Step();
  // The stopped "2" is passed over and doesn't keep the gate from "3".
  EXPECT_EQ(log, "13");
  EXPECT_TRUE(gate.TryAcquire());
}

}  // namespace engine
