/*
 * Writes user commands as a difference from a baseline and reads them back with the same baseline,
 * which both sides must share. The values show which precision survives the trip: velocity travels
 * in steps of 0.01, while the angles and numbers used here arrive unchanged.
 */
#include <gtest/gtest.h>

#include "battle/rules/state/UserCommands.h"
#include "engine/replication/BitStream.h"

namespace battle {

TEST(UserCommands, ArriveInSteps) {
  UserCommands commands, baseline;
  // The 0.019 is cut to 0.01 and not rounded to 0.02.
  commands.Velocity = {0.5f, 0.019f, -1};
  commands.LookYaw = 359.5f;
  commands.LookPitch = -12.25f;
  commands.Buttons.SetPressed(Buttons::Fire | Buttons::Reload | Buttons::SelectEquipSlot, true);
  commands.ActionIndex = -1;
  commands.TargetPlayerId = 300;
  // The baseline differs in fields that the commands also set, so old values must be replaced: the
  // Jump button may not show up in the result.
  baseline.Velocity.z = 0.3f;
  baseline.Buttons.SetAll(Buttons::Jump);

  engine::BitWriter writer;
  WriteUserCommands(writer, commands, baseline);
  engine::BitReader reader(writer.Data());
  UserCommands received;
  ReadUserCommands(reader, received, baseline);
  EXPECT_EQ(received.Velocity, engine::Vec3(0.5f, 0.01f, -1));
  EXPECT_EQ(received.LookYaw, 359.5f);
  EXPECT_EQ(received.LookPitch, -12.25f);
  // 1057 is 1024 + 32 + 1, one bit for each of the three pressed buttons.
  EXPECT_EQ(received.Buttons.GetAll(), 1057u);
  EXPECT_EQ(received.ActionIndex, -1);
  EXPECT_EQ(received.TargetPlayerId, 300);
}

TEST(UserCommands, VelocitySurvivesRepeatedSending) {
  // Covers each hundredth from -1 to 1. Cutting could lose a step where a float lies just below a
  // whole one, and commands sent on repeatedly would then slow down bit by bit.
  for (int step = -100; step <= 100; ++step) {
    UserCommands commands, received;
    commands.Velocity.x = static_cast<float>(step) * 0.01f;
    engine::BitWriter writer;
    WriteUserCommands(writer, commands, {});
    engine::BitReader reader(writer.Data());
    ReadUserCommands(reader, received, {});
    EXPECT_EQ(received.Velocity, commands.Velocity);
  }
}

}  // namespace battle
