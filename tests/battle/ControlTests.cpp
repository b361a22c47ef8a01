/*
 * Checks that AimingState wraps yaw, clamps pitch and cuts both to four decimals.
 */
#include <gtest/gtest.h>

#include "battle/character/AimingState.h"

namespace battle {

TEST(AimingState, KeepsItsAnglesInRange) {
  const struct {
    float yaw, pitch, expectedYaw, expectedPitch;
  } cases[] = {{-10, 95, 350, 90}, {360, -120, 0, -90}, {12.34567f, -1.23456f, 12.3456f, -1.2345f}};
  for (const auto& c : cases) {
    AimingState state{.Yaw = c.yaw, .Pitch = c.pitch};
    // Digits are cut, not rounded: -1.23456 becomes -1.2345, and yaw 360 becomes 0.
    state.ClampAndQuantizeAngles();
    EXPECT_EQ(state.Yaw, c.expectedYaw);
    EXPECT_EQ(state.Pitch, c.expectedPitch);
  }
}

}  // namespace battle
