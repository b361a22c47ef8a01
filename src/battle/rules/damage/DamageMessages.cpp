/*
 * Carries hits between server and clients. On the server, DamageEventReplicationSystem reads the
 * prepared event entities and sends each hit to its target and attacker, and melee blows to the
 * other human players too. On a client, RemoteDamageEventMessageClientHandler holds a message
 * until its tick is displayed, then creates a RemoteDamageEvent and records the push.
 * RemoteDamageEventProcessSystem removes such events after their second update. The Write and Read
 * pairs define the format and must change together.
 */
#include "battle/rules/damage/DamageMessages.h"

#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/DamageRules.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleSession.h"
#include "core/values/MathUtils.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/DataStreamUtils.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("RemoteDamageEventMessageClientHandler");

// Write and Read must use the same constant for a field, or the restored value is scaled wrongly.
// ImpactPower has steps of its own.
constexpr float kSteps = 1000;
constexpr float kPowerSteps = 100;

// Read must take the fields in exactly this order and with these widths, as nothing in the data
// marks where a field begins. Player ids keep their sign through the casts: -1 is written as
// 65535, and the cast to int16_t in Read makes it -1 again.
void Write(engine::BitWriter& writer, const RemoteDamageEventMessage& message) {
  writer.U16(static_cast<uint16_t>(message.TargetPlayerId));
  writer.U16(static_cast<uint16_t>(message.AssaulterPlayerId));
  writer.U64(message.ProjectileId);
  writer.U8(message.BodyPartId);
  writer.U8(message.ArmorHit ? 1 : 0);
  writer.U32(message.Tick);
  net::DataStreamUtils::WriteQuantizedFloat3(writer, message.HitPosition, kSteps);
  net::DataStreamUtils::WriteQuantizedFloat3(writer, message.Direction, kSteps);
  writer.I32(core::Quantization::Do(message.ImpactPower, kPowerSteps));
  writer.U8(static_cast<uint8_t>(message.ImpactType));
  writer.I32(core::Quantization::Do(message.Damage, kSteps));
}

void Read(engine::BitReader& reader, RemoteDamageEventMessage& message) {
  message.TargetPlayerId = static_cast<int16_t>(reader.U16());
  message.AssaulterPlayerId = static_cast<int16_t>(reader.U16());
  message.ProjectileId = reader.U64();
  message.BodyPartId = reader.U8();
  message.ArmorHit = reader.U8() == 1;
  message.Tick = reader.U32();
  message.HitPosition = net::DataStreamUtils::ReadQuantizedFloat3(reader, kSteps);
  message.Direction = net::DataStreamUtils::ReadQuantizedFloat3(reader, kSteps);
  message.ImpactPower = core::Quantization::Restore(reader.I32(), kPowerSteps);
  message.ImpactType = static_cast<items::DamageImpactType>(reader.U8());
  message.Damage = core::Quantization::Restore(reader.I32(), kSteps);
}

// The order is that of Read and not that of the struct, which declares HitMaterial last.
void Write(engine::BitWriter& writer, const HitEventMessage& message) {
  writer.I32(message.EffectDataId);
  writer.U32(message.Tick);
  writer.I32(message.HitMaterial);
  net::DataStreamUtils::WriteQuantizedFloat3(writer, message.HitPosition, kSteps);
  net::DataStreamUtils::WriteQuantizedFloat3(writer, message.HitNormal, kSteps);
}
void Read(engine::BitReader& reader, HitEventMessage& message) {
  message.EffectDataId = reader.I32();
  message.Tick = reader.U32();
  message.HitMaterial = reader.I32();
  message.HitPosition = net::DataStreamUtils::ReadQuantizedFloat3(reader, kSteps);
  message.HitNormal = net::DataStreamUtils::ReadQuantizedFloat3(reader, kSteps);
}

// Here too the order differs from the struct: ImpactPowerPercentage goes before Tick.
void Write(engine::BitWriter& writer, const DamageHitFromClientMessage& message) {
  writer.U64(message.ProjectileId);
  net::DataStreamUtils::WriteQuantizedFloat3(writer, message.HitPosition, kSteps);
  writer.U16(static_cast<uint16_t>(message.HitPlayerId));
  writer.U16(static_cast<uint16_t>(message.HitBodyPartId));
  writer.U16(static_cast<uint16_t>(message.HitBoxType));
  writer.U8(message.HitIndex);
  writer.U8(message.ImpactPowerPercentage);
  writer.U32(message.Tick);
}
void Read(engine::BitReader& reader, DamageHitFromClientMessage& message) {
  message.ProjectileId = reader.U64();
  message.HitPosition = net::DataStreamUtils::ReadQuantizedFloat3(reader, kSteps);
  message.HitPlayerId = static_cast<int16_t>(reader.U16());
  message.HitBodyPartId = static_cast<int16_t>(reader.U16());
  message.HitBoxType = static_cast<int16_t>(reader.U16());
  message.HitIndex = reader.U8();
  message.ImpactPowerPercentage = reader.U8();
  message.Tick = reader.U32();
}

