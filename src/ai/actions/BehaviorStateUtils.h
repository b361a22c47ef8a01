#pragma once

#include "ai/agents/AIAgent.h"

// Functions that several actions and states of bots use.
namespace ai {
class NavmeshManager;
}

namespace ai::BehaviorStateUtils {

// Whether the target is near but invisible.
bool CanStartAmbushOnCloseInvisibleEnemy(const AIAgent& agent);

// Starts moving to that position. False without a path, or when the bot is almost there.
bool MoveToPosition(NavmeshManager& navmeshManager, AIAgent& agent, engine::Vec3 targetPosition, bool isSprint,
                    float moveSpeedModifier);
// The same, without a minimum distance.
bool MoveToClosePosition(NavmeshManager& navmeshManager, AIAgent& agent, engine::Vec3 targetPosition, bool isSprint,
                         float moveSpeedModifier);

// Requests a path to the best place of that kind around the position, unless the bot still waits for another result.
// True in the turn in which the result arrives; the agent's InfluenceMapPath is empty when there is no such place.
bool FindPlace(AIAgent& agent, InfluenceMapPointType pointType, engine::Vec3 position, engine::Vec3 focusPoint);
// Drops what the bot has searched before: those places are near where it was then. Call it when an action starts.
void ForgetPlaces(AIAgent& agent);

// The bot's best firearm for that distance, or its melee weapon at close range. Empty when it has none.
core::UniqueId FindPreferredWeapon(const AIAgent& agent, float distance);
// Makes the bot change to that weapon. False when it has none.
bool TakePreferredWeapon(AIAgent& agent, float distance);
// Makes the bot take the weapon of that slot in its hands, or put it away if it is already there. False, without any
// effect, for slots without weapons.
bool EquipWeaponSlot(AIAgent& agent, items::EquipmentSlotType slotType);

}  // namespace ai::BehaviorStateUtils
