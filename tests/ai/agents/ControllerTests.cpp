/*
 * Checks how MakeCommand turns the wishes of a bot, held in its inputs and button list, into the
 * UserCommands of one tick: a limited turn of the head, a velocity, pressed buttons and an action
 * index. The tests change the inputs or the controller's rotation between commands. Two further
 * tests cover the field of view check and the account ids of bots in AIUtils.
 */
#include <gtest/gtest.h>

#include "ai/agents/AIUtils.h"
#include "ai/agents/AiControllerSystems.h"
#include "engine/math/Vector.h"

namespace ai {

using battle::Buttons;
using battle::UserCommands;
using engine::Vec3;

namespace {

constexpr float kInterval = 1.0f / 30;

// A bot that faces ahead and turns by 6 degrees a tick.
class BotInput : public testing::Test {
 protected:
  BotInput() {
    inputs.LookDirection = inputs.MoveDirection = Vec3::Forward();
    // A multiplier of 1 gives 6 degrees per tick, which is 180 degrees per second at 30 ticks.
    inputs.TurnAroundSpeedMultiplier = inputs.ChangeDirectionSpeedMultiplier = 1;
    // While strafing, the angle between facing and moving picks the speed limit: 90 degrees lies
    // between 45 and 135 and counts as sideways, 180 counts as backwards.
    inputs.SideWalkAngleThreshold = 45;
    inputs.BackWalkAngleThreshold = 135;
    inputs.SideWalkMaxInputSpeed = 0.6f;
    inputs.BackWalkMaxInputSpeed = 0.3f;
    inputs.MoveSpeedModifier = 0.8f;
    controller.ControlModeType = battle::ControlModeType::ThirdPerson;
  }
  // Making a command doesn't turn the controller itself, so repeated calls start from the same
  // rotation. It does write LastMovingTick.
  UserCommands Command(uint32_t tick = 7) {
    return AiInputUpdateSystem::MakeCommand(controller, inputs, buttons, tick, kInterval, false);
  }

