#pragma once

#include <cstdint>

#include "items/damage/DamageData.h"

namespace battle {

// On the entity that thinks for a character: the rules that this kind of bot has.
struct AIControllerSettings {
  int32_t ExperienceForKill = 0;
  bool EnableFriendlyFire = false;
  bool EnableInfiniteMagazine = false;
  float LeakageApplyChanceMultiplier = 0;
  float JammedApplyChanceMultiplier = 0;
  float GrenadeReactionMinTimeout = 0;
  float GrenadeReactionMaxTimeout = 0;
  bool OverrideMeleeDamageData = false;
  bool OverrideMeleeDamageEffect = false;
  items::DamageData MeleeDamageData;
  items::DamageEffectData MeleeDamageEffectData;
  bool OverrideFirearmDamageData = false;
  bool OverrideFirearmDamageEffect = false;
  items::DamageData FirearmDamageData;
  items::DamageEffectData FirearmDamageEffectData;
};

}  // namespace battle
