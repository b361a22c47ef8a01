/*
 * Changes what a character holds, in two steps kept in its CharacterState. Remove notes the item
 * to come in NextActiveEquipmentId and starts the RemoveEquipment action; Take makes an item
 * active and starts TakeEquipment. Both actions last as long as the animation data say, scaled by
 * an attribute of the character. TakeOff and LetGo use the same NextActiveEquipmentId to remember
 * the item that they put away, and TakeBack hands it to Take again.
 */
#include "battle/rules/character/CharacterHands.h"

#include <utility>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterState.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "items/components/UsageComponents.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/weapons/WeaponAnimationSettingsData.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using Action = CharacterBase::Action;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterUpdateSystem");

const items::Equipment* FindEquipment(engine::World& world, Entity character) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  // Without a session there is no equipment, which callers treat like an item that isn't there.
  return session ? session->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value) : nullptr;
}

// Returns how long the character needs to take the item out and to put it away, or nothing when it doesn't have the
// item.
std::optional<items::WeaponChangeDuration> GetChangeDuration(engine::World& world, Entity character,
                                                             const UniqueId& itemId) {
  const items::Equipment* equipment = FindEquipment(world, character);
  const items::Item* item = equipment ? equipment->FindItem(itemId) : nullptr;
  if (!item) return {};
  // The times belong to the place where the item is carried, not to the item itself: two items
  // with the same inactive attach point take equally long before the multiplier.
  items::WeaponChangeDuration duration = BattleSessionAccessPoint::Find(world)
                                             ->GetLoadableRepositoryManager()
                                             .GetRepository<items::IWeaponAnimationSettingsDataRepository>()
                                             ->GetData()
                                             .GetChangeAnimationDuration(CharacterHands::GetInactiveAttachPoint(*item));
  // One multiplier scales both directions. With 0.8, a take duration of 0.5 becomes 0.4; values
  // above 1 make the character slower.
  const float multiplier = world.Get<CharacterAttributesState>(character)->WeaponChangeDurationMultiplier;
  duration.TakeDuration *= multiplier;
  duration.RemoveDuration *= multiplier;
  return duration;
}

// Starts putting the active item away. ActiveEquipmentId stays set here, and a caller that wants
// empty hands at once clears it afterwards, as TakeOff does. If the item is no longer in the
// equipment, the action still starts, with a duration of 0, so the change to the next item isn't
// blocked.
void Remove(engine::World& world, Entity character, const UniqueId& nextItemId, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  const auto duration = GetChangeDuration(world, character, state.ActiveEquipmentId);
  if (!duration) kLog.Error("Can't find item {itemId} in equipment!", state.ActiveEquipmentId);
  state.NextActiveEquipmentId = nextItemId;
  state.SetAction(Action::RemoveEquipment, tick, duration ? duration->RemoveDuration : 0);
}

}  // namespace

// Empty hands take the item directly. Otherwise the active item has to go first, and an empty next
// id means that nothing follows it. With A in the hands, the slot of B gives Remove with B as the
// next item, and the slot of A gives Remove with an empty id.
void CharacterHands::Change(engine::World& world, Entity character, items::EquipmentSlotType slot, uint32_t tick) {
  const items::Equipment* equipment = FindEquipment(world, character);
  const items::Item* item = equipment ? equipment->GetItemFromSlot(slot) : nullptr;
  if (!item) return;
  const UniqueId activeId = world.Get<CharacterState>(character)->ActiveEquipmentId;
  if (activeId.IsEmpty())
    Take(world, character, item->Id(), tick);
  else
    Remove(world, character, item->Id() == activeId ? UniqueId() : item->Id(), tick);
}

// Unlike Change, this doesn't put an item away when its own slot is chosen again. If the character
// is taking A and the player chooses B, A is active already, so it is removed with B as the next
// item. If the hands are empty during a removal, just the next item is replaced and the running
// action keeps its start and duration.
void CharacterHands::ChangeInstead(engine::World& world, Entity character, items::EquipmentSlotType slot,
                                   uint32_t tick) {
  const items::Equipment* equipment = FindEquipment(world, character);
  const items::Item* item = equipment ? equipment->GetItemFromSlot(slot) : nullptr;
  CharacterState& state = *world.Get<CharacterState>(character);
  if (!item || item->Id() == state.ActiveEquipmentId) return;
  if (!state.ActiveEquipmentId.IsEmpty())
    Remove(world, character, item->Id(), tick);
  else if (state.Action == Action::RemoveEquipment)
    state.NextActiveEquipmentId = item->Id();  // the character is still putting the former item away
  else
    Take(world, character, item->Id(), tick);  // the player has just stored the item that the character was taking
}

// The item counts as active from the start of the action, not from its end, so Change and
// ChangeInstead see it while it is still being taken. An empty id and an item that isn't in the
// equipment both end with empty hands and no action, but the second is logged as an error.
// NextActiveEquipmentId isn't touched.
void CharacterHands::Take(engine::World& world, Entity character, const UniqueId& itemId, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  const auto duration = itemId.IsEmpty() ? std::nullopt : GetChangeDuration(world, character, itemId);
  if (!duration && !itemId.IsEmpty()) kLog.Error("Can't find item in equipment (itemId={ItemId})", itemId);
  state.ActiveEquipmentId = duration ? itemId : UniqueId();
  if (duration)
    state.SetAction(Action::TakeEquipment, tick, duration->TakeDuration);
  else
    state.SetAction(Action::None, tick, 0);
}

void CharacterHands::TakeOff(engine::World& world, Entity character, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  if (state.ActiveEquipmentId.IsEmpty()) return;
  // The active item is its own successor here, which is how TakeBack finds it. Remove must run
  // before the id is cleared, because it looks up the duration by ActiveEquipmentId and copies the
  // id into NextActiveEquipmentId.
  Remove(world, character, state.ActiveEquipmentId, tick);
  state.ActiveEquipmentId = {};
}

// Sets no action, so the caller has to set its own. With empty hands this also empties
// NextActiveEquipmentId, whereas TakeOff leaves it alone then.
void CharacterHands::LetGo(engine::World& world, Entity character) {
  CharacterState& state = *world.Get<CharacterState>(character);
  state.NextActiveEquipmentId = std::exchange(state.ActiveEquipmentId, {});
}

void CharacterHands::TakeBack(engine::World& world, Entity character, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  // The remembered id is cleared as it is read, so a second call finds nothing to take and just
  // ends the current action.
  const UniqueId putAway = std::exchange(state.NextActiveEquipmentId, {});
  if (putAway.IsEmpty()) return state.SetAction(Action::None, tick, 0);
  Take(world, character, putAway, tick);
}

int32_t CharacterHands::GetInactiveAttachPoint(const items::Item& item) {
  // The weapon component has precedence for an item that has both components.
  if (const auto* weapon = item.GetComponent<items::IWeaponComponent>()) return weapon->Handling().InactiveAttachPoint;
  const auto* usable = item.GetComponent<items::UsableItemComponent>();
  return usable ? usable->Handling().InactiveAttachPoint : -1;
}

}  // namespace battle
