#pragma once

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/Health.h"
#include "engine/scope/EntryPoints.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

class BattleSession;

// From the server to the player who was hit and to the player who has hit.
struct RemoteDamageEventMessage {
  int16_t TargetPlayerId = 0;
  int16_t AssaulterPlayerId = 0;  // -1: nobody
  uint64_t ProjectileId = 0;
  uint8_t BodyPartId = 0;
  bool ArmorHit = false;
  uint32_t Tick = 0;
  engine::Vec3 HitPosition;
  engine::Vec3 Direction;
  float ImpactPower = 0;
  items::DamageImpactType ImpactType = items::DamageImpactType::Undefined;
  float Damage = 0;  // before armor reduces it
};

// From the server to everybody but the attacker: a blow has struck, which his own client has shown at once.
struct HitEventMessage {
  int32_t EffectDataId = 0;  // see HitEvent
  uint32_t Tick = 0;
  engine::Vec3 HitPosition;
  engine::Vec3 HitNormal;
  int32_t HitMaterial = 0;
};

// From the client of a player who has hit another player. The server checks it, see DamageHitFromClientHandleSystem.
struct DamageHitFromClientMessage {
  uint64_t ProjectileId = 0;
  engine::Vec3 HitPosition;
  int16_t HitPlayerId = 0;
  int16_t HitBodyPartId = 0;
  int16_t HitBoxType = 0;
  uint8_t HitIndex = 0;  // among the hits of one step of the flight
  uint32_t Tick = 0;
  uint8_t ImpactPowerPercentage = 0;  // 0 to 100
};

void RegisterDamageLayouts(engine::LayoutRegistry& layouts);

// On clients, an entity of its own for two updates: a hit by the player or on the player.
struct RemoteDamageEvent {
  engine::Entity Target;
  engine::Entity Assaulter;
  engine::Vec3 Direction;
  uint32_t Tick = 0;
  uint8_t BodyPartId = 0;
  bool ArmorHit = false;
  float Damage = 0;

  bool IsHeadShot() const { return BodyPart::IsHead(BodyPartId); }
};
// On clients, an entity of its own for two updates: a character has died.
struct IsDeadEvent {
  engine::Entity Dead;
  engine::Entity KilledBy;  // null: nobody
  uint8_t BodyPartId = 0;
  bool DiedFromDismember = false;
  int32_t Experience = 0;  // earned by the killer

  bool IsHeadShot() const { return BodyPart::IsHead(BodyPartId); }
};

class DamageEventReplicationSystem final
    : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(DamageEventReplicationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _hits;
  const BattleSession* _battleSession = nullptr;
};

// Shows a hit when its tick is displayed: at once for the player's own character, a moment later for other characters.
class RemoteDamageEventMessageClientHandler final
    : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(RemoteDamageEventMessageClientHandler)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity request);

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

// Removes each RemoteDamageEvent and IsDeadEvent after its second update.
class RemoteDamageEventProcessSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(RemoteDamageEventProcessSystem)
  static void Place(engine::SystemPlace& p);

  struct HandledTag {};

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _events;
};

}  // namespace battle
