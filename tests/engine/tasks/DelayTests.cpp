/*
 * Moves a clock by hand to show that a delay of 100 ms still waits in a frame begun after 99 and
 * ends as the frame at 100 begins.
 */
#include <gtest/gtest.h>

#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskHost.h"
#include "engine/testing/ManualClock.h"

namespace engine {

TEST(Delay, EndsInTheFirstFrameAfterItsTime) {
  ManualClock clock;
  tasks::ClaimMainThread();
  Task<> delay = Delay(100);
  clock.Advance(Duration::FromMilliseconds(99));
  tasks::BeginFrame({1});
  EXPECT_FALSE(delay.IsFinished());
  clock.Advance(Duration::FromMilliseconds(1));
  tasks::BeginFrame({2});
  EXPECT_TRUE(delay.IsFinished());
  tasks::EndFrames();
}

}  // namespace engine
