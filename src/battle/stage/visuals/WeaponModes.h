#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

// How a weapon is held. Its models follow, and so does the simulation, which calls these types Weapon::GripMode and
// WeaponTypeInfo::WeaponSide.
namespace battle {

enum class WeaponGripMode : int32_t { Normal = 0, AimDownSight = 1, Aiming = 2 };

// The side of the body on which a weapon hangs while it isn't in the hands.
enum class WeaponSide : int32_t { Right = 0, Left = 1 };
void Describe(engine::TypeBuilder<WeaponSide>& t);

}  // namespace battle
