#pragma once

#include <cstdint>

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterState.h"
#include "engine/scope/EntryPoints.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

class BattleSession;

// From the server to everybody: a character has died.
struct IsDeadMessage {
  struct DismemberedPart {
    uint8_t BodyPartId = 0;
    BodyPartJointType JointTypes = BodyPartJointType::None;
  };
  struct ImpactData {
    engine::Vec3 Position;
    engine::Vec3 Impulse;
    uint64_t ProjectileId = 0;
    uint8_t BodyPartId = 0;
  };

  int32_t PlayerId = 0;
  int32_t KilledByPlayerId = 0;  // -1: nobody
  IsDeadState::AnimationSide AnimationDirection = IsDeadState::AnimationSide::Undefined;
  IsDeadState::AnimationType AnimationType{};
  int32_t DeathRandomizer = 0;
  bool EnableRagdollInstantly = false;
  uint16_t ExperienceEarned = 0;                     // by the killer
  engine::DynamicList<DismemberedPart> Dismembered;  // at most 30
  engine::DynamicList<ImpactData> OnDeathImpacts;    // at most 12
};

void RegisterDeathLayouts(engine::LayoutRegistry& layouts);

// Converts between a dead character's components and an IsDeadMessage.
namespace DeathMessageUtils {

void WriteDismemberData(const BodyPartsList& parts, IsDeadMessage& message);
void ReadDismemberData(BodyPartsList& parts, const IsDeadMessage& message);
void WriteImpactData(const PhysicsImpacts& impacts, uint32_t deathTick, IsDeadMessage& message);
void ReadImpactData(PhysicsImpacts& impacts, const IsDeadMessage& message, uint32_t tick);

}  // namespace DeathMessageUtils

// For clients: lets characters die as the server's messages say. A message for an unknown character waits for it.
class IsDeadMessageClientHandleSystem final
    : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(IsDeadMessageClientHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity character, const IsDeadMessage& message);

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

}  // namespace battle
