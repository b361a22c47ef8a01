/*
 * Keeps the attributes of characters current and copies them into the plain
 * CharacterAttributesState. CharacterAttributesUpdateSystem compares a character's body, weapon
 * and environment with what it saw last and rebuilds the body and weapon groups when they differ.
 * CharacterOverweightInitializationSystem weighs the equipment once those groups exist, and again
 * after they change. The two meet in CharacterAttributesHolderState: UpdatedTick is 0 until the
 * groups have been made, and a later value tells that the weight is out of date.
 * ShelterAttributesUpdateSystem instead copies one shared host to each character once.
 */
#include "battle/rules/attributes/AttributesSystems.h"

#include <utility>

#include "battle/rules/attributes/CharacterAttributesUtils.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributesFromEquipment.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "meta/attributes/AttributeModificationsUtils.h"
#include "meta/attributes/LobbyAttributeManager.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using items::BodyPartStatus;
using items::BodyPartType;

void AttributesUpdateSystemGroup::Describe(engine::TypeBuilder<AttributesUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AttributesUpdateSystemGroup::Place(engine::SystemPlace& p) {
  // Statuses changed by this tick's damage are then already there to be read.
  p.In("AfterPredictionSystemGroup").After("ProcessDamageSystemGroup");
}
void CharacterAttributesUpdateSystemGroup::Describe(engine::TypeBuilder<CharacterAttributesUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void CharacterAttributesUpdateSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AttributesUpdateSystemGroup");
}
void WeaponAttributesUpdateSystemGroup::Describe(engine::TypeBuilder<WeaponAttributesUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void WeaponAttributesUpdateSystemGroup::Place(engine::SystemPlace& p) {
  // Weapons take over modifiers of their owner, so the character's have to be up to date first.
  p.In("AttributesUpdateSystemGroup").After("CharacterAttributesUpdateSystemGroup");
}

// --- CharacterAttributesUpdateSystem

void CharacterAttributesUpdateSystem::Describe(engine::TypeBuilder<CharacterAttributesUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void CharacterAttributesUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterAttributesUpdateSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
  p.NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterAttributesUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  const core::ILoadableRepositoryManager& repositories = _battleSession->GetLoadableRepositoryManager();
  _modifications = repositories.GetRepository<items::IAttributeModificationsDataRepository>();
  _skills = repositories.GetRepository<meta::ISkillDataRepository>();
}

void CharacterAttributesUpdateSystem::OnCreate() {
  _characters = NewQuery()
                    .All<CharacterState, HealthState, BodyPartsList, net::PlayerId, EquipmentAccess,
                         CharacterAttributesHolder, CharacterAttributesHolderState, CharacterAttributesState>()
                    .None<IsDeadState>();
}

void CharacterAttributesUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
    const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
    // Leaves the holder state untouched, so changes are still found once equipment and health are
    // there. UpdateActiveWeapon relies on this check when it uses the equipment without one of its
    // own.
    if (!equipment || world.Get<HealthState>(character)->Health <= 0) return;
    CharacterAttributes& attributes = *world.Get<CharacterAttributesHolder>(character)->Value;
    auto& holderState = *world.Get<CharacterAttributesHolderState>(character);
    const bool isNew = holderState.UpdatedTick == 0;
    // Skills are gathered here without an item because UpdateActiveWeapon returns early for a
    // character whose active id and weapon tick equal the defaults of a new holder state.
    // Otherwise it gathers them again with the item.
    if (isNew) {
      CharacterAttributesUtils::UpdateModificationsFromEquipment(*equipment, attributes);
      UpdateSkills(playerId, attributes, nullptr);
    }
    // Both calls stand outside the condition below: inside it, a change of the body would keep the
    // weapon from being updated.
    const bool isBodyChanged = UpdateBodyParts(character, attributes, holderState);
    const bool isWeaponChanged = UpdateActiveWeapon(character, attributes, holderState);
    const uint32_t environment = attributes.EnvironmentVersion;
    // Stores the new version and compares the old one in one step: with 3 stored and 4 in the
    // attributes, this is true once, then false until the version grows again.
    const bool isEnvironmentChanged = std::exchange(holderState.LastEnvironmentVersion, environment) != environment;
    if (!isNew && !isBodyChanged && !isWeaponChanged && !isEnvironmentChanged) return;

    auto& state = *world.Get<CharacterAttributesState>(character);
    state.UpdateFrom(attributes.AttributeHost);
    // The new UpdatedTick also makes CharacterOverweightInitializationSystem weigh the character
    // again. The event goes out last, when the new state can already be read.
    holderState.UpdatedTick = state.AttributesChangedTick = tick;
    _eventManager->Publish(meta::AttributesChangedEventArgs());
  });
}

