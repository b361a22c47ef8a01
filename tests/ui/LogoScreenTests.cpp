/*
 * Runs the logo screen in steps of 0.6 and checks that it reaches Idle, then Finished once
 * SetUpdateFinished has been called.
 */
#include "ScreenFixture.h"
#include "ui/lobby/LogoScreenController.h"

namespace ui {

using LogoScreenTest = ScreenTest;

TEST_F(LogoScreenTest, EndsHoweverLongAFrameTakes) {
  auto& screen = Show<LogoScreenController>("UI/Screens/LogoScreenView");
  for (int i = 0; i < 3; ++i) app.Step(0.6);
  ASSERT_EQ(screen.CurrentState(), LogoScreenController::AnimationState::Idle);
  screen.SetUpdateFinished();
  for (int i = 0; i < 3; ++i) app.Step(0.6);
  EXPECT_EQ(screen.CurrentState(), LogoScreenController::AnimationState::Finished);
}

}  // namespace ui
