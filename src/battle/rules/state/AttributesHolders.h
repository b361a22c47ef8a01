#pragma once

#include <cstdint>
#include <memory>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/attributes/AttributeHost.h"
#include "items/attributes/AttributeModificationsData.h"
#include "items/attributes/IAttributesDataProvider.h"

namespace engine {
class LayoutRegistry;
}

// The attributes of characters and weapons in a raid. Each host has groups of modifiers, one for each kind of cause.
// Rules that run in every tick read the plain states instead, which are updated when a group has changed.
namespace battle {

class BattleSession;

// A character's attributes. They exist from the moment when the player joins, before the character's entity.
struct CharacterAttributes {
  explicit CharacterAttributes(const items::IAttributeDataRepository& attributeDataRepository);
  CharacterAttributes(const CharacterAttributes&) = delete;

  items::AttributeModificationsSourceGroup SkillsModifiers;
  items::AttributeModificationsSourceGroup EquipmentModifiers;
  items::AttributeModificationsSourceGroup ActiveWeaponModifiers;
  items::AttributeModificationsSourceGroup WeaponErgonomicsModifiers;
  items::AttributeModificationsSourceGroup BodyPartsModifiers;
  items::AttributeModificationsSourceGroup OverweightModifiers;
  items::AttributeModificationsSourceGroup EnvironmentModifiers;
  uint32_t EnvironmentVersion = 0;  // grows with each change of EnvironmentModifiers
  items::AttributeHost AttributeHost;
};

// On every character of a server, and on the player's own character of a client.
struct CharacterAttributesHolder {
  std::shared_ptr<CharacterAttributes> Value;
};
// The state from which the character's groups of modifiers were made last.
struct CharacterAttributesHolderState {
  core::UniqueId ActiveEquipmentId;  // the item in the character's hands
  uint32_t WeaponItemChangeTick = 0;
  uint32_t LastHealthStatusHashCode = 0;
  uint32_t LastEnvironmentVersion = 0;
  uint32_t UpdatedTick = 0;  // when any group changed last; 0: never made
};

// On characters that have a CharacterAttributesHolder; added shortly after it.
struct CharacterOverweightState {
  int32_t OverweightLevel = 0;  // 0 to 3
  float OverweightPercentage = 0;
  float CarryingWeight = 0;
  float CarryingWeightLimit = 0;
  uint32_t LastUpdateTick = 0;
};

// A player's attributes in a session, for screens and rules about items. Works before the player's character exists.
class CharacterAttributesDataProvider final : public items::IAttributesDataProvider {
 public:
  CharacterAttributesDataProvider(const BattleSession& battleSession, int32_t playerId);

  // Adds the modifiers that hold for all people. Call it once the session knows the player and the player's items.
  void InitializeAttributeHostWithGlobals();

  const std::shared_ptr<CharacterAttributes>& Attributes() const { return _attributes; }
  const items::IReadOnlyAttributeHost& GetAttributeHost() const override { return _attributes->AttributeHost; }
  // The weight and the level are 0 while the player has no character.
  float GetCarryingWeightLimit() const override { return State().CarryingWeightLimit; }
  float GetCarryingWeight() const override { return State().CarryingWeight; }
  int32_t GetOverweightLevel() const override { return State().OverweightLevel; }

 private:
  CharacterOverweightState State() const;

  const BattleSession& _battleSession;
  const int32_t _playerId;
  const std::shared_ptr<CharacterAttributes> _attributes;
};

// A weapon's attributes: on all weapons of a server, and on those of the player's own character of a client.
struct WeaponAttributes {
  explicit WeaponAttributes(const items::IAttributeDataRepository& attributeDataRepository);
  WeaponAttributes(const WeaponAttributes&) = delete;

  items::AttributeModificationsSourceGroup CharacterModifiers;  // all modifiers of the weapon's owner
  items::AttributeModificationsSourceGroup ActiveWeaponModifiers;
  items::AttributeHost AttributeHost;
};
struct WeaponAttributesHolder {
  std::shared_ptr<WeaponAttributes> Value;
};
struct WeaponAttributesHolderState {
  core::UniqueId ActiveEquipmentId;  // the item from which the modifiers were taken
  uint32_t LastWeaponChangedTick = 0;
  uint32_t LastCharacterChangeTick = 0;
};

// The attributes of a weapon that the simulation reads in every tick.
struct WeaponAttributesState {
  float FirearmReloadDurationMultiplier = 0;
  float WeaponChangeDurationMultiplier = 0;
  float MeleeAttackAnimationSpeedMultiplier = 0;
  float MeleeAttackCooldownTimeMultiplier = 0;
  float ConeOfFireStabilizationMultiplier = 0;
  float VerticalRecoilStabilizationMultiplier = 0;
  float HorizontalRecoilStabilizationMultiplier = 0;
  float ZeroingDistanceMultiplier = 0;
  float ReloadMagazineWithSingleCartridgeDuration = 0;
  float ShotSoundMaxDistanceMultiplier = 0;
  float DecreaseDamageDistanceMultiplier = 0;
  float DismemberChanceMultiplier = 0;
  float DismemberChanceFalloffByDistanceMultiplier = 0;
  float ConeOfFireMinAngle = 0;
  float ConeOfFireMaxAngle = 0;

  // Attributes that the host doesn't know become 0.
  void UpdateFrom(const items::IReadOnlyAttributeHost& attributeHost);
};

// Also registers the attributes of characters that other players see.
void RegisterAttributesLayouts(engine::LayoutRegistry& layouts);

}  // namespace battle
