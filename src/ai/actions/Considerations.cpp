/*
 * Decides from a bot's state whether it should change its weapon or fight from cover. The weapon
 * check also acts: it stores its choice as the preferred weapon in AIWeaponInfo and on later calls
 * compares that choice with the weapon in hand, so it keeps reporting true until the change is
 * done. The cover check changes nothing; it compares health and body part states in the world with
 * the limits in the bot's settings.
 */
#include "ai/actions/Considerations.h"

#include <algorithm>

#include "ai/agents/AIAgent.h"
#include "ai/spawn/AIItemsUtils.h"
#include "battle/rules/damage/Health.h"
#include "engine/entity/World.h"

namespace ai {

using core::UniqueId;

// --- TakeRangeWeaponConsideration

namespace TakeRangeWeaponConsideration {

static bool FindPreferredFirearm(AIAgent& agent) {
  UniqueId firearmId;
  const float distance = agent.EnemyInfo ? agent.EnemyInfo->Distance : 0;
  // When the search for the real distance fails, it is repeated for distance 0, the value that is
  // also used without a target.
  if (!AIItemsUtils::TryGetPreferredFirearm(agent, distance, firearmId) &&
      !AIItemsUtils::TryGetPreferredFirearm(agent, 0, firearmId))
    return false;
  // The best firearm is already in hand, so there is nothing to change and the preferred weapon
  // stays as it was.
  if (firearmId == agent.WeaponInfo.ActiveWeaponItemId()) return false;
  agent.WeaponInfo.SetPreferredWeaponItemId(firearmId);
  return true;
}

bool Execute(AIAgent& agent) {
  constexpr float kSecondsBetweenChanges = 3;
  AIWeaponInfo& weapon = agent.WeaponInfo;
  if (AIItemsUtils::GetWeaponSlotType(agent, weapon.PreferredWeaponItemId()) == items::EquipmentSlotType::None)
    weapon.SetPreferredWeaponItemId({});  // the bot has lost this weapon
  const UniqueId& preferredId = weapon.PreferredWeaponItemId();
  if (!preferredId.IsEmpty() && preferredId != weapon.ActiveWeaponItemId()) return true;
  // Only the range check has to wait 3 seconds after a change; otherwise a target moving across a
  // range limit could make the bot swap weapons again and again.
  const bool isDue = IsRangeWeaponNotEquipped(agent) || HasNoAmmoLeftForWeapon(agent) ||
                     (IsEnemyOutOfRangeOfWeapon(agent) &&
                      agent.DataSource.DurationSinceTick(weapon.WeaponChangeTick()) > kSecondsBetweenChanges);
  return isDue && FindPreferredFirearm(agent);
}

bool IsRangeWeaponNotEquipped(const AIAgent& agent) {
  return agent.Controller.IsDisarmed || agent.WeaponState.IsMeleeWeaponActive;
}

bool HasNoAmmoLeftForWeapon(const AIAgent& agent) {
  // An empty weapon is no reason by itself while ammunition for it is left.
  return agent.WeaponState.IsOutOfAmmo() && !AIItemsUtils::HasAmmoForFirearm(agent, agent.Controller.ActiveEquipmentId);
}

bool IsEnemyOutOfRangeOfWeapon(const AIAgent& agent) {
  return agent.EnemyInfo && (agent.EnemyInfo->Distance > agent.WeaponInfo.MaxRangeAttackDistance() ||
                             agent.EnemyInfo->Distance < agent.WeaponInfo.MinRangeAttackDistance());
}

}  // namespace TakeRangeWeaponConsideration

// --- FightFromCoverConsideration

namespace FightFromCoverConsideration {

static bool IsBelow(float health, float maxHealth, float percentage) {
  // The limit is a fraction: 25 of 100 gives 0.25, which is below 0.5. A maximum of 0 counts as no
  // health, which avoids a division by 0.
  return (maxHealth > 0 ? health / maxHealth : 0) < percentage;
}

static bool IsAnyAffected(const battle::BodyPartsList& parts, const std::vector<int32_t>& ids, const auto& isAffected) {
  return std::ranges::any_of(parts, [&](const battle::BodyPart& part) {
    return std::ranges::find(ids, part.Id) != ids.end() && isAffected(part);
  });
}

bool Execute(const AIAgent& agent) {
  using items::BodyPartStatus;
  const engine::World& world = agent.DataSource.World();
  const auto* health = world.Get<battle::HealthState>(agent.CharacterEntity);
  const auto* parts = world.Get<battle::BodyPartsList>(agent.CharacterEntity);
  if (!agent.Settings.AllowFightFromCover || !health || !parts) return false;

  const AISettingsData::FightFromCoverSettingsData& settings = agent.Settings.FightFromCoverSettings;
  if (IsBelow(health->Health, battle::GetMaxHealth(*parts), settings.OverallHealthPercentage)) return true;
  const auto isHurt = [&](const battle::BodyPart& part) {
    return IsBelow(part.State.Health, part.State.MaxHealth, settings.BodyPartHealthPercentage);
  };
  if (settings.TrackBodyPartHealth && IsAnyAffected(*parts, settings.TrackingHealthBodyPartIds, isHurt)) return true;

  const auto ifTracked = [](bool isTracked, BodyPartStatus status) {
    return isTracked ? status : BodyPartStatus::Normal;
  };
  // The enabled states are joined in one value, so the parts are searched once for all of them.
  const BodyPartStatus tracked = ifTracked(settings.IsBodyPartLeaking, BodyPartStatus::Leaking) |
                                 ifTracked(settings.IsBodyPartJammed, BodyPartStatus::Jammed) |
                                 ifTracked(settings.IsBodyPartDisabled, BodyPartStatus::Disabled);
  return settings.TrackBodyPartStatus && IsAnyAffected(*parts, settings.TrackingStatusBodyPartIds,
                                                       [&](const battle::BodyPart& part) { return part.Has(tracked); });
}

}  // namespace FightFromCoverConsideration
}  // namespace ai
