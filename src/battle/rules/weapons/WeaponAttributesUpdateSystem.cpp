/*
 * Rebuilds the modifier lists of predicted weapons and refreshes their WeaponAttributesState from
 * them. Each weapon has two lists in its holder, one from the item itself and one from the owning
 * character. WeaponAttributesHolderState remembers the item id and ticks last seen, so a list is
 * rebuilt only when its source has changed. The weapon's list is updated first, because the
 * character's update may subtract it.
 */
#include "battle/rules/weapons/WeaponAttributesUpdateSystem.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributesFromEquipment.h"
#include "items/components/ConditionComponent.h"
#include "meta/attributes/AttributeModificationsUtils.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

// Set by RegisterConfigVars, which has to run before the first update of a character's modifiers,
// where the pointer is dereferenced unchecked.
static core::ConfigVar* _fixDoubledAttributes;

void WeaponAttributesUpdateSystem::Describe(engine::TypeBuilder<WeaponAttributesUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void WeaponAttributesUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("WeaponAttributesUpdateSystemGroup").NeedsServices();
}

void WeaponAttributesUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_fixDoubledAttributes, {"weapons.fix_doubled_attributes_enabled", "false",
                                                 "Enables fix for doubled attributes modifiers in weapons"});
}

void WeaponAttributesUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
  _modifications =
      _battleSession->GetLoadableRepositoryManager().GetRepository<items::IAttributeModificationsDataRepository>();
}

void WeaponAttributesUpdateSystem::OnCreate() {
  _weapons = NewQuery()
                 .All<Weapon, UsableItem, ItemLink, WeaponTypeInfo, engine::Predicted>()
                 .All<WeaponAttributesHolder, WeaponAttributesHolderState, WeaponAttributesState>();
}

void WeaponAttributesUpdateSystem::OnUpdate() {
  Each(_weapons, [this](Entity weapon) {
    // Both calls are made before the test. Inside the `||`, a changed weapon would skip the update
    // of the character's modifiers for this tick.
    const bool isWeaponChanged = UpdateWeaponModifiers(weapon);
    const bool isCharacterChanged = UpdateCharacterModifiers(weapon);
    if (isWeaponChanged || isCharacterChanged)
      GetWorld().Get<WeaponAttributesState>(weapon)->UpdateFrom(
          GetWorld().Get<WeaponAttributesHolder>(weapon)->Value->AttributeHost);
  });
}

bool WeaponAttributesUpdateSystem::UpdateWeaponModifiers(Entity weapon) const {
  const items::Item& item = *GetWorld().Get<ItemLink>(weapon)->Item;
  const uint32_t changedTick = GetWorld().Get<WeaponTypeInfo>(weapon)->ChangedTick;
  auto& holderState = *GetWorld().Get<WeaponAttributesHolderState>(weapon);
  // Both have to match: another item may carry the same ChangedTick, and the same item gets a new
  // tick when it changes.
  if (holderState.ActiveEquipmentId == item.Id() && holderState.LastWeaponChangedTick == changedTick) return false;
  holderState.ActiveEquipmentId = item.Id();
  holderState.LastWeaponChangedTick = changedTick;

  auto& modifiers = GetWorld().Get<WeaponAttributesHolder>(weapon)->Value->ActiveWeaponModifiers;
  // The list is rebuilt from nothing, so modifiers of removed modules disappear without being
  // tracked one by one.
  modifiers.clear();
  meta::AttributeModificationsUtils::GatherItemModificationSources(
      modifiers, item, items::AttributeModifierComponent::ActivationType::InUse);
  const auto* condition = item.GetComponent<items::ConditionComponent>();
  auto broken = items::AttributesFromEquipment::TryGetAttributeModificationSource(
      *_modifications, items::AttributeModificationId::Weapon_Broken);
  // The condition is looked at only during a rebuild, so a weapon that breaks gets this modifier
  // once its ChangedTick or item id differs. Without an entry for Weapon_Broken in the repository
  // nothing is added.
  if (condition && condition->IsBroken() && broken) modifiers.push_back(std::move(broken));
  return true;
}

// Updates the owner's modifiers. They include those of the weapon in hands, which count twice unless
// _fixDoubledAttributes is set.
bool WeaponAttributesUpdateSystem::UpdateCharacterModifiers(Entity weapon) const {
  const Entity owner = GetWorld().Get<UsableItem>(weapon)->Owner;
  const auto* character = GetWorld().Get<CharacterAttributesHolder>(owner);
  const auto* characterState = GetWorld().Get<CharacterAttributesHolderState>(owner);
  auto& holderState = *GetWorld().Get<WeaponAttributesHolderState>(weapon);
  // The owner isn't covered by the query, so its components may be absent. In that case no tick is
  // stored, and the next update tries again. The ticks are compared for equality, so any
  // difference counts as a change.
  if (!character || !characterState || characterState->UpdatedTick == holderState.LastCharacterChangeTick) return false;
  holderState.LastCharacterChangeTick = characterState->UpdatedTick;

  WeaponAttributes& attributes = *GetWorld().Get<WeaponAttributesHolder>(weapon)->Value;
  attributes.CharacterModifiers.clear();
  character->Value->AttributeHost.GatherAllAttributeModificationSources(attributes.CharacterModifiers);
  if (_fixDoubledAttributes->BoolValue()) {
    for (const auto& source : attributes.ActiveWeaponModifiers) {
      // Removes one entry for each source of the weapon, not all equal ones: with A and B on the
      // weapon, a character list of A, C, B, A becomes C, A. A source that isn't found is passed
      // over.
      const auto twin = std::ranges::find(attributes.CharacterModifiers, source);
      if (twin != attributes.CharacterModifiers.end()) attributes.CharacterModifiers.erase(twin);
    }
  }
  return true;
}

}  // namespace battle
