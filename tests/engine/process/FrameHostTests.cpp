/*
 * Checks how FrameHost turns frame times into fixed steps.
 */
#include <gtest/gtest.h>

#include "engine/process/FrameHost.h"

namespace engine {

TEST(FrameHost, LongFramesOweAtMostEightFixedSteps) {
  FrameHost host;
  int steps = 0;
  Subscription fixed = host.Attach(FrameStep::Fixed, "fixed", [&] { ++steps; });
  // Unused time carries over: 0.016 s owes nothing, a second 0.016 s owes one step. Steps beyond
  // eight are dropped, so little is owed after 5 s.
  const std::pair<double, int> frames[] = {{0.016, 0}, {0.016, 1}, {0.17, 8}, {5.0, 8}, {0.019, 1}, {0.0, 0}};
  for (auto [seconds, wanted] : frames) {
    steps = 0;
    host.Step(seconds);
    EXPECT_EQ(steps, wanted) << seconds;
  }
}

}  // namespace engine
