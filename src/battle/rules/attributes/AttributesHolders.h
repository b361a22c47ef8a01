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

// The attributes of characters and weapons in a raid. Each has a host with a group of sources for everything that can
// change them; rules that run in every tick read the plain states instead, which are written when a group has changed.
namespace battle {

class BattleSession;

// Of a character. Its player has them from the moment when he joins, the character's entity as long as it is there.
struct CharacterAttributes {
  explicit CharacterAttributes(const items::IAttributeDataRepository& attributeDataRepository)
      : AttributeHost(attributeDataRepository) {}
  CharacterAttributes(const CharacterAttributes&) = delete;

  items::AttributeModificationsSourceGroup SkillsModifiers;
  items::AttributeModificationsSourceGroup EquipmentModifiers;
  items::AttributeModificationsSourceGroup ActiveWeaponModifiers;
  items::AttributeModificationsSourceGroup WeaponErgonomicsModifiers;
  items::AttributeModificationsSourceGroup BodyPartsModifiers;
  items::AttributeModificationsSourceGroup OverweightModifiers;
  items::AttributeModificationsSourceGroup EnvironmentModifiers;
  uint32_t EnvironmentVersion = 0;  // grows whenever they have changed
  items::AttributeHost AttributeHost;
};

// On characters: those of a server, and the player's own of a client.
struct CharacterAttributesHolder {
  std::shared_ptr<CharacterAttributes> Value;
};
// What the groups were made from.
struct CharacterAttributesHolderState {
  core::UniqueId ActiveEquipmentId;  // the item in its hands
  uint32_t WeaponItemChangeTick = 0;
  uint32_t LastHealthStatusHashCode = 0;
  uint32_t LastEnvironmentVersion = 0;
  uint32_t UpdatedTick = 0;  // when any of them changed last; 0: never made
};

// On characters with a holder, a moment later than that.
struct CharacterOverweightState {
  int32_t OverweightLevel = 0;  // 0 to 3
  float OverweightPercentage = 0;
  float CarryingWeight = 0;
  float CarryingWeightLimit = 0;
  uint32_t LastUpdateTick = 0;
};

// A player's attributes in a session, as screens and rules about items see them. His character joins them later.
class CharacterAttributesDataProvider final : public items::IAttributesDataProvider {
 public:
  CharacterAttributesDataProvider(const BattleSession& battleSession, int32_t playerId);

  // Once the session knows the player and his items: what holds for everybody who has such.
  void InitializeAttributeHostWithGlobals();

  const std::shared_ptr<CharacterAttributes>& Attributes() const { return _attributes; }
  const items::IReadOnlyAttributeHost& GetAttributeHost() const override { return _attributes->AttributeHost; }
  // All 0 while there is no character.
  float GetCarryingWeightLimit() const override { return State().CarryingWeightLimit; }
  float GetCarryingWeight() const override { return State().CarryingWeight; }
  int32_t GetOverweightLevel() const override { return State().OverweightLevel; }

 private:
  CharacterOverweightState State() const;

  const BattleSession& _battleSession;
  const int32_t _playerId;
  const std::shared_ptr<CharacterAttributes> _attributes;
};

// On weapons: those of a server, and the player's own of a client.
struct WeaponAttributes {
  explicit WeaponAttributes(const items::IAttributeDataRepository& attributeDataRepository);
  WeaponAttributes(const WeaponAttributes&) = delete;

  items::AttributeModificationsSourceGroup CharacterModifiers;  // all that its owner has
  items::AttributeModificationsSourceGroup ActiveWeaponModifiers;
  items::AttributeHost AttributeHost;
};
struct WeaponAttributesHolder {
  std::shared_ptr<WeaponAttributes> Value;
};
struct WeaponAttributesHolderState {
  core::UniqueId ActiveEquipmentId;  // the item that its sources came from
  uint32_t LastWeaponChangedTick = 0;
  uint32_t LastCharacterChangeTick = 0;
};

// What the simulation asks about a weapon in every tick.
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

  // What the host doesn't know is 0.
  void UpdateFrom(const items::IReadOnlyAttributeHost& attributeHost);
};

// With what others see of the characters' own.
void RegisterAttributesLayouts(engine::LayoutRegistry& layouts);

}  // namespace battle
