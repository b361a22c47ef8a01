#pragma once

#include <cstdint>

#include "items/model/DamageData.h"

namespace battle {

// On the entity of the AI that controls a character: the rules for this kind of bot.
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
