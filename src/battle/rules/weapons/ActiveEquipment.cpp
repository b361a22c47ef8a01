/*
 * Swaps the weapon in a character's hands and picks the throwable for a quick throw, both as ids
 * in CharacterState and the equipment demand. The weapon system compares the linked entity's item
 * id with ActiveEquipmentId on each update, swaps when they differ, and then makes up for
 * animation events that did not arrive. The throwable system works on servers from two sides:
 * OnUpdate serves new characters and requests, and the container event replaces a throwable that
 * has left the vest. Both sides choose through Choose, which writes the active item and its kind
 * together.
 */
#include "battle/rules/weapons/ActiveEquipment.h"

#include "battle/rules/character/CharacterHands.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using items::Item;

namespace {

const engine::Logger kThrowableLog = engine::Logger::Get("CharacterActiveThrowableUpdateServerSystem");

// Returns one throwable of each kind, in the order in which they lie in the vest.
std::vector<const Item*> FindThrowableKinds(const items::IItemsContainer& vest) {
  // Holds bare pointers to the vest's items and owns nothing, so callers use the list at once and
  // keep only ids. Two items of template A followed by one of B give the first A and the B.
  std::vector<const Item*> kinds;
  for (const Item& item : vest.GetItems(false))
    if (item.HasComponent<items::ThrowableComponent>() &&
        std::ranges::find(kinds, item.TemplateId(), &Item::TemplateId) == kinds.end())
      kinds.push_back(&item);
  return kinds;
}

}  // namespace

WeaponAttachController* WeaponUtils::FindAttachController(const engine::World& world, Entity character) {
  const engine::SceneObject* figure = FindCompanion(world, character);
  return figure ? figure->Find<WeaponAttachController>() : nullptr;
}

void WeaponUtils::SetWeaponActiveAndAttach(engine::World& world, Entity weapon, bool isActive,
                                           WeaponAttachController* controller, bool withAnimation) {
  // Without a controller no model is looked up, so a non-null visual also proves that the
  // controller can be used in the next line. The IsActive flag is set in either case, because the
  // rules must not depend on a model.
  engine::SceneObject* visual = controller ? FindCompanion(world, weapon) : nullptr;
  if (visual && controller->HasWeapon(*visual)) controller->SetWeaponActive(*visual, isActive, withAnimation, false);
  if (auto* usable = world.Get<UsableItem>(weapon)) usable->IsActive = isActive;
}

void WeaponUtils::UpdateInactiveSide(engine::World& world, Entity character, const UniqueId& weaponItemId) {
  const auto* weapons = world.Get<WeaponsList>(character);
  // An empty id or a missing list leaves the entity null. It then passes through the lookups
  // below, and the side is written only if controller, link and state were all found; otherwise
  // the previous side stays.
  const Entity weapon = weapons && !weaponItemId.IsEmpty() ? FindWeapon(*weapons, weaponItemId).Entity : Entity();
  const engine::SceneObject* visual = FindCompanion(world, weapon);
  const WeaponAttachController* controller = visual ? FindAttachController(world, character) : nullptr;
  const auto* link = world.Get<ItemLink>(weapon);
  auto* state = world.Get<UsableItemState>(weapon);
  if (controller && link && state)
    state->InactiveSide =
        controller->GetInactiveAttachPointSide(*visual, CharacterHands::GetInactiveAttachPoint(*link->Item));
}

void CharacterActiveWeaponUpdateSystem::Describe(engine::TypeBuilder<CharacterActiveWeaponUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterActiveWeaponUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("TriggerZoneUpdateSystem");
}

void CharacterActiveWeaponUpdateSystem::OnCreate() {
  // Dead characters are left out, so this system no longer changes the WeaponLink of a character
  // once it has died.
  _characters = NewQuery().All<WeaponsList, CharacterState, WeaponLink>().None<IsDeadState>();
}

void CharacterActiveWeaponUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](Entity character) {
    const CharacterState& state = *world.Get<CharacterState>(character);
    WeaponAttachController* controller = WeaponUtils::FindAttachController(world, character);
    // A copy that serves for the comparison only. ChangeWeapon writes to the component itself, so
    // the code after it has to read the link again.
    const Entity inHands = world.Get<WeaponLink>(character)->Value;
    const auto* active = world.Get<UsableItem>(inHands);
    // Empty hands with an empty ActiveEquipmentId come here on each update too; ChangeWeapon then
    // finds nothing to put away or take and leaves the link null. The same repetition lets a
    // weapon that wasn't loaded yet be taken in a later update.
    if (!active || active->ItemId != state.ActiveEquipmentId) ChangeWeapon(character, controller);
    if (!controller) return;
    // Weapons are attached here too because the clip's event may never come: some animators rest, and some actions are
    // cancelled.
    if (controller->ActiveWeaponIsNotTaken() && state.Action != CharacterBase::Action::TakeEquipment)
      WeaponUtils::SetWeaponActiveAndAttach(world, world.Get<WeaponLink>(character)->Value, true, controller, false);
    // Calls the handler of the clip's event directly. This happens on each update outside the
    // RemoveEquipment action, so the handler has to bear repeated calls with nothing left to put
    // away.
    if (state.Action != CharacterBase::Action::RemoveEquipment) controller->OnRemoveEquipmentAnimationEvent();
  });
}

// Puts the old weapon away before it looks for the new one, so two weapons are not active at once.
// Each half is animated only if the character's current action is the matching one; otherwise the
// model changes place without animation.
void CharacterActiveWeaponUpdateSystem::ChangeWeapon(Entity character, WeaponAttachController* controller) const {
  engine::World& world = GetWorld();
  const CharacterState& state = *world.Get<CharacterState>(character);
  Entity& inHands = world.Get<WeaponLink>(character)->Value;
  if (world.Has<UsableItem>(inHands))
    WeaponUtils::SetWeaponActiveAndAttach(world, inHands, false, controller,
                                          state.Action == CharacterBase::Action::RemoveEquipment);
  // Cleared before the search, so that the early return below leaves the hands empty and not
  // linked to a weapon that has just been deactivated.
  inHands = {};
  const WeaponEntry next = FindWeapon(*world.Get<WeaponsList>(character), state.ActiveEquipmentId);
  // A weapon that is listed but not loaded counts as absent for now. The link stays null, which
  // differs from the wanted id, and so the next update tries again.
  if (state.ActiveEquipmentId.IsEmpty() || !next.IsLoaded || !world.Has<UsableItem>(next.Entity)) return;
  WeaponUtils::SetWeaponActiveAndAttach(world, next.Entity, true, controller,
                                        state.Action == CharacterBase::Action::TakeEquipment);
  inHands = next.Entity;
}

// --- Throwables

void CharacterActiveThrowableUpdateServerSystem::Describe(
    engine::TypeBuilder<CharacterActiveThrowableUpdateServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterActiveThrowableUpdateServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("CharacterActiveWeaponUpdateSystem").On(engine::WorldKind::Server);
  p.NeedsServices();
}

void CharacterActiveThrowableUpdateServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // Drops an earlier subscription under the same key, so that a second injection doesn't make the
  // handler run twice for one event.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& eventArgs) { HandleContainerChanged(eventArgs.ContainerItemId); },
      this);
}

void CharacterActiveThrowableUpdateServerSystem::OnCreate() {
  // ActiveThrowableState marks the characters that have been served. Choose adds it even when
  // there is nothing to choose, so a character with an empty vest leaves this query as well.
  _new = NewQuery().All<net::PlayerId, EquipmentAccess, CharacterState>().None<ActiveThrowableState>();
  _requests =
      NewQuery().All<net::PlayerId, ChangeThrowableRequest, EquipmentAccess, CharacterState, ActiveThrowableState>();
}