bool CharacterAttributesUpdateSystem::UpdateBodyParts(Entity character, CharacterAttributes& attributes,
                                                      CharacterAttributesHolderState& holderState) {
  engine::World& world = GetWorld();
  const BodyPartsList& parts = *world.Get<BodyPartsList>(character);
  uint32_t hash = 0;
  // The order of the parts counts: statuses 1 and 2 give 1 * 37 + 2 = 39, statuses 2 and 1 give
  // 75. A body whose statuses are all 0 gives 0, like a new holder state, so its group stays
  // empty.
  for (const BodyPart& part : parts) hash = hash * 37 + static_cast<uint32_t>(part.State.Status);  // statuses are < 32
  if (hash == holderState.LastHealthStatusHashCode) return false;
  holderState.LastHealthStatusHashCode = hash;

  items::AttributeModificationsSourceGroup& group = attributes.BodyPartsModifiers;
  // Rebuilt as a whole, which also drops the sources of statuses that have ended.
  group.clear();
  const auto items = _battleSession->GetPlayerAccountItems(world.Get<net::PlayerId>(character)->Value);
  for (const BodyPart& part : parts)
    items::AttributesFromEquipment::ApplyBodyPartStatusModificationSources(*_modifications, items, group, part.Id,
                                                                           part.State.Status);
  // Adds a modification that depends on all limbs of a kind rather than on a single part. Ids for
  // which the repository yields no source are skipped.
  const auto addIfAll = [&](BodyPartType type, BodyPartStatus anyOf, items::AttributeModificationId id) {
    if (!IsAllPartsHasStatus(parts, anyOf, type)) return;
    if (auto source = items::AttributesFromEquipment::TryGetAttributeModificationSource(*_modifications, id))
      group.push_back(std::move(source));
  };
  using enum items::AttributeModificationId;
  constexpr BodyPartStatus kHardlyWorks = BodyPartStatus::Jammed | BodyPartStatus::Disabled;
  // The checks don't exclude each other, so the same legs or arms can add both of their sources.
  addIfAll(BodyPartType::Leg, BodyPartStatus::Disabled, AllLegs_Disabled);
  addIfAll(BodyPartType::Leg, kHardlyWorks, AllLegs_Jammed);
  addIfAll(BodyPartType::Arm, BodyPartStatus::Disabled, AllArms_Disabled);
  addIfAll(BodyPartType::Arm, kHardlyWorks, AllArms_Jammed);
  return true;
}

bool CharacterAttributesUpdateSystem::UpdateActiveWeapon(Entity character, CharacterAttributes& attributes,
                                                         CharacterAttributesHolderState& holderState) {
  engine::World& world = GetWorld();
  const auto* weapon = world.Get<WeaponLink>(character);
  const auto* weaponType = weapon ? world.Get<WeaponTypeInfo>(weapon->Value) : nullptr;
  // 0 stands for no weapon entity or no type information on it. The tick reveals a weapon that
  // changes while the id in the hands stays the same.
  const uint32_t changedTick = weaponType ? weaponType->ChangedTick : 0;
  const core::UniqueId& activeId = world.Get<CharacterState>(character)->ActiveEquipmentId;
  if (holderState.ActiveEquipmentId == activeId && holderState.WeaponItemChangeTick == changedTick) return false;
  holderState.ActiveEquipmentId = activeId;
  holderState.WeaponItemChangeTick = changedTick;

  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  const items::Item* activeItem = _battleSession->GetPlayerEquipment(playerId)->FindItem(activeId);
  // The gathering of skills takes the item in hand into account, so it is repeated here. If the id
  // leads to no item, skills are gathered without one and the weapon group stays empty.
  UpdateSkills(playerId, attributes, activeItem);
  attributes.ActiveWeaponModifiers.clear();
  if (activeItem)
    meta::AttributeModificationsUtils::GatherItemModificationSources(
        attributes.ActiveWeaponModifiers, *activeItem, items::AttributeModifierComponent::ActivationType::InUse);
  // Gets nothing about the weapon except through the attributes, so the groups above have to be
  // renewed first.
  CharacterAttributesUtils::UpdateModificationsFromErgonomics(*_modifications, attributes);
  return true;
}

