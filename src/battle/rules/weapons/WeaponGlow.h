#pragma once

#include "items/data/GameplayConstantsData.h"

namespace battle {

// On every firearm: how it fires by itself, and how its WeaponGlow tells of that.
struct AutoShootGeneralSettings {
  items::AutoShootSettings Value;
};

}  // namespace battle
