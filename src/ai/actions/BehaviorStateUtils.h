#pragma once

#include "ai/agents/AIAgent.h"

namespace ai::BehaviorStateUtils {

// Wants the weapon of that slot in its hands, or out of them when it is there already, as a player would. False, and
// nothing happens, for slots that hold no weapons.
bool EquipWeaponSlot(AIAgent& agent, items::EquipmentSlotType slotType);

}  // namespace ai::BehaviorStateUtils
