/*
 * Turns the server's two bullet messages into bits and back, and registers them as calls to
 * clients. The fields go out bare, one after the other, so each Read must take them in the order
 * and width in which its Write put them. Floats and vectors travel as whole steps of 1/kSteps,
 * which loses anything finer.
 */
#include "battle/rules/projectiles/ProjectileMessages.h"

#include "core/values/MathUtils.h"
#include "engine/math/Vector.h"
#include "engine/replication/LayoutRegistry.h"
#include "net/DataStreamUtils.h"

namespace battle {

using core::Quantization::Do;
using core::Quantization::Restore;
using net::DataStreamUtils::ReadQuantizedFloat3;
using net::DataStreamUtils::WriteQuantizedFloat3;

namespace {

// A speed of 1.5 travels as 15000. ProjectileSpawnSystem rounds with the same number, so position
// and speed arrive as the server itself uses them.
constexpr float kSteps = 10000;

float ReadFloat(engine::BitReader& reader) {
  return Restore(reader.I32(), kSteps);
}

void Write(engine::BitWriter& writer, const ProjectileSpawnMessage& message) {
  writer.U64(message.Id.AsValue());
  WriteQuantizedFloat3(writer, message.Position, kSteps);
  WriteQuantizedFloat3(writer, message.Direction, kSteps);
  // Read takes these four one by one in this order, so a new value must go in at the same place
  // there.
  for (float value : {message.Speed, message.Gravity, message.Zeroing, message.TrailStartDistance})
    writer.I32(Do(value, kSteps));
  writer.U8(message.TrailZeroingClipping ? 1 : 0);
}

void Read(engine::BitReader& reader, ProjectileSpawnMessage& message) {
  message.Id = ProjectileId(reader.U64());
  message.Position = ReadQuantizedFloat3(reader, kSteps);
  // Rounding each component leaves the length slightly off 1, so it is restored here.
  message.Direction = engine::Normalize(ReadQuantizedFloat3(reader, kSteps));
  message.Speed = ReadFloat(reader);
  message.Gravity = ReadFloat(reader);
  message.Zeroing = ReadFloat(reader);
  message.TrailStartDistance = ReadFloat(reader);
  message.TrailZeroingClipping = reader.U8() != 0;
}

void Write(engine::BitWriter& writer, const ProjectileHitMessage& message) {
  writer.U64(message.Id.AsValue());
  WriteQuantizedFloat3(writer, message.Position, kSteps);
  WriteQuantizedFloat3(writer, message.Normal, kSteps);
  // Signed, because hits use -1 for a bullet that left the world.
  writer.I32(message.Material);
  writer.U32(message.Tick);
}

void Read(engine::BitReader& reader, ProjectileHitMessage& message) {
  message.Id = ProjectileId(reader.U64());
  message.Position = ReadQuantizedFloat3(reader, kSteps);
  message.Normal = ReadQuantizedFloat3(reader, kSteps);
  message.Material = reader.I32();
  message.Tick = reader.U32();
}

// The message type picks the matching Write and Read above.
template <class Message>
void Register(engine::LayoutRegistry& layouts, const char* name) {
  layouts.Call<Message>(name, engine::Direction::ToClient)
      .Through([](engine::BitWriter& writer, const Message& message) { Write(writer, message); },
               [](engine::BitReader& reader, Message& message) { Read(reader, message); });
}

}  // namespace

void RegisterProjectileLayouts(engine::LayoutRegistry& layouts) {
  Register<ProjectileSpawnMessage>(layouts, "ProjectileSpawnMessage");
  Register<ProjectileHitMessage>(layouts, "ProjectileHitMessage");
}

}  // namespace battle
