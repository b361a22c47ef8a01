/*
 * Builds the attribute hosts of characters and weapons, links them to their groups of modifiers,
 * and copies results into plain states. A player's provider creates the character's attributes at
 * once and shares them by pointer; the global modifiers come in a second step, when the session
 * knows the player. Weight and overweight level don't come from the host but from a component on
 * the player's entity. The layouts at the end choose which fields of the states are replicated.
 */
#include "battle/rules/state/AttributesHolders.h"

#include <array>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/LayoutRegistry.h"
#include "items/components/SessionInfoComponent.h"
#include "meta/attributes/AttributeModificationsUtils.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("CharacterAttributesDataProvider");

// The host is the last member of the class, so the groups exist before it is built and are
// destroyed after it. Keep that order when adding a group.
CharacterAttributes::CharacterAttributes(const items::IAttributeDataRepository& attributeDataRepository)
    : AttributeHost(attributeDataRepository) {
  // A group has to be in this list to be registered with the host; declaring it as a member isn't
  // enough.
  for (auto* group : {&SkillsModifiers, &EquipmentModifiers, &ActiveWeaponModifiers, &WeaponErgonomicsModifiers,
                      &BodyPartsModifiers, &OverweightModifiers, &EnvironmentModifiers})
    AttributeHost.RegisterAttributeModificationSourceGroup(*group);
}

// The session must already have its attribute repository, because the pointer is dereferenced
// right here. The pointer to the attributes is const, so everyone who takes it from this provider
// shares the same object for the provider's whole life.
CharacterAttributesDataProvider::CharacterAttributesDataProvider(const BattleSession& battleSession, int32_t playerId)
    : _battleSession(battleSession),
      _playerId(playerId),
      _attributes(std::make_shared<CharacterAttributes>(
          *battleSession.GetLoadableRepositoryManager().GetRepository<items::IAttributeDataRepository>())) {}

// An unknown player is passed over silently, while a known player without an account item is
// logged as an error. In both cases the host gets no global modifiers, and nothing here tries
// again later.
void CharacterAttributesDataProvider::InitializeAttributeHostWithGlobals() {
  const BattleSession::Player* player = _battleSession.FindPlayer(_playerId);
  if (!player) return;
  CharacterAttributes& attributes = *_attributes;
  if (player->AccountItem) {
    const items::ItemPtr sessionInfo =
        items::ItemUtils::CreateSessionInfoItem(_battleSession.GetPlayersCountConfiguration());
    // These are plain pointers without ownership: the player keeps the account item alive, and the
    // local sessionInfo keeps the other one alive until the call below has returned.
    const std::array requirementItems{player->AccountItem.get(), sessionInfo.get()};
    meta::AttributeModificationsUtils::InitializeAttributeHostWithGlobals(
        attributes.AttributeHost,
        *_battleSession.GetLoadableRepositoryManager().GetRepository<items::IAttributeModificationsDataRepository>(),
        requirementItems);
  } else {
    kLog.Error("Can't create account item while refresh attribute host (playerId={playerId})", _playerId);
  }
}

// Looked up anew on each call and returned as a copy, so the getters follow the current entity and
// hold no pointer into the world. Without the component, a default state with zeros is returned.
CharacterOverweightState CharacterAttributesDataProvider::State() const {
  const engine::World& world = _battleSession.EntityManager();
  const auto* state = world.Get<CharacterOverweightState>(_battleSession.GetPlayerEntity(_playerId));
  return state ? *state : CharacterOverweightState();
}

WeaponAttributes::WeaponAttributes(const items::IAttributeDataRepository& attributeDataRepository)
    : AttributeHost(attributeDataRepository) {
  AttributeHost.RegisterAttributeModificationSourceGroup(CharacterModifiers);
  AttributeHost.RegisterAttributeModificationSourceGroup(ActiveWeaponModifiers);
}

