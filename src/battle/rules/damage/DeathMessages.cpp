/*
 * Carries a character's death from the server to the clients. DeathMessageUtils packs lost parts
 * and the last impacts into an IsDeadMessage and unpacks them again, while Write and Read define
 * its form on the wire. On the client, the system finds the character of each received message,
 * gives it the dead state and tag, restores its parts and impacts, and raises an IsDeadEvent.
 */
#include "battle/rules/damage/DeathMessages.h"

#include <algorithm>

#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/session/BattleSession.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("IsDeadMessageClientHandleSystem");

// Both limits hold for packing and for reading. The counts travel as one byte, so neither limit
// may exceed 255.
constexpr int kMaxDismemberedParts = 30;
constexpr int kMaxImpacts = 12;

void WriteVector(engine::BitWriter& writer, engine::Vec3 value) {
  for (const float part : {value.x, value.y, value.z}) writer.F32(part);
}
engine::Vec3 ReadVector(engine::BitReader& reader) {
  engine::Vec3 value;
  for (float* part : {&value.x, &value.y, &value.z}) *part = reader.F32();
  return value;
}

// The data has no field names or lengths, so Read must take the same fields in the same order and
// widths. A change here needs the same change there.
void Write(engine::BitWriter& writer, const IsDeadMessage& message) {
  writer.I32(message.PlayerId);
  writer.I32(message.KilledByPlayerId);
  writer.I32(static_cast<int32_t>(message.AnimationDirection));
  writer.I32(static_cast<int32_t>(message.AnimationType));
  writer.I32(message.DeathRandomizer);
  writer.U8(message.EnableRagdollInstantly ? 1 : 0);
  writer.U16(message.ExperienceEarned);
  writer.U8(static_cast<uint8_t>(message.Dismembered.Count()));
  for (const auto& part : message.Dismembered) {
    writer.U8(part.BodyPartId);
    writer.U8(static_cast<uint8_t>(part.JointTypes));
  }
  writer.U8(static_cast<uint8_t>(message.OnDeathImpacts.Count()));
  for (const auto& impact : message.OnDeathImpacts) {
    WriteVector(writer, impact.Position);
    WriteVector(writer, impact.Impulse);
    writer.U64(impact.ProjectileId);
    writer.U8(impact.BodyPartId);
  }
}

// A count above the limit marks the reader as failed and gives 0, so the lists are never resized
// beyond their limit by received data. For impacts, 12 passes and 13 fails.
int ReadCount(engine::BitReader& reader, int max) {
  const int count = reader.U8();
  if (count <= max) return count;
  reader.Fail();
  return 0;
}

void Read(engine::BitReader& reader, IsDeadMessage& message) {
  message.PlayerId = reader.I32();
  message.KilledByPlayerId = reader.I32();
  message.AnimationDirection = static_cast<IsDeadState::AnimationSide>(reader.I32());
  message.AnimationType = static_cast<IsDeadState::AnimationType>(reader.I32());
  message.DeathRandomizer = reader.I32();
  message.EnableRagdollInstantly = reader.U8() != 0;
  message.ExperienceEarned = reader.U16();
  message.Dismembered.Resize(ReadCount(reader, kMaxDismemberedParts));
  for (auto& part : message.Dismembered) {
    part.BodyPartId = reader.U8();
    part.JointTypes = static_cast<BodyPartJointType>(reader.U8());
  }
  message.OnDeathImpacts.Resize(ReadCount(reader, kMaxImpacts));
  for (auto& impact : message.OnDeathImpacts) {
    impact.Position = ReadVector(reader);
    impact.Impulse = ReadVector(reader);
    impact.ProjectileId = reader.U64();
    impact.BodyPartId = reader.U8();
  }
}

}  // namespace

// Binds the message to the two functions above, in the direction of the client only.
void RegisterDeathLayouts(engine::LayoutRegistry& layouts) {
  layouts.Call<IsDeadMessage>("IsDeadMessage", engine::Direction::ToClient).Through(Write, Read);
}

// --- DeathMessageUtils

void DeathMessageUtils::WriteDismemberData(const BodyPartsList& parts, IsDeadMessage& message) {
  for (const BodyPart& part : parts) {
    if (!part.IsDismembered()) continue;
    // A 31st lost part ends the loop with a warning. The first 30 stay in the message.
    if (message.Dismembered.Count() == kMaxDismemberedParts)
      return kLog.Warn("Amount of dismembered body parts is out of buffer capacity");
    // Ids travel as one byte, so they have to lie between 0 and 255.
    message.Dismembered.Add({static_cast<uint8_t>(part.Id), part.DismemberedJointTypes});
  }
}

// Parts that the message doesn't list keep their joints, and listed ids that the character doesn't
// have are skipped.
void DeathMessageUtils::ReadDismemberData(BodyPartsList& parts, const IsDeadMessage& message) {
  for (const auto& dismembered : message.Dismembered)
    if (BodyPart* part = FindBodyPart(parts, dismembered.BodyPartId))
      part->DismemberedJointTypes = dismembered.JointTypes;
}

