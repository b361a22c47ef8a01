#pragma once

namespace ai {
class AIAgent;
}

// Whether something that a bot does is to change.

// Another firearm is due: it holds none, one without any ammunition left, or one whose range doesn't suit the target.
namespace ai::TakeRangeWeaponConsideration {

// Leaves the choice in AIWeaponInfo, and is true until the bot holds it.
bool Execute(AIAgent& agent);
bool IsRangeWeaponNotEquipped(const AIAgent& agent);
bool HasNoAmmoLeftForWeapon(const AIAgent& agent);
bool IsEnemyOutOfRangeOfWeapon(const AIAgent& agent);

}  // namespace ai::TakeRangeWeaponConsideration

// It is hurt so much that it fights from cover, as its settings say.
namespace ai::FightFromCoverConsideration {

bool Execute(const AIAgent& agent);

}  // namespace ai::FightFromCoverConsideration
