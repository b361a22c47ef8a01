/*
 * Keeps the health of a body part and its status flags in step. Damage and repair set the health,
 * let CheckHealthStatus derive Damaged and Disabled from it and then cut the values to steps of
 * 1/100. The other flags don't follow from the health and are left alone by these methods.
 */
#include "items/model/BodyPartState.h"

#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

void BodyPartState::CheckHealthStatus() {
  auto set = [this](BodyPartStatus flag, bool value) { Status = value ? Status | flag : Status & ~flag; };
  // With a maximum of 100, a health of 99 sets Damaged and 100 clears it. At 99.5 neither branch
  // runs and the flag stays as it was.
  if (MaxHealth - Health >= 1) {
    set(BodyPartStatus::Damaged, true);
  } else if (Health >= MaxHealth) {
    Health = MaxHealth;
    set(BodyPartStatus::Damaged, false);
  }
  if (Health <= 0) Health = 0;
  set(BodyPartStatus::Disabled, Health == 0);
}

float BodyPartState::ApplyDamage(float damage, bool canBeDisabled, bool canBeLethal, float minHealthAmount) {
  const float before = Health;
  float left = before - damage;
  // With 50 health, 80 damage and a minimum of 10, -30 is raised to 10 and the method returns 40.
  // With only 5 health before, the floor is 5 and nothing is lost.
  if (!canBeLethal) left = engine::MaxFirst(left, engine::MinFirst(minHealthAmount, before));
  Health = left = engine::MaxFirst(left, 0);
  CheckHealthStatus();
  Health = engine::Trim(Health, kQuantization);
  MaxHealth = engine::Trim(MaxHealth, kQuantization);
  // Comes after CheckHealthStatus, which would set the flag again at zero health.
  if (!canBeDisabled) Status = Status & ~BodyPartStatus::Disabled;
  return engine::MaxFirst(before - left, 0);
}

void BodyPartState::ApplyRepair(float repairHealth) {
  SetHealth(engine::MinFirst(Health + repairHealth, MaxHealth), MaxHealth);
}

void BodyPartState::SetHealth(float health, float maxHealth) {
  Health = health;
  MaxHealth = maxHealth;
  CheckHealthStatus();
  Health = engine::Trim(Health, kQuantization);
  MaxHealth = engine::Trim(MaxHealth, kQuantization);
}

void BodyPartState::RemoveStatus(BodyPartStatus status) {
  // A mixed request is refused as a whole: Leaking together with Damaged leaves Leaking set too.
  if (!HasStatus(status, BodyPartStatus::Damaged | BodyPartStatus::Disabled)) Status = Status & ~status;
}

void BodyPartState::Reset() {
  *this = CreateDefault(engine::Trim(MaxHealth, kQuantization));
}

void Describe(engine::TypeBuilder<BodyPartStatus>& t) {
  using enum BodyPartStatus;
  t.Value("Normal", Normal);
  t.Value("Damaged", Damaged);
  t.Value("Jammed", Jammed);
  t.Value("Leaking", Leaking);
  t.Value("Disabled", Disabled);
  t.Value("Destroyed", Destroyed);
}

void BodyPartState::Describe(engine::TypeBuilder<BodyPartState>& t) {
  t.TypeId("BodyPartsStatesDto").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
  t.Field("Health", &BodyPartState::Health).Key(0);
  t.Field("MaxHealth", &BodyPartState::MaxHealth).Key(1);
  t.Field("Status", &BodyPartState::Status).Key(2);
  t.Field("IsDismembered", &BodyPartState::IsDismembered).Key(3);
}

}  // namespace items
