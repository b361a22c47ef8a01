#pragma once

#include "ai/agents/AIAgent.h"

// Steps that several actions and states take.
namespace ai {
class NavmeshManager;
}

namespace ai::BehaviorStateUtils {

// Whether the target is near, but not to be seen.
bool CanStartAmbushOnCloseInvisibleEnemy(const AIAgent& agent);

// Sets out for that position. False when no way leads there, or hardly any is left to go.
bool MoveToPosition(NavmeshManager& navmeshManager, AIAgent& agent, engine::Vec3 targetPosition, bool isSprint,
                    float moveSpeedModifier);
// The same, however near it is.
bool MoveToClosePosition(NavmeshManager& navmeshManager, AIAgent& agent, engine::Vec3 targetPosition, bool isSprint,
                         float moveSpeedModifier);

// Asks for a way to the best place of that kind around the position, unless the agent still waits for another answer.
// True in the turn in which the answer is there; the agent's InfluenceMapPath is empty when there is no such place.
bool FindPlace(AIAgent& agent, InfluenceMapPointType pointType, engine::Vec3 position, engine::Vec3 focusPoint);

// The best firearm for that distance, or in a melee its melee weapon. Empty when it has none.
core::UniqueId FindPreferredWeapon(const AIAgent& agent, float distance);
// Wants that weapon in its hands. False when it has none.
bool TakePreferredWeapon(AIAgent& agent, float distance);
// Wants the weapon of that slot in its hands, or out of them when it is there already, as a player would. False, and
// nothing happens, for slots that hold no weapons.
bool EquipWeaponSlot(AIAgent& agent, items::EquipmentSlotType slotType);

}  // namespace ai::BehaviorStateUtils
