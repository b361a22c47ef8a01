/*
 * Works out how far a game event moves the raid objectives of a quest. For most kinds the base
 * class in the header first compares the event's player with the quest's player, and only then
 * asks CountOwn for the amount; zero means that the event adds nothing. Kills and dissections take
 * another path and check the player themselves. Nearly all counting only reads the event and looks
 * up items by id, but handing over phantom items also takes them out of the player's equipment.
 * The Describe functions at the end tie each objective's type id and fields to the engine's type
 * system.
 */
#include "meta/quests/objectives/RaidObjectives.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "meta/quests/Quest.h"

namespace meta {

// A missing list and an empty list differ: without a list every result counts, while an empty list
// matches no result, so such an objective makes no progress.
int64_t BattleFinishedObjective::CountOwn(const BattleFinishedEventArgs& finished,
                                          const ChangeQuestProgressContext&) const {
  return !BattleResults || std::ranges::find(*BattleResults, finished.BattleResult) != BattleResults->end();
}

// --- Characters

int64_t KillObjective::Count(const KillEventArgs& kill, const ChangeQuestProgressContext& context) const {
  // The quest's player has to be an assaulter here, not the victim, so this class does its own
  // check instead of using PlayerEventObjective.
  if (!kill.IsPlayerAssaulter(context.PlayerId)) return 0;
  if (!VictimFilter) return 1;
  // The chip is looked up only when there is a filter. A victim without a chip id, or with a chip
  // that the manager can't find, then doesn't count.
  const items::Item* chip =
      kill.VictimAuthenticatorChipId ? context.ItemsManager.Find(*kill.VictimAuthenticatorChipId) : nullptr;
  return chip && VictimFilter->IsCompatible(*chip);
}

// Overrides GetProgressChange itself because two classes of events can count: dissected bodies and
// dissected items. Each matching event adds 1. With Everything both classes count, with Body only
// the first, with Item only the second. An empty result means that the event is of no concern to
// this objective.
std::optional<int64_t> DissectObjective::GetProgressChange(const ChangeQuestProgressContext& context) {
  const auto* body = engine::As<items::DissectBodyEventArgs>(&context.GameEvent);
  // ItemsFilter is not asked for bodies. A body event that fails this test goes on to the item
  // checks below.
  if (body && body->ActorPlayerId == context.PlayerId && DissectType != DissectionType::Item) return 1;
  const auto* item = engine::As<items::DissectItemEventArgs>(&context.GameEvent);
  if (!item || item->ActorPlayerId != context.PlayerId || DissectType == DissectionType::Body) return {};
  // With a filter, an event without a TargetItem is refused, as there is nothing to compare.
  // Without a filter, TargetItem is not looked at.
  if (ItemsFilter && !(item->TargetItem && ItemsFilter->IsCompatible(*item->TargetItem))) return {};
  return 1;
}

// --- Things

int64_t InteractWithItemObjective::CountOwn(const InteractWithItemEventArgs& interaction,
                                            const ChangeQuestProgressContext& context) const {
  // The item has to be found even when there is no filter, so an id unknown to the manager gives
  // 0.
  const items::Item* item = context.ItemsManager.Find(interaction.ItemId);
  return item && IsNullOrCompatible(Filter, *item);
}

int64_t InspectItemsContainerObjective::CountOwn(const items::ItemInspectedEventArgs& inspected,
                                                 const ChangeQuestProgressContext& context) const {
  // Without a filter the item is not looked up, so the inspection counts even if the item can no
  // longer be found.
  if (!Filter) return 1;
  const items::Item* item = context.ItemsManager.Find(inspected.ItemId);
  return item && Filter->IsCompatible(*item);
}

// Progress grows by the number of placed items, not by the number of events: one event with 5
// items placed in the right object adds 5. An event for another object adds 0.
int64_t PlaceItemObjective::CountOwn(const items::ItemsPlacedEventArgs& placed,
                                     const ChangeQuestProgressContext&) const {
  return IsNamedBy(placed) && placed.DestinationObjectId == DestinationObjectId ? placed.PlacedItemsCount : 0;
}

// The order of the two items matters: the first is held against the origin filter and the second
// against the target filter. The opposite swap counts only if the items also match that way round.
// Unlike in the other objectives, a missing filter refuses the swap.
int64_t SwapItemsObjective::CountOwn(const items::ItemsSwapEvent& swap,
                                     const ChangeQuestProgressContext& context) const {
  const items::Item* first = context.ItemsManager.Find(swap.FirstItemId);
  const items::Item* second = context.ItemsManager.Find(swap.SecondItemId);
  return first && second && OriginItemFilter && TargetItemFilter && OriginItemFilter->IsCompatible(*first) &&
         TargetItemFilter->IsCompatible(*second);
}

// Takes matching items out of the phantom storage while it counts them, so a call changes the
// equipment and must not be repeated just to read the number. Example: with a target of 5, a
// progress of 1 and stacks of 3 and 4, the first stack is removed whole, 1 is taken from the
// second, which keeps 3, and the result is 4.
int64_t GivePhantomItemObjective::CountOwn(const BattleFinishedEventArgs& finished,
                                           const ChangeQuestProgressContext& context) const {
  const items::Equipment* equipment = context.ItemsProvider.Equipment();
  if (finished.BattleResult != FinishedBattleResult::Escaped || !equipment) return 0;
  const items::Item* storage = equipment->GetItemFromSlot(items::EquipmentSlotType::PhantomItemsStorage);
  if (!storage || !storage->IsContainer()) return 0;

  int64_t given = 0;
  // The loop runs over a list made beforehand, because RemoveItem changes the container in the
  // middle of it.
  for (items::Item* item : storage->Container()->GetItems(false).ToList()) {
    // Progress() doesn't move during the loop, so what has been taken so far is subtracted here.
    // Once the target is reached, further items stay with the player.
    const int64_t wanted = TargetProgress() - Progress() - given;
    if (wanted <= 0) break;
    if (!IsNullOrCompatible(ItemsFilter, *item)) continue;
    // Only a stack larger than the need is split. A stack of exactly the wanted size goes to the
    // removal below, so no stack with a quantity of 0 is left behind.
    if (auto* stack = item->GetComponent<items::StackableComponent>(); stack && stack->Quantity > wanted) {
      stack->Quantity -= static_cast<int32_t>(wanted);
      return given + wanted;
    }
    // The quantity is read before the item leaves the container.
    given += items::ItemUtils::GetQuantity(*item);
    storage->Container()->RemoveItem(*item);
  }
  return given;
}

// --- Descriptions

void EnterSessionObjective::Describe(engine::TypeBuilder<EnterSessionObjective>& t) {
  t.TypeId("EnterSessionObjective").Base<QuestObjective>();
}

void LeaveSessionAliveObjective::Describe(engine::TypeBuilder<LeaveSessionAliveObjective>& t) {
  t.TypeId("LeaveSessionAliveObjective").Base<QuestObjective>();
}

void BattleFinishedObjective::Describe(engine::TypeBuilder<BattleFinishedObjective>& t) {
  t.TypeId("BattleFinishedObjective").Base<QuestObjective>();
  t.Field("BattleResults", &BattleFinishedObjective::BattleResults);
}

void EnterLocationObjective::Describe(engine::TypeBuilder<EnterLocationObjective>& t) {
  t.TypeId("EnterLocationObjective").Base<QuestObjective>();
  t.Field("LocationId", &EnterLocationObjective::LocationId);
}

// Has no fields and no CountOwn of its own, so each confirmation for the player adds 1.
void ClientConfirmedObjective::Describe(engine::TypeBuilder<ClientConfirmedObjective>& t) {
  t.TypeId("ClientConfirmedObjective").Base<QuestObjective>();
}

void KillObjective::Describe(engine::TypeBuilder<KillObjective>& t) {
  t.TypeId("KillObjective").Base<QuestObjective>();
  t.Field("VictimFilter", &KillObjective::VictimFilter);
}

void DissectObjective::Describe(engine::TypeBuilder<DissectObjective>& t) {
  t.TypeId("DissectObjective").Base<QuestObjective>();
  t.Field("DissectType", &DissectObjective::DissectType);
  t.Field("ItemsFilter", &DissectObjective::ItemsFilter);
}

// An enum can't have a static Describe member as the classes do, so its description is a free
// function.
void Describe(engine::TypeBuilder<DissectObjective::DissectionType>& t) {
  using enum DissectObjective::DissectionType;
  t.Value("Everything", Everything).Value("Body", Body).Value("Item", Item);
}

void InteractWithActiveObjectOnSceneObjective::Describe(
    engine::TypeBuilder<InteractWithActiveObjectOnSceneObjective>& t) {
  t.TypeId("InteractWithActiveObjectOnSceneObjective").Base<QuestObjective>();
  t.Field("ObjectId", &InteractWithActiveObjectOnSceneObjective::ObjectId);
}

void InteractWithItemObjective::Describe(engine::TypeBuilder<InteractWithItemObjective>& t) {
  t.TypeId("InteractWithItemObjective").Base<QuestObjective>();
  t.Field("Filter", &InteractWithItemObjective::Filter);
}

void InspectItemsContainerObjective::Describe(engine::TypeBuilder<InspectItemsContainerObjective>& t) {
  t.TypeId("InspectItemsContainerObjective").Base<QuestObjective>();
  t.Field("Filter", &InspectItemsContainerObjective::Filter);
}

void PlaceItemObjective::Describe(engine::TypeBuilder<PlaceItemObjective>& t) {
  t.TypeId("PlaceItemObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &PlaceItemObjective::ItemsFilter);
  t.Field("DestinationObjectId", &PlaceItemObjective::DestinationObjectId);
}

void SwapItemsObjective::Describe(engine::TypeBuilder<SwapItemsObjective>& t) {
  t.TypeId("SwapItemsObjective").Base<QuestObjective>();
  t.Field("OriginItemFilter", &SwapItemsObjective::OriginItemFilter);
  t.Field("TargetItemFilter", &SwapItemsObjective::TargetItemFilter);
}

void GivePhantomItemObjective::Describe(engine::TypeBuilder<GivePhantomItemObjective>& t) {
  t.TypeId("GivePhantomItemObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &GivePhantomItemObjective::ItemsFilter);
}

}  // namespace meta