  AIControllerComponent controller;
  AIControllerInputs inputs;
  AIControllerButtonsList buttons;
};

}  // namespace

TEST_F(BotInput, TurnsItsHeadStepByStep) {
  // The target is 90 degrees to the right, but one tick allows 6. A positive pitch looks down.
  inputs.LookDirection = engine::Normalize(Vec3{1, -1, 0});
  EXPECT_NEAR(Command().LookYaw, 6, 0.01f);
  EXPECT_NEAR(Command().LookPitch, 45, 0.01f);  // the pitch follows at once
  // A turn to the left wraps around: 360 - 6 = 354.
  inputs.LookDirection = Vec3{-1, 0, 0};
  EXPECT_NEAR(Command().LookYaw, 354, 0.01f);
  // The target is atan(0.05) = 2.86 degrees away, less than one step, so the head stops there and
  // doesn't overshoot.
  inputs.LookDirection = Vec3{0.05f, 0, 1};
  EXPECT_NEAR(Command().LookYaw, 2.86f, 0.01f);
  inputs.LookDirection = Vec3{0, 0, -1};  // right behind the bot
  EXPECT_NEAR(Command().LookYaw, 6, 0.01f);
  inputs.LookDirection = {};  // no direction
  EXPECT_EQ(Command().LookYaw, 0);
}

TEST_F(BotInput, StandsUntilItFacesAboutWhereItGoes) {
  controller.LastMovingTick = 3;
  // DoMove is still off, so neither the velocity nor the tick of the last movement changes.
  EXPECT_EQ(Command().Velocity, Vec3());
  EXPECT_EQ(controller.LastMovingTick, 3u);

  inputs.DoMove = inputs.DoSprint = inputs.DoJump = true;
  // The way is 90 degrees off the facing. The bot stands and turns first, but the tick is recorded
  // because it wants to move.
  inputs.MoveDirection = Vec3::Right();
  EXPECT_EQ(Command().Velocity, Vec3());
  EXPECT_EQ(controller.LastMovingTick, 7u);

  // Now 30 degrees remain: close enough to walk at the modifier's 0.8, too far off to sprint or
  // jump.
  controller.Rotation = engine::Quat::Euler(0, 60, 0);
  UserCommands command = Command();
  EXPECT_NEAR(engine::Length(command.Velocity), 0.8f, 0.001f);
  EXPECT_FALSE(command.Buttons.IsPressed(Buttons::Sprint | Buttons::Jump));

  controller.Rotation = engine::Quat::Euler(0, 85, 0);
  command = Command();
  // The way leads along the world's x axis while the speed shows up on z, so the velocity is
  // relative to where the bot faces.
  EXPECT_NEAR(command.Velocity.z, 1, 0.01f);  // sprinting bots move at full speed
  EXPECT_TRUE(command.Buttons.IsPressed(Buttons::Sprint));
  EXPECT_TRUE(command.Buttons.IsPressed(Buttons::Jump));

  // Aiming rules out sprinting, which brings the modifier of 0.8 back.
  controller.ControlModeType = battle::ControlModeType::AimDownSight;
  command = Command();
  EXPECT_NEAR(engine::Length(command.Velocity), 0.8f, 0.001f);
  EXPECT_FALSE(command.Buttons.IsPressed(Buttons::Sprint));
}

TEST_F(BotInput, WalksSlowerSidewaysAndBackwards) {
  // Strafing lets the bot move at once without facing its way. The sideways and backward limits
  // cap the speed and aren't multiplied by the modifier: sideways gives 0.6, not 0.48.
  inputs.DoMove = inputs.DoStrafe = true;
  const struct {
    Vec3 direction;
    float speed;
  } cases[] = {{{0, 0, 1}, 0.8f}, {{1, 0, 0}, 0.6f}, {{0, 0, -1}, 0.3f}};
  for (const auto& [direction, speed] : cases) {
    inputs.MoveDirection = direction;
    const Vec3 velocity = Command().Velocity;
    EXPECT_NEAR(engine::Distance(velocity, direction * speed), 0, 0.001f) << direction.ToString();
  }
}

TEST_F(BotInput, PressesAllButtonsAndDoesTheFirstAction) {
  buttons = {{Buttons::Fire, 0}, {Buttons::SelectEquipSlot, 2}, {Buttons::Action, 5}};
  inputs.DoMove = inputs.DoSprint = true;
  const UserCommands command = Command();
  // The comparison is exact, so it also shows that Sprint is left out here, although DoSprint is
  // set and the bot faces its way.
  EXPECT_EQ(command.Buttons.GetAll(), uint32_t{Buttons::Fire} | Buttons::SelectEquipSlot | Buttons::Action);
  // Fire comes first but has index 0. The command carries the 2 of the next entry, and the 5 after
  // it is dropped.
  EXPECT_EQ(command.ActionIndex, 2);
}

TEST(AIUtils, FieldOfViewIsACone) {
  const float kDegrees = 3.1415927f / 180;
  // The angles are full openings in radians: 45 degrees to either side and 30 above or below the
  // height of the eyes.
  const AIUtils::FieldOfView view{
      .Position = {}, .EyePosition = {0, 1.7f, 0}, .VerticalAngle = 60 * kDegrees, .HorizontalAngle = 90 * kDegrees};
  // Places a point 10 m away on the ground plane, where 30 degrees make a height difference of
  // 5.77 m. That is why 5.7 passes and 5.9 fails.
  const auto at = [&](float yaw, float height) {
    return AIUtils::InFieldOfView(view, Vec3{10 * std::sin(yaw * kDegrees), height, 10 * std::cos(yaw * kDegrees)});
  };
  EXPECT_TRUE(at(44, 1));
  EXPECT_FALSE(at(46, 1));
  EXPECT_FALSE(at(180, 1));
  EXPECT_TRUE(at(-44, 1.7f + 5.7f));   // less than 30 degrees above the eyes
  EXPECT_FALSE(at(-44, 1.7f + 5.9f));  // more than 30 degrees above the eyes
  // Measured from the eyes this point is 7.6 m lower, about 37 degrees down.
  EXPECT_FALSE(at(0, -5.9f));
}

TEST(AIUtils, MarksAccountsOfBots) {
  // The fixed prefix marks the id as a bot's, while the rest differs from call to call.
  const core::UniqueId id = AIUtils::GetCharacterAccountId();
  EXPECT_TRUE(id.ToString().starts_with("bbbbbbbb-"));
  EXPECT_NE(id, AIUtils::GetCharacterAccountId());
}

}  // namespace ai
