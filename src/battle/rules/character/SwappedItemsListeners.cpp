/*
 * Reacts to swaps of two body parts or two weapons; a swap that involves any other kind of item,
 * or an item that cannot be found, is ignored. Each listener subscribes in Start with itself as
 * the key, and its destructor unsubscribes by that key. The body part listener rewrites the state
 * of each owned part and, for a dead owner, publishes a further event. The weapon listener only
 * changes ActiveEquipmentId in the owner's CharacterState.
 */
#include "battle/rules/character/SwappedItemsListeners.h"

#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "items/components/BodyComponents.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"

namespace battle {

using core::UniqueId;

BodyPartReplacementListener::~BodyPartReplacementListener() {
  // The subscribed lambda holds `this`, so it must not outlive the listener.
  _eventManager.UnsubscribeByKey(this);
}

void BodyPartReplacementListener::Start() {
  _eventManager.Subscribe<items::ItemsSwapEvent>([this](const auto& swap) { OnItemSwap(swap); }, this);
}

void BodyPartReplacementListener::OnItemSwap(const items::ItemsSwapEvent& swap) {
  for (const UniqueId& itemId : {swap.FirstItemId, swap.SecondItemId}) {
    const items::Item* item = _battleSession.ItemsManager().Find(itemId);
    // Both items are checked before either is refreshed, which lets RefreshBodyParts use the item
    // and its component without checks of its own.
    if (!item || !item->HasComponent<items::BodyPartComponent>()) return;
  }
  for (const UniqueId& itemId : {swap.FirstItemId, swap.SecondItemId})
    if (const auto owner = _battleSession.FindOwnerPlayerId(itemId))
      RefreshBodyParts(*owner, itemId, _battleSession.IsPlayerIsDead(*owner));
}

void BodyPartReplacementListener::RefreshBodyParts(int32_t ownerId, const UniqueId& itemId, bool isDismembered) {
  auto& component = *_battleSession.ItemsManager().Find(itemId)->GetComponent<items::BodyPartComponent>();
  items::BodyPartState state = component.BodyPartState();
  // Drops the status from the part's former place, so that CheckHealthStatus starts from Normal.
  // The state is a copy and takes effect only with Set.
  state.Status = items::BodyPartStatus::Normal;
  state.IsDismembered = isDismembered;
  state.CheckHealthStatus();
  component.Set(state);

  engine::World& world = _battleSession.EntityManager();
  const engine::Entity character = _battleSession.GetPlayerEntity(ownerId);
  const items::Equipment* equipment = _battleSession.GetPlayerEquipment(ownerId);
  // Comes after Set, so that the equipment is read with the part's new state.
  if (equipment && world.IsServer() && world.Has<BodyPartsList>(character)) AddBodyParts(world, character, *equipment);
  if (!isDismembered) return;
  items::DissectBodyEventArgs dissected;
  dissected.TargetPlayerId = ownerId;
  dissected.DissectedItemIds = {itemId};
  _eventManager.Publish(dissected);
}

EquipJustSwappedWeaponListener::~EquipJustSwappedWeaponListener() {
  _eventManager.UnsubscribeByKey(this);
}

void EquipJustSwappedWeaponListener::Start() {
  _eventManager.Subscribe<items::ItemsSwapEvent>([this](const auto& swap) { OnItemSwap(swap); }, this);
}

void EquipJustSwappedWeaponListener::OnItemSwap(const items::ItemsSwapEvent& swap) {
  for (const UniqueId& itemId : {swap.FirstItemId, swap.SecondItemId}) {
    const items::Item* item = _battleSession.ItemsManager().Find(itemId);
    if (!item || !item->GetComponent<items::IWeaponComponent>()) return;
  }
  const auto firstOwner = _battleSession.FindOwnerPlayerId(swap.FirstItemId);
  const auto secondOwner = _battleSession.FindOwnerPlayerId(swap.SecondItemId);
  // Checks both weapons before it changes anything: both may belong to one player.
  const bool takesFirst = IsTakenInstead(firstOwner, swap.FirstItemId, swap.SecondItemId);
  // Say one player wears both and holds the second. The first is then taken, because its
  // counterpart was in hand. Were this check made after that change, the first would be in hand,
  // the check would succeed too, and the second would be taken back.
  const bool takesSecond = IsTakenInstead(secondOwner, swap.SecondItemId, swap.FirstItemId);
  const auto take = [&](int32_t ownerId, const UniqueId& itemId) {
    _battleSession.EntityManager().Get<CharacterState>(_battleSession.GetPlayerEntity(ownerId))->ActiveEquipmentId =
        itemId;
  };
  if (takesFirst) take(*firstOwner, swap.FirstItemId);
  // With empty hands and both weapons worn by one player, both checks succeed and the second
  // weapon stays in hand.
  if (takesSecond) take(*secondOwner, swap.SecondItemId);
}

bool EquipJustSwappedWeaponListener::IsTakenInstead(std::optional<int32_t> ownerId, const UniqueId& newItemId,
                                                    const UniqueId& oldItemId) const {
  const items::Equipment* equipment = ownerId ? _battleSession.GetPlayerEquipment(*ownerId) : nullptr;
  if (!equipment || !equipment->IsEquipped(newItemId)) return false;
  const auto* state = _battleSession.EntityManager().Get<CharacterState>(_battleSession.GetPlayerEntity(*ownerId));
  // The swap leaves ActiveEquipmentId at the old weapon, which is how the replaced one is
  // recognised. A player who holds some third weapon keeps it.
  return state && (state->ActiveEquipmentId.IsEmpty() || state->ActiveEquipmentId == oldItemId);
}

}  // namespace battle
