/*
 * Shows the item or tool that a character has in its hands besides weapons. Each update works out
 * the template that should be visible and compares it with the ItemInUseLink component, which
 * holds the item's entity, its template and whether its model has been set up. On a difference the
 * old item is put away and the new one created; later updates call Show until the model is loaded
 * and can be attached to the figure.
 */
#include "battle/rules/character/ItemInUse.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "battle/stage/visuals/CharacterItemInUseController.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

// Returns the template of what the character shows in its hands besides weapons: the item of its work, or the tool that
// it has taken out.
static core::UniqueId GetItemInHands(engine::World& world, Entity character) {
  const CharacterState& state = *world.Get<CharacterState>(character);
  const auto* weapon = world.Get<WeaponLink>(character);
  // Equipment that is being removed no longer counts as taken out, so a tool disappears when the
  // removal starts.
  const bool isTaken = !state.ActiveEquipmentId.IsEmpty() && state.Action != CharacterBase::Action::RemoveEquipment;
  // Three cases share this return. An item of work wins over a tool; if nothing is taken out or a
  // weapon is in the hands, the id is empty here and nothing is shown.
  if (!state.ActiveItemTemplateId.IsEmpty() || !isTaken || (weapon && weapon->Value)) return state.ActiveItemTemplateId;
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const items::Equipment* equipment =
      session ? session->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value) : nullptr;
  const items::Item* item = equipment ? equipment->FindItem(state.ActiveEquipmentId) : nullptr;
  // An active weapon whose WeaponLink is still empty gets this far. It gives an empty id, so it
  // isn't shown as a tool.
  return item && !item->HasComponent<items::IWeaponComponent>() ? item->TemplateId() : core::UniqueId();
}

void CharacterActiveItemUpdateSystem::Describe(engine::TypeBuilder<CharacterActiveItemUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void CharacterActiveItemUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("CharacterAnimationUpdateSystemGroup").NeedsServices();
}

void CharacterActiveItemUpdateSystem::InjectFrom(engine::Scope& scope) {
  // Sounds are optional: the pointer may be null, and Show checks it.
  _soundSystem = scope.TryGet<ISoundSystem>();
  scope.Get(_itemTemplates);
}

void CharacterActiveItemUpdateSystem::OnCreate() {
  _characters = NewQuery().All<net::PlayerId, HybridCompanionLink, CharacterState, ItemInUseLink>();
}

void CharacterActiveItemUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](Entity character) {
    const ItemInUseLink& link = *world.Get<ItemInUseLink>(character);
    const core::UniqueId templateId = GetItemInHands(world, character);
    if (link.TemplateId != templateId) {
      // Put away first: Take overwrites the link, and the old entity could no longer be found
      // through it.
      PutAway(character);
      Take(character, templateId);
    } else if (!link.Loaded) {
      Show(character);
    }
  });
}

void CharacterActiveItemUpdateSystem::PutAway(Entity character) {
  engine::World& world = GetWorld();
  // Resets the whole link, including Loaded, so that Show will run for the next item.
  const Entity item = std::exchange(*world.Get<ItemInUseLink>(character), {}).Value;
  if (!item) return;
  if (engine::SceneObject* visual = FindCompanion(world, item)) {
    visual->SetActive(false);
    const engine::SceneObject* figure = FindCompanion(world, character);
    auto* hands = figure ? figure->Find<CharacterItemInUseController>() : nullptr;
    // The controller may hold another model by now, and that one must stay.
    if (hands && hands->ItemInUse() == visual) hands->Detach(visual);
  }
  // Undoes the AddLinked call in Take, before the entity is gone.
  engine::RemoveLinked(world, character, item);
  world.Destroy(item);
}

void CharacterActiveItemUpdateSystem::Take(Entity character, const core::UniqueId& templateId) {
  const items::Item* itemTemplate = templateId.IsEmpty() ? nullptr : _itemTemplates->TryGetData(templateId);
  const auto* base = itemTemplate ? itemTemplate->GetComponent<items::BaseComponent>() : nullptr;
  // The link stays empty for a template that can't be found or has no base component.
  if (!base) return;
  // Armor bends with the body that wears it. In the hand it looks as it does on the ground.
  const bool isArmor = itemTemplate->GetComponent<items::ArmorComponent>() != nullptr;
  engine::World& world = GetWorld();
  // The model isn't there yet. The link gets the new entity with Loaded still false, which makes
  // OnUpdate call Show.
  const Entity item = world.Create(HybridCompanionAssetTemplate{
      TransformationCopyType::SceneObjectToEntity, isArmor ? base->DroppedVisualName() : base->VisualName()});
  *world.Get<ItemInUseLink>(character) = {item, templateId};
  engine::AddLinked(world, character, item);
}

void CharacterActiveItemUpdateSystem::Show(Entity character) {
  engine::World& world = GetWorld();
  ItemInUseLink& link = *world.Get<ItemInUseLink>(character);
  engine::SceneObject* visual = FindCompanion(world, link.Value);
  if (!visual) return;
  // Set as soon as the model exists, so that attaching and the sound setup happen once for each
  // item.
  link.Loaded = true;
  const engine::SceneObject* figure = FindCompanion(world, character);
  auto* hands = figure ? figure->Find<CharacterItemInUseController>() : nullptr;
  if (hands) hands->Attach(visual);
  // The model is visible just when the controller has really taken it. Without a figure or
  // controller it stays hidden instead of standing loose in the world.
  visual->SetActive(hands && hands->ItemInUse() == visual);
  if (auto* sounds = visual->Find<TrackableSoundEventsPlayer>()) {
    if (_soundSystem) sounds->SetSoundSystem(*_soundSystem);
    sounds->OwnerId = world.Get<net::PlayerId>(character)->Value;
  }
}

}  // namespace battle
