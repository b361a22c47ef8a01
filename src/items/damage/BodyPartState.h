#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace items {

// Flags.
enum class BodyPartStatus : int32_t { Normal = 0, Damaged = 1, Jammed = 2, Leaking = 4, Disabled = 8, Destroyed = 16 };
void Describe(engine::TypeBuilder<BodyPartStatus>& t);

constexpr BodyPartStatus operator|(BodyPartStatus a, BodyPartStatus b) {
  return static_cast<BodyPartStatus>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr BodyPartStatus operator&(BodyPartStatus a, BodyPartStatus b) {
  return static_cast<BodyPartStatus>(static_cast<int32_t>(a) & static_cast<int32_t>(b));
}
constexpr BodyPartStatus operator~(BodyPartStatus a) {
  return static_cast<BodyPartStatus>(~static_cast<int32_t>(a));
}
constexpr bool HasStatus(BodyPartStatus status, BodyPartStatus anyOf) {
  return (status & anyOf) != BodyPartStatus::Normal;
}

// How a part of a body is, wherever that is kept: in the item, on a character, in a DTO.
struct BodyPartState {
  ENGINE_RECORD(BodyPartState)
  float Health = 0;
  float MaxHealth = 0;
  BodyPartStatus Status = BodyPartStatus::Normal;
  bool IsDismembered = false;

  // Rules that change the health cut it to so many steps.
  static constexpr float kQuantization = 100;

  static BodyPartState CreateDefault(float maxHealth) { return {maxHealth, maxHealth}; }

  // Makes Damaged and Disabled fit the health; less than one point missing counts as none.
  void CheckHealthStatus();
  // Gives the health that it took. What isn't lethal leaves `minHealthAmount`, or what there was if that is less.
  float ApplyDamage(float damage, bool canBeDisabled, bool canBeLethal, float minHealthAmount);
  void ApplyRepair(float repairHealth);
  void SetHealth(float health, float maxHealth);
  // Nothing happens to flags given together with Damaged or Disabled, which follow from the health.
  void RemoveStatus(BodyPartStatus status);
  void Reset();  // as good as new

  friend constexpr bool operator==(const BodyPartState&, const BodyPartState&) = default;
};

}  // namespace items
