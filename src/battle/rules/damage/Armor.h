#pragma once

#include <cstdint>
#include <span>

#include "battle/rules/damage/Health.h"
#include "battle/rules/state/DamageEvent.h"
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

// Armor takes hits for the character that wears it, until it is worn out.
namespace battle {

class BattleSession;

struct ArmorState {
  static constexpr float kQuantization = 1000;

  int32_t ArmorClass = 0;  // of the undamaged armor
  float MaxDurability = 0;
  float Durability = 0;                   // in steps of 1/1000
  float DecreaseArmorClassThreshold = 0;  // the part of the durability below which the armor class falls; 0: never

  // Infinite armor keeps its durability.
  void SetDurability(float durability);
  bool IsInfinite() const;
  float DurabilityPercentage() const;  // 0 to 1, in steps of 1/1000
};

// On characters of servers and clients: a piece of armor. ArmorLinks tell which parts of the body it covers.
struct WornArmor {
  core::UniqueId Id;  // the armor's item
  ArmorState State;
  uint32_t TickDurabilityEnded = 0;  // 0 while the armor has durability left
  bool RemoveAtDurabilityEnded = false;
  float ItemDurability = 0;  // for servers: the item's durability as it was last copied
};
using ArmorsList = engine::DynamicList<WornArmor>;
struct ArmorLink {
  uint8_t Index = 0;  // in the ArmorsList
  uint8_t BodyPartId = 0;
};
using ArmorLinks = engine::DynamicList<ArmorLink>;

void RegisterArmorLayouts(engine::LayoutRegistry& layouts);

// On characters: how often luck lets their shots pierce armor.
struct DamageMiracle {
  uint32_t MiracleTriggeredTick = 0;  // 0: never
  float MiracleCooldownTimeout = 0;   // seconds
  float MiracleArmorPiercedChanceThreshold = 0;
};
// On characters: how often luck lets their hits jam body parts, or make them leak.
struct DamageEffectMiracle {
  uint32_t MiracleTriggeredTick = 0;
  float MiracleCooldownTimeout = 0;
  float MiracleLeakageAppliedChanceThreshold = 0;
  float MiracleJammedAppliedChanceThreshold = 0;
};
// Seconds until luck can help again; 0 or less: it can now.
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
// 0 to 1. `penetrationChances[i]` is for an armor class that is `i` above the shot's; the last chance holds beyond.
float CalculateArmorPiercingResistance(int32_t currentArmorClass, int32_t armorPiercingClass,
                                       std::span<const float> penetrationChances);

// The damage that gets through pierced armor, in whole points. `reductions` has a factor for each class from 0 on.
float CalculatePenetratedDamageReduction(float incomingDamage, int32_t currentArmorClass,
                                         std::span<const float> reductions);

// Marks the event when armor covers the body part that the hit strikes. Either list may be null.
void DetectArmorHit(DamageEvent& damageEvent, const ArmorLinks* links, const ArmorsList* armors);

}  // namespace ArmorUtils

// For servers: decides which shots pierce armor, and wears the armor out in either case.
class DamageReductionUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DamageReductionUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnUpdate() override;
  // False when the struck body part has no armor.
  bool Reduce(DamageEvent& damageEvent);
  bool IsArmorPierced(const DamageEvent& damageEvent, float resistance, DamageMiracle& miracle);

  const items::DamageSettingsData* _damageSettings = nullptr;
};

// For servers: updates ArmorsList and ArmorLinks when the equipment changes.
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

// Copies the durability from ArmorsList to the items; on clients only for the player's own character. On servers, it
// first adds what an operation has repaired meanwhile.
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

// For servers: armor of some kinds falls off the character when it is worn out.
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
