#pragma once

#include <cstdint>
#include <span>

#include "battle/rules/damage/DamageEvent.h"
#include "battle/rules/damage/Health.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}
namespace items {
struct DamageSettingsData;
class Equipment;
class Item;
}  // namespace items

// What characters wear takes hits for them, as long as it lasts.
namespace battle {

class BattleSession;

struct ArmorState {
  static constexpr float kQuantization = 1000;

  int32_t ArmorClass = 0;  // of a new one
  float MaxDurability = 0;
  float Durability = 0;                   // in steps of 1/1000
  float DecreaseArmorClassThreshold = 0;  // the part of the durability below which the class falls; 0: never

  void SetDurability(float durability);
  float DurabilityPercentage() const;  // 0 to 1, in steps of 1/1000
};

// On characters: a piece of armor, and the parts of the body that it covers. Clients have them, too.
struct WornArmor {
  core::UniqueId Id;  // of the item
  ArmorState State;
  uint32_t TickDurabilityEnded = 0;  // 0 while there is some left
  bool RemoveAtDurabilityEnded = false;
};
using ArmorsList = engine::DynamicList<WornArmor>;
struct ArmorLink {
  uint8_t Index = 0;  // in the list above
  uint8_t BodyPartId = 0;
};
using ArmorLinks = engine::DynamicList<ArmorLink>;

void RegisterArmorLayouts(engine::LayoutRegistry& layouts);

// On characters: how often luck lets them pierce armor.
struct DamageMiracle {
  uint32_t MiracleTriggeredTick = 0;  // 0: never
  float MiracleCooldownTimeout = 0;   // seconds
  float MiracleArmorPiercedChanceThreshold = 0;
};
// And how often it makes their hits jam or tap what they strike.
struct DamageEffectMiracle {
  uint32_t MiracleTriggeredTick = 0;
  float MiracleCooldownTimeout = 0;
  float MiracleLeakageAppliedChanceThreshold = 0;
  float MiracleJammedAppliedChanceThreshold = 0;
};
// Seconds until the next one; none left: it can happen.
template <class Miracle>
float GetMiracleCooldown(const Miracle& miracle, const net::GameTime& gameTime) {
  return miracle.MiracleTriggeredTick == 0
             ? 0
             : miracle.MiracleCooldownTimeout - gameTime.DurationSinceTick(miracle.MiracleTriggeredTick);
}

namespace ArmorUtils {

int32_t CalculateArmorCurrentClass(int32_t initialArmorClass, float durabilityPercentage,
                                   float armorClassDecreaseDurabilityThreshold);
int32_t CalculateArmorCurrentClass(const ArmorState& state);
// 0 to 1. The chances are those of a class that is so much above the shot's; the last one holds beyond.
float CalculateArmorPiercingResistance(int32_t currentArmorClass, int32_t armorPiercingClass,
                                       std::span<const float> penetrationChances);

// What gets through pierced armor, in whole points. The factors are those of the classes from 0 on.
float CalculatePenetratedDamageReduction(float incomingDamage, int32_t currentArmorClass,
                                         std::span<const float> reductions);

// Marks the event when armor covers the part that it strikes. Either list may be null.
void DetectArmorHit(DamageEvent& damageEvent, const ArmorLinks* links, const ArmorsList* armors);

}  // namespace ArmorUtils

// Servers: shots pierce armor or don't, and wear it out either way.
class DamageReductionUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DamageReductionUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnUpdate() override;
  // False when no armor is in the way.
  bool Reduce(DamageEvent& damageEvent);
  bool IsArmorPierced(const DamageEvent& damageEvent, float resistance, DamageMiracle& miracle);

  const items::DamageSettingsData* _damageSettings = nullptr;
};

// Servers: the lists above follow the equipment.
class CharacterArmorUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterArmorUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  const BattleSession* _battleSession = nullptr;
};

// The items wear out as the lists say, on clients only those of the player's own character.
class ArmorSynchronizationSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ArmorSynchronizationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// Servers: some armor flies off when it is worn out.
class ArmorShootOffSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                  public engine::IInjectable {
 public:
  ENGINE_TYPE(ArmorShootOffSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ShootOff(engine::Entity character, items::Item& item);

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