void CharacterAttributesUpdateSystem::UpdateSkills(int32_t playerId, CharacterAttributes& attributes,
                                                   const items::Item* activeItem) {
  // Replaces the group instead of adding to it, since this can run twice for a new character in
  // one update.
  attributes.SkillsModifiers.clear();
  meta::AttributeModificationsUtils::GatherAttributeModificationsSourcesFromSkills(
      attributes.SkillsModifiers, *_skills, _battleSession->GetPlayerAccount(playerId)->GetSkills(), activeItem);
}

// --- CharacterOverweightInitializationSystem

void CharacterOverweightInitializationSystem::Describe(
    engine::TypeBuilder<CharacterOverweightInitializationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void CharacterOverweightInitializationSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").Before("CharacterSpawnHandlerSystem");
  p.On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterOverweightInitializationSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  _modifications =
      _battleSession->GetLoadableRepositoryManager().GetRepository<items::IAttributeModificationsDataRepository>();
  _overweightSettings = &_battleSession->GameplayConstantsData().OverweightSettings;
}

void CharacterOverweightInitializationSystem::OnCreate() {
  // CharacterOverweightState separates the two queries: a character moves from _new to _known once
  // the component has been added.
  _new =
      NewQuery()
          .All<EquipmentAccess, CharacterAttributesHolder, CharacterAttributesHolderState, CharacterAttributesState>()
          .None<IsDeadState, CharacterOverweightState>();
  _known =
      NewQuery()
          .All<EquipmentAccess, CharacterAttributesHolder, CharacterAttributesHolderState, CharacterOverweightState>()
          .None<IsDeadState>();
}

void CharacterOverweightInitializationSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  // Returns false if the equipment isn't found; LastUpdateTick then stays old, so the next update
  // tries again.
  const auto weigh = [&](Entity character, CharacterOverweightState& overweightState) {
    const items::Equipment* equipment =
        _battleSession->FindEquipment(world.Get<EquipmentAccess>(character)->EquipmentId);
    if (!equipment) return false;
    CharacterAttributesUtils::UpdateModificationsFromOverweight(*_overweightSettings, *_modifications, *equipment,
                                                                *world.Get<CharacterAttributesHolder>(character)->Value,
                                                                overweightState);
    overweightState.LastUpdateTick = tick;
    _eventManager->Publish(meta::AttributesChangedEventArgs());
    return true;
  };
  Each(_new, [&](Entity character) {
    auto& holderState = *world.Get<CharacterAttributesHolderState>(character);
    CharacterOverweightState overweightState;
    // A tick of 0 means that the other groups haven't been made, so weighing waits for a later
    // update.
    if (holderState.UpdatedTick == 0 || !weigh(character, overweightState)) return;
    auto& state = *world.Get<CharacterAttributesState>(character);
    state.UpdateFrom(world.Get<CharacterAttributesHolder>(character)->Value->AttributeHost);
    // Equal to the LastUpdateTick that weigh has just set, so the character isn't weighed again
    // until its attributes change.
    state.AttributesChangedTick = holderState.UpdatedTick = tick;
    // The command buffer adds the component later, so the character stays in _new until then.
    Commands().Add(character, overweightState);
  });
  // CharacterAttributesState takes over the effects of the load with its next update.
  Each(_known, [&](Entity character) {
    auto& overweightState = *world.Get<CharacterOverweightState>(character);
    // Weighed at tick 100 and updated at 103, a character is weighed again. If that happens at
    // 104, the next comparison is 104 < 103 and nothing more is done.
    if (overweightState.LastUpdateTick < world.Get<CharacterAttributesHolderState>(character)->UpdatedTick)
      weigh(character, overweightState);
  });
}

// --- ShelterAttributesUpdateSystem

void ShelterAttributesUpdateSystem::Describe(engine::TypeBuilder<ShelterAttributesUpdateSystem>& t) {
  t.Base<engine::System>();
}

void ShelterAttributesUpdateSystem::OnCreate() {
  _characters = NewQuery().All<CharacterAttributesState>().None<CharacterInitialAttributesUpdatedTag>();
}

void ShelterAttributesUpdateSystem::OnUpdate() {
  Each(_characters, [&](Entity character) {
    GetWorld().Get<CharacterAttributesState>(character)->UpdateFrom(_attributeHost);
    // The tag takes the character out of the query, so the attributes are written once and later
    // changes by others aren't overwritten.
    Commands().Add(character, CharacterInitialAttributesUpdatedTag());
  });
}

}  // namespace battle