void CharacterActiveThrowableUpdateServerSystem::OnDestroy() {
  // The handler captures this, so the subscription must not outlive the system. The pointer is
  // still null if nothing was injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

// Callers treat a null vest differently: the first choice records that there is no throwable, a
// request changes nothing, and a container change empties the active id but keeps the kind.
const items::IItemsContainer* CharacterActiveThrowableUpdateServerSystem::FindVest(const items::Equipment& equipment,
                                                                                   int32_t playerId) const {
  return equipment.GetInspectedItemsContainerFromSlot(items::EquipmentSlotType::AssaultVest,
                                                      _battleSession->GetItemStatusProvider(playerId));
}

// Null stands for no throwable and stores empty ids. The two components have to change together,
// because later searches go by the stored kind while the check for a lost item goes by the active
// id.
void CharacterActiveThrowableUpdateServerSystem::Choose(Entity character, const Item* throwable) const {
  const UniqueId itemId = throwable ? throwable->Id() : UniqueId();
  GetWorld().Get<CharacterState>(character)->ActiveThrowableId = itemId;
  GetWorld().Add(character, ActiveThrowableState{itemId, throwable ? throwable->TemplateId() : UniqueId()});
}

void CharacterActiveThrowableUpdateServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_new, [&](Entity character) {
    const items::Equipment* equipment =
        _battleSession->FindEquipment(world.Get<EquipmentAccess>(character)->EquipmentId);
    // The character gets no state here, so it stays in the query and is tried again in the next
    // update.
    if (!equipment) return;
    const items::IItemsContainer* vest = FindVest(*equipment, world.Get<net::PlayerId>(character)->Value);
    const std::vector<const Item*> kinds = vest ? FindThrowableKinds(*vest) : std::vector<const Item*>();
    Choose(character, kinds.empty() ? nullptr : kinds[0]);
  });
  Each(_requests, [&](Entity character) {
    // Removed before the attempt, so a request is used up even if the change is impossible.
    // Otherwise it would be repeated on each update until it succeeded.
    world.Remove<ChangeThrowableRequest>(character);
    ChangeActiveThrowable(character);
  });
}

void CharacterActiveThrowableUpdateServerSystem::ChangeActiveThrowable(Entity character) const {
  const int32_t playerId = GetWorld().Get<net::PlayerId>(character)->Value;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  if (!equipment || GetWorld().Get<CharacterState>(character)->ActiveThrowableId.IsEmpty()) return;
  const items::IItemsContainer* vest = FindVest(*equipment, playerId);
  if (!vest) return;
  const std::vector<const Item*> kinds = FindThrowableKinds(*vest);
  // From here on the list has at least two kinds, so the wrap to its beginning below gives a valid
  // item.
  if (kinds.size() < 2) return kThrowableLog.Info("No different type of throwable for player {PlayerId}", playerId);
  auto next =
      std::ranges::find(kinds, GetWorld().Get<ActiveThrowableState>(character)->ItemTemplateId, &Item::TemplateId);
  // Goes round the kinds in vest order. With A, B and C in the vest, B leads to C and C back to A.
  // If the stored kind is no longer there, the first test already succeeds, the iterator isn't
  // advanced, and A is picked.
  if (next == kinds.end() || ++next == kinds.end()) next = kinds.begin();
  Choose(character, *next);
  kThrowableLog.Info("Throwable type has been changed, item {ItemId} picked for player {PlayerId}", (*next)->Id(),
                     playerId);
}

void CharacterActiveThrowableUpdateServerSystem::HandleContainerChanged(const UniqueId& containerItemId) const {
  // The changed container may be the equipment itself or one that lies inside it, so both lookups
  // are tried. Changes that lead to no player are ignored.
  const items::Equipment* equipment = _battleSession->FindEquipment(containerItemId);
  if (!equipment) equipment = _battleSession->FindEquipmentContainingItem(containerItemId);
  const std::optional<int32_t> playerId =
      equipment ? _battleSession->FindPlayerIdByEquipment(*equipment) : std::nullopt;
  if (!playerId) return;
  const Entity character = _battleSession->GetPlayerEntity(*playerId);
  const auto* chosen = GetWorld().Get<ActiveThrowableState>(character);
  if (!chosen) return;  // no throwable was chosen yet
  const items::IItemsContainer* vest = FindVest(*equipment, *playerId);
  if (!vest) {
    // Only the active id is emptied. The kind stays in ActiveThrowableState, so the search below
    // can return to it when a vest is worn again.
    GetWorld().Get<CharacterState>(character)->ActiveThrowableId = {};
    return;
  }
  // The chosen item is still there, so other changes in the vest don't disturb the player's
  // choice.
  if (vest->ContainsItem(GetWorld().Get<CharacterState>(character)->ActiveThrowableId)) return;
  const std::vector<const Item*> kinds = FindThrowableKinds(*vest);
  const auto same = std::ranges::find(kinds, chosen->ItemTemplateId, &Item::TemplateId);
  // Another item of the same kind comes first, then the first kind in the vest, then none. If the
  // last A is gone and B remains, B also becomes the stored kind, so an A picked up later doesn't
  // switch the choice back.
  Choose(character, same != kinds.end() ? *same : kinds.empty() ? nullptr : kinds[0]);
}

}  // namespace battle
