#pragma once

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/damage/LimbUse.h"
#include "engine/base/Random.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/DamageSettingsData.h"
#include "net/time/GameTime.h"

namespace battle {

// On characters of servers: one entry for each disabled, jammed or leaking body part, until the part is sound again.
struct BodyPartStatusEffect {
  int32_t BodyPartId = 0;
  items::BodyPartStatus Status = items::BodyPartStatus::Normal;  // Disabled, Jammed or Leaking
  float DamageTimer = 0;                                         // seconds since the last damage
  LimbUse Use;
};
using BodyPartStatusEffects = engine::DynamicList<BodyPartStatusEffect>;

// For servers: damages characters that use arms and legs that don't work, and all the time those with leaking parts.
// The damage is a hit like any other.
class HandleBodyPartStatusDamageSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                               public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleBodyPartStatusDamageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // One body part with a bad status, in this tick.
  struct Sufferer {
    engine::Entity Character;
    const BodyPart& Part;
    BodyPartStatusEffect& Effect;
    float Summary;     // factor for the damage; not 1 if all parts of the kind have the status
    float Overweight;  // 0 to 1
  };

  void OnCreate() override;
  void OnUpdate() override;
  void AddEffects(engine::Entity character, BodyPartStatusEffects& effects);
  // False when the effect has ended.
  bool Update(engine::Entity character, BodyPartStatusEffect& effect);
  void HurtDisabledLeg(const Sufferer& sufferer);
  void HurtDisabledArm(const Sufferer& sufferer);
  void HurtJammedLeg(const Sufferer& sufferer);
  void HurtJammedArm(const Sufferer& sufferer);
  void HurtLeakingPart(const Sufferer& sufferer);
  void Pay(const Sufferer& sufferer, const items::DamageData& damageData, float multiplier, float minHealthAmount = 0);

  // Whether the damage for an activity that goes on is due: once in each period.
  bool IsDue(const Sufferer& sufferer, bool isActive, float period);

  engine::EntityQuery _characters;
  items::DisabledStatusDamageData _disabledSettings;  // damage each time, not a second, as in the next two fields
  items::JammedStatusDamageData _jammedSettings;
  items::LeakageStatusDamageData _leakageSettings;
  int32_t _rightArmBodyPartId = 0;
  engine::Xorshift32 _random;
  net::GameTime _time;
  bool _isEnabled = false;
};

}  // namespace battle
