#pragma once

#include <cstdint>

#include "engine/base/Flags.h"
#include "engine/types/TypeInfo.h"

namespace items {

// The kinds of damage that a body part has. Flags.
enum class BodyPartStatus : int32_t { Normal = 0, Damaged = 1, Jammed = 2, Leaking = 4, Disabled = 8, Destroyed = 16 };
void Describe(engine::TypeBuilder<BodyPartStatus>& t);
ENGINE_FLAGS(BodyPartStatus);
constexpr bool HasStatus(BodyPartStatus status, BodyPartStatus anyOf) {
  return HasAny(status, anyOf);
}

// The state of a body part, for all places that store it: items, characters, DTOs.
struct BodyPartState {
  ENGINE_RECORD(BodyPartState)
  float Health = 0;
  float MaxHealth = 0;
  BodyPartStatus Status = BodyPartStatus::Normal;
  bool IsDismembered = false;

  // The rules for damage and repair cut health to steps of 1/100.
  static constexpr float kQuantization = 100;

  static BodyPartState CreateDefault(float maxHealth) { return {maxHealth, maxHealth}; }

  // Makes Damaged and Disabled fit the health. A loss of less than one point doesn't count as damage.
  void CheckHealthStatus();
  // Returns the lost health. Non-lethal damage leaves `minHealthAmount`, or the previous health if that was less.
  float ApplyDamage(float damage, bool canBeDisabled, bool canBeLethal, float minHealthAmount);
  void ApplyRepair(float repairHealth);
  void SetHealth(float health, float maxHealth);
  // Does nothing for a combination with Damaged or Disabled, which follow from the health.
  void RemoveStatus(BodyPartStatus status);
  void Reset();  // full health and no damage

  friend constexpr bool operator==(const BodyPartState&, const BodyPartState&) = default;
};

}  // namespace items