void DeathMessageUtils::WriteImpactData(const PhysicsImpacts& impacts, uint32_t deathTick, IsDeadMessage& message) {
  for (const PhysicsImpactData& impact : impacts) {
    // Only hits from the tick of the death are sent; older ones are left out.
    if (impact.Tick != deathTick) continue;
    const auto part = static_cast<uint8_t>(impact.BodyPartId);
    if (message.OnDeathImpacts.Count() < kMaxImpacts) {
      message.OnDeathImpacts.Add({impact.HitPosition, impact.ImpactImpulse, impact.ProjectileId, part});
      continue;
    }
    // The pellets of a shotgun can hit more often. The body still gets their whole push.
    const auto known = std::ranges::find(message.OnDeathImpacts, part, &IsDeadMessage::ImpactData::BodyPartId);
    // With 12 entries taken, a 13th impact on part 5 adds its impulse to the first entry for part
    // 5, which keeps its position and projectile. If part 5 has no entry, packing stops here and
    // the remaining impacts are left out too.
    if (known == message.OnDeathImpacts.end()) return kLog.Warn("Amount of incoming impacts is out of buffer capacity");
    known->Impulse += impact.ImpactImpulse;
  }
}

// The message has no tick for its impacts, so they all get the one passed in.
void DeathMessageUtils::ReadImpactData(PhysicsImpacts& impacts, const IsDeadMessage& message, uint32_t tick) {
  impacts.Clear();  // earlier hits don't push the body
  for (const auto& impact : message.OnDeathImpacts)
    DamageImpactUpdateSystem::AddOrUpdatePhysicsImpactData(
        impacts, {impact.ProjectileId, impact.BodyPartId, impact.Impulse, impact.Position, tick});
}

// --- IsDeadMessageClientHandleSystem

void IsDeadMessageClientHandleSystem::Describe(engine::TypeBuilder<IsDeadMessageClientHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void IsDeadMessageClientHandleSystem::Place(engine::SystemPlace& p) {
  p.In("ProcessMessageSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void IsDeadMessageClientHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}
void IsDeadMessageClientHandleSystem::OnCreate() {
  _messages = NewQuery().All<IsDeadMessage, engine::ReceivedFrom>();
}

void IsDeadMessageClientHandleSystem::OnUpdate() {
  Each(_messages, [this](Entity request) {
    const IsDeadMessage& message = *GetWorld().Get<IsDeadMessage>(request);
    const Entity character = _battleSession->GetPlayerEntity(message.PlayerId);
    // The message is left in place while its player has no entity, so the next update tries it
    // again. The return leaves the lambda only, and other messages are still handled.
    if (!character) return;
    // Handle still reads the message after this, so the removal has to wait in the command buffer.
    Commands().Destroy(request);
    Handle(character, message);
  });
}

void IsDeadMessageClientHandleSystem::Handle(Entity character, const IsDeadMessage& message) {
  engine::World& world = GetWorld();
  // The client's own interpolation tick is the time of death here. State and impacts both get it,
  // so they can be matched by tick.
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.InterpolationTick;
  kLog.Info("Death event handled (playerId={PlayerId};Tick={Tick})", message.PlayerId, tick);

  const auto* known = world.Get<IsDeadState>(character);
  // If the character already has a dead state, its direction, type, position and randomizer are
  // kept and just the tick is renewed. Otherwise the state is built from the message and the
  // character's present position.
  IsDeadState state = known ? *known
                            : IsDeadState{.ImpactSide = message.AnimationDirection,
                                          .DeathType = message.AnimationType,
                                          .DeathPosition = PoseOf(world, character).position,
                                          .DeathRandomizer = message.DeathRandomizer,
                                          .EnableRagdollInstantly = message.EnableRagdollInstantly};
  state.Tick = tick;
  Commands().Add(character, state);
  Commands().Add(character, IsDeadTag());
  if (auto* parts = world.Get<BodyPartsList>(character)) DeathMessageUtils::ReadDismemberData(*parts, message);
  // Parts and impacts are both optional on a character; without them, that piece of the message is
  // passed over.
  if (auto* impacts = world.Get<PhysicsImpacts>(character)) DeathMessageUtils::ReadImpactData(*impacts, message, tick);
  // The killer can be an empty entity if that player has none here. The body part comes from the
  // first impact and is 0 without impacts, so 0 alone doesn't prove a hit on part 0.
  // DiedFromDismember is set as soon as the message lists any lost part.
  Commands().Add(
      Commands().Create(),
      IsDeadEvent{.Dead = character,
                  .KilledBy = _battleSession->GetPlayerEntity(message.KilledByPlayerId),
                  .BodyPartId = message.OnDeathImpacts.IsEmpty() ? uint8_t{} : message.OnDeathImpacts[0].BodyPartId,
                  .DiedFromDismember = !message.Dismembered.IsEmpty(),
                  .Experience = message.ExperienceEarned});
}

}  // namespace battle
