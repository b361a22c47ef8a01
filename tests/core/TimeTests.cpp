/*
 * Tests the classes that deal with time: sparse updates, delayed calls, cron openings, progress,
 * lifetimes and screen sleep. Time is moved by hand, through frame deltas, a FrameHost or the
 * offset to the server's clock, so nothing has to wait. Objects under test report through recorded
 * deltas or a string of calls, whose order shows what ran when. The server offset outlives a test,
 * so whoever shifts it must set it back.
 */
#include <stdexcept>
#include <vector>

#include <gtest/gtest.h>

#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/time/CronScheduler.h"
#include "core/time/DateTimeUtils.h"
#include "core/time/LifeTime.h"
#include "core/time/Progress.h"
#include "core/time/Scheduler.h"
#include "core/time/ScreenSleepManager.h"
#include "core/time/SparseUpdateManager.h"
#include "engine/base/Clock.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ManualClock.h"

namespace core {

namespace {

using engine::Duration;
using engine::UtcTime;

class Tickable : public ISparseTickable {
 public:
  explicit Tickable(int32_t frequency = 10) : _frequency(frequency) {}

  int32_t GetUpdateFrequencyPerSecond() const override { return _frequency; }
  void SparseTick(float deltaTime) override {
    // Recorded before onTick, so a tick that throws still counts.
    deltas.push_back(deltaTime);
    if (onTick) onTick();
  }

  std::vector<float> deltas;
  std::function<void()> onTick;