void WeaponAttributesState::UpdateFrom(const items::IReadOnlyAttributeHost& host) {
  using Id = items::AttributeId;
  using State = WeaponAttributesState;
  // The table covers every field of the struct, so an update leaves no old value behind. A new
  // field needs a row here, or it keeps its initial 0. Names can differ between the two sides: the
  // melee animation speed is read from MeleeAttackSpeedMultiplier.
  constexpr std::pair<float State::*, Id> kFields[] = {
      {&State::FirearmReloadDurationMultiplier, Id::FirearmReloadDurationMultiplier},
      {&State::WeaponChangeDurationMultiplier, Id::WeaponChangeDurationMultiplier},
      {&State::MeleeAttackAnimationSpeedMultiplier, Id::MeleeAttackSpeedMultiplier},
      {&State::MeleeAttackCooldownTimeMultiplier, Id::MeleeAttackCooldownTimeMultiplier},
      {&State::ConeOfFireStabilizationMultiplier, Id::ConeOfFireStabilizationMultiplier},
      {&State::VerticalRecoilStabilizationMultiplier, Id::VerticalRecoilStabilizationMultiplier},
      {&State::HorizontalRecoilStabilizationMultiplier, Id::HorizontalRecoilStabilizationMultiplier},
      {&State::ZeroingDistanceMultiplier, Id::ZeroingDistanceMultiplier},
      {&State::ReloadMagazineWithSingleCartridgeDuration, Id::ReloadMagazineWithSingleCartridgeDuration},
      {&State::ShotSoundMaxDistanceMultiplier, Id::ShotSoundMaxDistanceMultiplier},
      {&State::DecreaseDamageDistanceMultiplier, Id::DecreaseDamageDistanceMultiplier},
      {&State::DismemberChanceMultiplier, Id::DismemberChanceMultiplier},
      {&State::DismemberChanceFalloffByDistanceMultiplier, Id::DismemberChanceFalloffByDistanceMultiplier},
      {&State::ConeOfFireMinAngle, Id::ConeOfFireMinAngle},
      {&State::ConeOfFireMaxAngle, Id::ConeOfFireMaxAngle}};
  // A missing multiplier ends up as 0, not as the neutral 1, so whoever multiplies by it gets 0.
  for (const auto& [field, id] : kFields) this->*field = host.TryGetFloatValue(id).value_or(0);
}

void RegisterAttributesLayouts(engine::LayoutRegistry& layouts) {
  // Shared by the float fields only. AttributesChangedTick is registered without it, because a
  // tick blended between two values would name a moment at which nothing changed.
  const engine::FieldOptions steps = engine::Factor(1000, engine::Smoothing::Interpolate);
  using Character = CharacterAttributesState;
  // Fields that aren't listed, such as stamina and move speeds, are not part of this layout; a
  // client can't get them from it.
  layouts.Component<Character>("CharacterAttributesState")
      .Field("WeaponChangeDurationMultiplier", &Character::WeaponChangeDurationMultiplier, steps)
      .Field("LegsJammingIntensity", &Character::LegsJammingIntensity, steps)
      .Field("ArmsShakingIntensity", &Character::ArmsShakingIntensity, steps)
      .Field("MovementSoundVolumeMultiplier", &Character::MovementSoundVolumeMultiplier, steps)
      .Field("MovementSoundMaxDistanceMultiplier", &Character::MovementSoundMaxDistanceMultiplier, steps)
      .Field("AttributesChangedTick", &Character::AttributesChangedTick);
  using Weapon = WeaponAttributesState;
  // Only four of the fifteen fields are listed; recoil, cone of fire and dismemberment, for
  // example, stay out.
  layouts.Component<Weapon>("WeaponAttributesState")
      .Field("FirearmReloadDurationMultiplier", &Weapon::FirearmReloadDurationMultiplier, steps)
      .Field("WeaponChangeDurationMultiplier", &Weapon::WeaponChangeDurationMultiplier, steps)
      .Field("MeleeAttackAnimationSpeedMultiplier", &Weapon::MeleeAttackAnimationSpeedMultiplier, steps)
      .Field("ShotSoundMaxDistanceMultiplier", &Weapon::ShotSoundMaxDistanceMultiplier, steps);
}

}  // namespace battle
