#pragma once

namespace ai {
class AIAgent;
}

// Conditions for changing a bot's behaviour.

// The bot needs another firearm: it holds none, one without ammunition, or one with the wrong range for the target.
namespace ai::TakeRangeWeaponConsideration {

// Stores the chosen weapon in AIWeaponInfo, and returns true until the bot holds it.
bool Execute(AIAgent& agent);
bool IsRangeWeaponNotEquipped(const AIAgent& agent);
bool HasNoAmmoLeftForWeapon(const AIAgent& agent);
bool IsEnemyOutOfRangeOfWeapon(const AIAgent& agent);

}  // namespace ai::TakeRangeWeaponConsideration

// The bot is hurt so much that it has to fight from cover, according to its settings.
namespace ai::FightFromCoverConsideration {

bool Execute(const AIAgent& agent);

}  // namespace ai::FightFromCoverConsideration