 private:
  const int32_t _frequency;
};

// Clears what it counts, so each call tells only the ticks since the one before.
size_t CountTicks(std::vector<Tickable>& tickables) {
  size_t count = 0;
  for (Tickable& tickable : tickables) {
    count += tickable.deltas.size();
    tickable.deltas.clear();
  }
  return count;
}

}  // namespace

TEST(SparseUpdateManager, SpreadsAPeriodOverItsFrames) {
  SparseUpdateManager manager;
  std::vector<Tickable> tickables(30);
  for (Tickable& tickable : tickables) manager.Add(tickable);
  std::vector<size_t> counts;
  for (int frame = 0; frame < 6; ++frame) {
    // A period of 0.1 s has 6 frames of 1/60 s, so 30 objects make 5 a frame.
    manager.ManualTick(1 / 60.0f);
    counts.push_back(CountTicks(tickables));
  }
  EXPECT_EQ(counts, (std::vector<size_t>{5, 5, 5, 5, 5, 5}));

  // At 6.5 ms a frame, a period of 0.1 s has 16 frames. 15 frames are enough for all 30 objects, so the last stays
  // empty.
  SparseUpdateManager other;
  for (Tickable& tickable : tickables) other.Add(tickable);
  counts.clear();
  for (int frame = 0; frame < 17; ++frame) {
    other.ManualTick(0.0065f);
    counts.push_back(CountTicks(tickables));
  }
  // 0.1 / 0.0065 is about 15.4, rounded up to 16 frames, and 30 / 16 is rounded up to 2 objects.
  // The 17th frame starts the next period.
  EXPECT_EQ(counts, (std::vector<size_t>{2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 0, 2}));
}

TEST(SparseUpdateManager, RoundsFrequenciesUp) {
  // Pairs of the wanted and the real frequency. 3 is raised to 5 and 16 to 30; 60 is cut to 30,
  // and -1 is treated as 1.
  const std::pair<int32_t, int> cases[] = {{-1, 1}, {1, 1}, {2, 2}, {3, 5}, {6, 10}, {11, 15}, {16, 30}, {60, 30}};
  for (const auto& [wanted, expected] : cases) {
    Tickable tickable(wanted);
    ISparseTickable* const all[] = {&tickable};
    SparseUpdateManager manager(all);
    for (int frame = 0; frame < 600; ++frame) manager.ManualTick(1 / 60.0f);
    // 600 frames are 10 s, so a frequency of 5 gives about 50 ticks, 5 more or less. The last
    // delta may be off by little more than one frame.
    EXPECT_NEAR(tickable.deltas.size(), expected * 10, expected) << wanted;
    EXPECT_NEAR(tickable.deltas.back(), 1.0f / expected, 0.02f) << wanted;
  }
}

TEST(SparseUpdateManager, KeepsTimeForWeeks) {
  SparseUpdateManager manager;
  Tickable tickable;
  manager.Add(tickable);
  // Near a million seconds, neighbouring floats lie 0.0625 apart, so adding a frame of about 0.017
  // to a float sum would change nothing and updates would stop.
  manager.ManualTick(1e6f);
  tickable.deltas.clear();
  for (int frame = 0; frame < 600; ++frame) manager.ManualTick(1 / 60.0f);
  EXPECT_NEAR(tickable.deltas.size(), 100, 15);
}

TEST(SparseUpdateManager, ObjectsMayComeAndGoMeanwhile) {
  engine::LogCapture log;
  SparseUpdateManager manager;
  std::vector<Tickable> tickables(4);
  Tickable late(30);
  for (Tickable& tickable : tickables) manager.Add(tickable);
  manager.Add(tickables[0]);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Tickable is already added"), 1);
  // The first object removes all, itself included, while the manager is going through them, then
  // adds another and throws. The manager must survive all three.
  tickables[0].onTick = [&] {
    for (Tickable& tickable : tickables) manager.Remove(tickable);
    manager.Add(late);
    throw std::runtime_error("broken");
  };
  manager.ManualTick(1);
  manager.ManualTick(1);
  // The one tick is that of the first object: the others were removed before their turn, and
  // adding it twice didn't tick it twice.
  EXPECT_EQ(CountTicks(tickables), 1u);
  EXPECT_EQ(late.deltas.back(), 1);
}

TEST(Scheduler, CallsDueFunctionsByTheServersClock) {
  engine::ManualClock clock;
  Scheduler scheduler;
  std::string calls;
  // Due at once, but disposed before the first tick, so its x never shows. The results of the
  // other calls are dropped, which doesn't cancel them.
  const auto cancelled = scheduler.Schedule([&] { calls += "x"; }, Duration());
  scheduler.Schedule(
      [&] {
        calls += "a";
        scheduler.Schedule([&] { calls += "b"; }, Duration());
      },
      Duration::FromSeconds(10));
  scheduler.Schedule(
      [&] {
        calls += "!";
        // Throws on its first call, when calls is "!", and is tried again at the next tick. By
        // then calls is "!ab!", of size 4, so it ends normally and isn't called again.
        if (calls.size() < 4) throw std::runtime_error("broken");
      },
      Duration::FromSeconds(10));
  cancelled->Dispose();
  scheduler.SparseTick(0);
  EXPECT_EQ(calls, "");
  // Moves only the server's time by 10 s; the clock itself stands still.
  DateTimeUtils::SetDeltaUtc(clock.UtcNow() + Duration::FromSeconds(10));
  scheduler.SparseTick(0);
  // The function added last runs first, and its exception doesn't hold up the other. The b
  // scheduled meanwhile waits for the next tick.
  EXPECT_EQ(calls, "!a");
  scheduler.SparseTick(0);
  EXPECT_EQ(calls, "!ab!");
  scheduler.SparseTick(0);
  scheduler.Schedule([&] { calls += "x"; }, Duration());
  // Drops the waiting x, though it is already due.
  scheduler.Dispose();
  scheduler.SparseTick(0);
  EXPECT_EQ(calls, "!ab!");
  // Sets the offset back to zero for the tests that follow.
  DateTimeUtils::SetDeltaUtc(clock.UtcNow());
}

TEST(Scheduler, IsUpdatedByTheScopesBelowItsOwn) {
  engine::FrameHost frames;
  engine::ScopeBuilder loop;
  loop.Single<Scheduler>().As<ISparseTickable>();
  const std::unique_ptr<engine::Scope> loopScope = loop.Build();
  // The update manager lives in the child scope, the scheduler in the parent. It is ticked only if
  // the manager also collects objects from the scopes above.
  engine::ScopeBuilder state(loopScope.get());
  AddSparseUpdateManager(state);
  const std::unique_ptr<engine::Scope> stateScope = state.Build();
  bool isCalled = false;
  loopScope->Get<Scheduler>().Schedule([&] { isCalled = true; }, Duration());
  frames.Step(0.5);
  EXPECT_TRUE(isCalled);
}

TEST(CronScheduler, OpensForTheDuration) {
  const UtcTime start = UtcTime::FromDate(2026, 12, 22, 12);
  const CronScheduler daily("0 12 * * *", start, Duration::FromHours(2));
  // The start belongs to the opening, the end doesn't: with two hours from noon, 14:00 is already
  // closed.
  EXPECT_TRUE(daily.InTime(start));
  EXPECT_FALSE(daily.InTime(start - 1));
  EXPECT_FALSE(daily.InTime(start + Duration::FromHours(2)));
  EXPECT_EQ(daily.GetNextStartTime(), start + Duration::FromDays(1));
  EXPECT_EQ(daily.GetFirstStartTime(), start);

  engine::LogCapture log;
  const CronScheduler broken("at noon", start, Duration::FromHours(2));
  // The error comes from the constructor, which doesn't throw; the scheduler then never opens and
  // has no next start.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't parse cron expression (Expression=at noon)"), 1);
  EXPECT_FALSE(broken.InTime(start));
  EXPECT_FALSE(broken.GetNextStartTime());
}

TEST(TimeValues, ProgressAndLifeTimeAreCounted) {
  EXPECT_EQ(Progress::ConvertBytes(1023).Unit, Progress::Bytes::B);
  EXPECT_EQ(Progress::ConvertBytes(1024).Unit, Progress::Bytes::KB);
  EXPECT_EQ(Progress::ConvertBytes(3 * 1'048'576).Value, 3);
  // A total of zero gives 0 percent instead of a division by zero.
  EXPECT_EQ((Progress{5, 0}.GetPercent()), 0);
  EXPECT_EQ((Progress{1, 4}.GetPercent()), 25);

  // Starts at tick 100 and lasts 1 s, which is 10 ticks of 0.1 s: alive from 100 on, over at 110,
  // and not yet alive at 99.
  const LifeTime life{100, 1.0f};
  EXPECT_FALSE(life.IsAlive(99, 0.1f));
  EXPECT_TRUE(life.IsAlive(100, 0.1f));
  EXPECT_FALSE(life.IsAlive(110, 0.1f));
}

TEST(ScreenSleepManager, ScreenMaySleepWhenUntouched) {
  ConfigVarManager vars;
  // Registered and reset before the manager is built, so that it works with the default values.
  RegisterConfigVars(vars);
  vars.ResetAllToDefault();
  engine::FrameHost frames;
  bool isTouched = false;
  std::string asked;
  ScreenSleepManager manager({[&] { return isTouched; }, [&](bool never) { asked += never ? "awake " : "system "; }});
  const auto wait = [&](double seconds) {
    frames.Step(seconds);
    manager.Tick();
    // Hands over the requests since the last wait and empties the string, so a request that is
    // repeated or missing shows.
    return std::exchange(asked, {});
  };
  // The first tick may make a request of its own, which is thrown away here.
  wait(0);
  EXPECT_EQ(wait(29), "");
  isTouched = true;
  EXPECT_EQ(wait(10), "");
  isTouched = false;
  // The idle time counts from the last touch: 29 s are too short although 68 s have passed in all.
  // Two more seconds make 31, and the screen may sleep.
  EXPECT_EQ(wait(29), "");
  EXPECT_EQ(wait(2), "system ");
  isTouched = true;
  EXPECT_EQ(wait(1), "awake ");
  isTouched = false;
  manager.ForceNoSleep(true);
  manager.ForceNoSleep(true);
  EXPECT_EQ(wait(1000), "awake ");
  // One call releases the screen although it was forced twice, so the calls aren't counted. The
  // 1000 s before don't count as idle either: the sleep comes only after another 31 s.
  manager.ForceNoSleep(false);
  EXPECT_EQ(wait(29), "awake ");
  EXPECT_EQ(wait(2), "system ");
}

}  // namespace core