// The lambdas pick the Write and Read overloads by the message type. A new message needs such a
// pair and a line in RegisterDamageLayouts.
template <class Message>
void AddLayout(engine::LayoutRegistry& layouts, const char* name, engine::Direction direction) {
  layouts.Call<Message>(name, direction)
      .Through([](engine::BitWriter& writer, const Message& message) { Write(writer, message); },
               [](engine::BitReader& reader, Message& message) { Read(reader, message); });
}

}  // namespace

void RegisterDamageLayouts(engine::LayoutRegistry& layouts) {
  AddLayout<RemoteDamageEventMessage>(layouts, "RemoteDamageEventMessage", engine::Direction::ToClient);
  AddLayout<HitEventMessage>(layouts, "HitEventMessage", engine::Direction::ToClient);
  AddLayout<DamageHitFromClientMessage>(layouts, "DamageHitFromClientMessage", engine::Direction::ToServer);
}

// --- Servers

void DamageEventReplicationSystem::Describe(engine::TypeBuilder<DamageEventReplicationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DamageEventReplicationSystem::Place(engine::SystemPlace& p) {
  // Runs before the command point of the damage groups, so the hits that DamageEventSystem has
  // marked for destruction still exist.
  p.In("ProcessMessageSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

void DamageEventReplicationSystem::InjectFrom(engine::Scope& scope) {
  // OnUpdate uses the session without a null check, so this must have run before the first update.
  scope.Get(_battleSession);
}
void DamageEventReplicationSystem::OnCreate() {
  _hits = NewQuery().All<DamageEvent>();
}

void DamageEventReplicationSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_hits, [&](Entity entity) {
    const DamageEvent& event = *world.Get<DamageEvent>(entity);
    const int32_t targetId = GetPlayerIdOrNone(world, event.Target);
    // The return ends the work on this hit only; the loop goes on with the next one.
    if (targetId == -1 || !world.Has<DamageLastHit>(event.Target)) return;
    // Nobody feels gas that a mask keeps out.
    if (event.DamageData.ImpactType == items::DamageImpactType::Radiation && event.DamageReduced <= 0) return;
    const int32_t assaulterId = GetPlayerIdOrNone(world, event.Assaulter);
    // The event has been through DamageEventSystem::Prepare, so Damage already includes the
    // distance and bot rules. The casts need player ids that fit into 16 bits and body part ids
    // that fit into 8.
    const RemoteDamageEventMessage message{.TargetPlayerId = static_cast<int16_t>(targetId),
                                           .AssaulterPlayerId = static_cast<int16_t>(assaulterId),
                                           .ProjectileId = event.ProjectileId,
                                           .BodyPartId = static_cast<uint8_t>(event.BodyPartId),
                                           .ArmorHit = event.ArmorHit,
                                           .Tick = event.Tick,
                                           .HitPosition = event.HitPosition,
                                           .Direction = event.Direction,
                                           .ImpactPower = DamageRules::CalculateImpactPowerFromDistance(event),
                                           .Damage = event.DamageData.Damage};
    // Skips a player who has no connection. Without an attacker the id is -1, and
    // GetPlayerConnection has to give a null entity for it.
    const auto tell = [&](int32_t playerId, bool isHidden) {
      const Entity connection = _battleSession->GetPlayerConnection(playerId);
      if (connection && !isHidden) engine::Call(Commands(), message, engine::To(connection));
    };
    tell(targetId, event.IsHiddenForTarget);
    tell(assaulterId, event.IsHiddenForAssaulter);
    if (!event.DamageData.IsMeleeDamage || !event.HitBoxEntity) return;  // wounds and falls have no impact to show
    // Filled by position, so these values follow the declaration order of HitEventMessage and not
    // the order in which Write sends them.
    const HitEventMessage blow{event.EffectDataId, event.Tick, event.HitPosition, event.HitNormal, event.HitMaterial};
    // If player 1 strikes player 2 while player 3 is in the battle, 2 and 3 get the blow. Player 2
    // gets it in addition to the damage message above.
    for (const int32_t playerId : _battleSession->GetHumanPlayerIds(BattleSession::Statuses::Normal))
      if (const Entity connection = _battleSession->GetPlayerConnection(playerId);
          connection && playerId != assaulterId)
        engine::Call(Commands(), blow, engine::To(connection));
  });
}

// --- Clients

void RemoteDamageEventMessageClientHandler::Describe(engine::TypeBuilder<RemoteDamageEventMessageClientHandler>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void RemoteDamageEventMessageClientHandler::Place(engine::SystemPlace& p) {
  p.In("ProcessMessageSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void RemoteDamageEventMessageClientHandler::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}
void RemoteDamageEventMessageClientHandler::OnCreate() {
  _messages = NewQuery().All<RemoteDamageEventMessage, engine::ReceivedFrom>();
}

void RemoteDamageEventMessageClientHandler::OnUpdate() {
  Each(_messages, [this](Entity request) { Handle(request); });
}

// An entity that is not destroyed here serves as the queue: it is looked at again in the next
// update, with all the checks repeated. Every other way out destroys it, or the message would be
// handled twice.
void RemoteDamageEventMessageClientHandler::Handle(Entity request) {
  engine::World& world = GetWorld();
  const RemoteDamageEventMessage message = *world.Get<RemoteDamageEventMessage>(request);
  // Also drops a message that was still waiting for its tick when its target died.
  if (_battleSession->IsPlayerIsDead(message.TargetPlayerId)) return Commands().Destroy(request);
  const Entity target = _battleSession->GetPlayerEntity(message.TargetPlayerId);
  if (!target) {
    Commands().Destroy(request);
    return kLog.Warn("Can't find damage target by player id (playerId={TargetPlayerId})", message.TargetPlayerId);
  }
  // May be missing, unlike GlobalGameTime, which Place requires; the id is then -1.
  const auto* localPlayer = world.Single<net::LocalPlayerId>();
  const int32_t localPlayerId = localPlayer ? localPlayer->Value : -1;
  Entity assaulter;
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  uint32_t shownTick = time.InterpolationTick;
  // The comparison with localPlayerId has to stay inside this check. Without a local player both
  // ids could be -1, and damage by nobody would count as the player's own hit.
  if (message.AssaulterPlayerId != -1) {
    assaulter = _battleSession->GetPlayerEntity(message.AssaulterPlayerId);
    if (!assaulter) {
      Commands().Destroy(request);
      return kLog.Warn("Can't find damage assaulter by player id (playerId={AssaulterPlayerId})",
                       message.AssaulterPlayerId);
    }
    // The player's own hits are timed by the predicted tick, hits by others by the interpolated
    // one, even if they strike the local player. With ticks 105 and 95, a message of tick 100 is
    // shown now if the player is the attacker, and otherwise waits until the interpolated tick is
    // 100.
    if (message.AssaulterPlayerId == localPlayerId) shownTick = time.PredictedTick;
  }
  if (shownTick < message.Tick) return;
  Commands().Destroy(request);
  const RemoteDamageEvent damage{.Target = target,
                                 .Assaulter = assaulter,
                                 .Direction = message.Direction,
                                 .Tick = message.Tick,
                                 .BodyPartId = message.BodyPartId,
                                 .ArmorHit = message.ArmorHit,
                                 .Damage = message.Damage};
  // The entity appears at the command point that ends the damage groups, just before
  // RemoteDamageEventProcessSystem runs.
  Commands().Add(Commands().Create(), damage);
  // Written at once and not through Commands. The entry has the tick of the message, so it merges
  // with a known push only if that one has the same tick, projectile and body part.
  DamageImpactUpdateSystem::AddOrUpdatePhysicsImpactData(world, target,
                                                         {.ProjectileId = message.ProjectileId,
                                                          .BodyPartId = message.BodyPartId,
                                                          .ImpactImpulse = message.Direction * message.ImpactPower,
                                                          .HitPosition = message.HitPosition,
                                                          .Tick = message.Tick});
}

void RemoteDamageEventProcessSystem::Describe(engine::TypeBuilder<RemoteDamageEventProcessSystem>& t) {
  t.Base<engine::System>();
}
void RemoteDamageEventProcessSystem::Place(engine::SystemPlace& p) {
  // Comes after the command point so that it sees new events in the update that creates them.
  // Running before it would start the count one update late.
  p.In("HandleDamageSystemGroup").After("EndProcessDamageEntityCommandBufferSystem").On(engine::WorldKind::Client);
}

void RemoteDamageEventProcessSystem::OnCreate() {
  _events = NewQuery().Any<RemoteDamageEvent, IsDeadEvent>();
}

// In its first update an event gets the tag, in the second it is destroyed. Both commands wait for
// the end of the simulation, so systems that run before that point can still read the event in its
// second update.
void RemoteDamageEventProcessSystem::OnUpdate() {
  Each(_events, [this](Entity event) {
    if (GetWorld().Has<HandledTag>(event)) {
      Commands().Destroy(event);
    } else {
      Commands().Add(event, HandledTag());
    }
  });
}

}  // namespace battle
