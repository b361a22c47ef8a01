/*
 * Packs a player's commands for one tick into bits and unpacks them again, each value relative to
 * a baseline that both sides must share. The writer and the reader go through the fields in the
 * same order, so a change to one needs the same change in the other.
 */
#include "battle/rules/state/UserCommands.h"

#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/replication/LayoutRegistry.h"

namespace battle {

namespace {

constexpr float kSteps = 100;  // steps per unit of velocity

// Returns the number of steps in a velocity. The small offset makes sure that a received velocity gives the same number
// again, though 0.01 isn't exact.
int32_t Quantize(float value) {
  // The offset is a thousandth of a step, away from zero: 29 steps arrive as roughly 0.29 and
  // become about 29.001, not just under 29.
  return engine::Quantize(value + std::copysign(0.00001f, value), kSteps);
}

}  // namespace

void WriteUserCommands(engine::BitWriter& writer, const UserCommands& commands, const UserCommands& baseline) {
  for (const float engine::Vec3::*part : {&engine::Vec3::x, &engine::Vec3::y, &engine::Vec3::z})
    writer.PackedInt(Quantize(commands.Velocity.*part), Quantize(baseline.Velocity.*part));
  writer.PackedFloat(commands.LookYaw, baseline.LookYaw);
  writer.PackedFloat(commands.LookPitch, baseline.LookPitch);
  writer.PackedUInt(commands.Buttons.GetAll(), baseline.Buttons.GetAll());
  writer.PackedInt(commands.ActionIndex, baseline.ActionIndex);
  writer.PackedInt(commands.TargetPlayerId, baseline.TargetPlayerId);
}

void ReadUserCommands(engine::BitReader& reader, UserCommands& commands, const UserCommands& baseline) {
  // The baseline has to give the same steps here as it gave the writer, or the decoded velocity
  // would be off.
  for (float engine::Vec3::*part : {&engine::Vec3::x, &engine::Vec3::y, &engine::Vec3::z})
    commands.Velocity.*part = static_cast<float>(reader.PackedInt(Quantize(baseline.Velocity.*part))) * 0.01f;
  commands.LookYaw = reader.PackedFloat(baseline.LookYaw);
  commands.LookPitch = reader.PackedFloat(baseline.LookPitch);
  commands.Buttons.SetAll(reader.PackedUInt(baseline.Buttons.GetAll()));
  commands.ActionIndex = reader.PackedInt(baseline.ActionIndex);
  commands.TargetPlayerId = reader.PackedInt(baseline.TargetPlayerId);
}

void RegisterUserCommandsLayout(engine::LayoutRegistry& layouts) {
  layouts.Commands<UserCommands>(WriteUserCommands, ReadUserCommands);
}

}  // namespace battle
