#pragma once

#include <optional>
#include <span>
#include <vector>

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/DamageRules.h"
#include "battle/rules/state/LocomotionState.h"
#include "engine/base/Random.h"
#include "engine/scope/EntryPoints.h"

namespace items {
struct FallingDamageData;
}

namespace battle {

// For servers: applies the hits of the tick to health and body parts. HandleDeathServerSystem handles deaths.
class HandleDamageEventSystem final
    : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleDamageEventSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity character);
  // A hit without damage only changes which player gets the kill if the character dies.
  void HandleHarmlessHit(const DamageEvent& damageEvent, DamageLastHit& lastHit, bool hasBodyParts);
  void HandleHit(DamageEvent& damageEvent, DamageLastHit& lastHit, HealthState& health, std::span<BodyPart> parts,
                 DamageRules::HandleDamageContext& context);
  void AddItemUsageEvent(const DamageEvent& damageEvent);

  engine::EntityQuery _characters;
  std::vector<DamageEvent*> _hits;  // the hits on one character
  float _lastHitKillTrackingDuration = 0;
};

// For servers: applies the other effects of the tick's hits: body parts leak or jam, characters stagger or are stunned.
class HandleDamageEventEffectSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleDamageEventEffectSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(DamageEvent& damageEvent);
  void TryApplyStatusEffects(DamageEvent& damageEvent, BodyPart& bodyPart);
  void TryApplyStaminaBurnEffect(const DamageEvent& damageEvent);
  void TryApplyKnockBackEffect(const DamageEvent& damageEvent);
  void TryApplyStunEffect(const DamageEvent& damageEvent);

  std::vector<DamageEvent*> _hits;
  engine::Xorshift32 _random;
  bool _isEnabled = false;
};

// On characters of servers: how deep the character falls.
struct DamageByFallingState {
  LocomotionPhase LastLocomotionPhase{};
  std::optional<float> PreviousY;  // at the end of the last phase; nothing for a new character
  float FallingOriginY = 0;        // the highest point of the fall
  bool IsFalling = false;
};

// For servers: hurts characters that land after a deep fall, and kills those that have fallen out of the map.
class HandleBodyPartFallingDamageSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                                public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleBodyPartFallingDamageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ApplyDamageFromFalling(engine::Entity character, float fallingHeight);
  void EndFallOutOfMap(engine::Entity character);
  DamageEvent MakeHit(engine::Entity character, const items::DamageData& damage);

  engine::EntityQuery _characters;
  const items::FallingDamageData* _fallingDamageSettings = nullptr;
  engine::Xorshift32 _random;
  bool _isEnabled = false;
};

}  // namespace battle
