/*
 * Describes the item events to the engine's type system and decides when two dissection events
 * match. Each Describe names the direct base, so longer chains build up step by step, and lists
 * the interfaces that the class implements. The dissection events also register a text id and one
 * field each, because quest data describes them.
 */
#include "items/events/ItemEvents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// The type alone decides; no field of either event is compared.
bool DissectBodyEventArgs::IsMatched(const core::GameEventArgs& other) const {
  return other.GetType().IsA<DissectBodyEventArgs>();
}

// The cast gives null for an event of another type, which then counts as no match. Players and the
// target item are ignored: two events with the same ItemTemplateId match even if different players
// dissected different items.
bool DissectItemEventArgs::IsMatched(const core::GameEventArgs& other) const {
  const auto* dissected = engine::As<DissectItemEventArgs>(&other);
  return dissected && dissected->ItemTemplateId == ItemTemplateId;
}

void ContainerChangedEventArgs::Describe(engine::TypeBuilder<ContainerChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

// Names ContainerChangedEventArgs rather than the root, in step with the C++ base class; the two
// have to agree.
void ItemAddedEventArgs::Describe(engine::TypeBuilder<ItemAddedEventArgs>& t) {
  t.Base<ContainerChangedEventArgs>();
}

// The deepest chain here: a split-off item is an added item, which is a container change, which is
// a game event.
void ItemSplitOffEventArgs::Describe(engine::TypeBuilder<ItemSplitOffEventArgs>& t) {
  t.Base<ItemAddedEventArgs>();
}

// Not a container change, unlike adding, removing or moving: the event names two stacks and no
// container.
void ItemStackedEventArgs::Describe(engine::TypeBuilder<ItemStackedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemRemovedEventArgs::Describe(engine::TypeBuilder<ItemRemovedEventArgs>& t) {
  t.Base<ContainerChangedEventArgs>();
}

void ItemMovedEventArgs::Describe(engine::TypeBuilder<ItemMovedEventArgs>& t) {
  t.Base<ContainerChangedEventArgs>();
}

void EquippedBodyPartsChangedEventArgs::Describe(engine::TypeBuilder<EquippedBodyPartsChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemChangedEventArgs::Describe(engine::TypeBuilder<ItemChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

// Derives from ItemChangedEventArgs, so a condition change is also a change of the item.
void ItemConditionChangedEventArgs::Describe(engine::TypeBuilder<ItemConditionChangedEventArgs>& t) {
  t.Base<ItemChangedEventArgs>();
}

void WeaponMagazineChangedEventArgs::Describe(engine::TypeBuilder<WeaponMagazineChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemBrokenEventArgs::Describe(engine::TypeBuilder<ItemBrokenEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

// The player id interface is listed separately from the base, as the class inherits from both.
void ItemInspectedEventArgs::Describe(engine::TypeBuilder<ItemInspectedEventArgs>& t) {
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

void ItemVisualChangedEventArgs::Describe(engine::TypeBuilder<ItemVisualChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void DropItemEventArgs::Describe(engine::TypeBuilder<DropItemEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void SpawnItemEventArgs::Describe(engine::TypeBuilder<SpawnItemEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void SendItemUpdateMessageEventArgs::Describe(engine::TypeBuilder<SendItemUpdateMessageEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemTakenServerOnlyEventArgs::Describe(engine::TypeBuilder<ItemTakenServerOnlyEventArgs>& t) {
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

void HackConfirmedItemMoveEventArgs::Describe(engine::TypeBuilder<HackConfirmedItemMoveEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemsSwapEvent::Describe(engine::TypeBuilder<ItemsSwapEvent>& t) {
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

void ItemsPlacedEventArgs::Describe(engine::TypeBuilder<ItemsPlacedEventArgs>& t) {
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

// IEquitableGameEventArgs is the interface behind IsMatched.
void DissectBodyEventArgs::Describe(engine::TypeBuilder<DissectBodyEventArgs>& t) {
  t.TypeId("DissectBodyEventArgs")
      .Base<core::GameEventArgs>()
      .Implements<core::IPlayerIdProvider, core::IEquitableGameEventArgs>();
  t.Field("TargetSlotType", &DissectBodyEventArgs::TargetSlotType);
}

void DissectItemEventArgs::Describe(engine::TypeBuilder<DissectItemEventArgs>& t) {
  t.TypeId("DissectItemEventArgs")
      .Base<core::GameEventArgs>()
      .Implements<core::IPlayerIdProvider, core::IEquitableGameEventArgs>();
  // The one registered field is also the one that IsMatched compares; TargetItem and ActorPlayerId
  // are left out of the description.
  t.Field("ItemTemplateId", &DissectItemEventArgs::ItemTemplateId);
}

void LetterItemsListChangedEventArgs::Describe(engine::TypeBuilder<LetterItemsListChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

// Registered directly under GameEventArgs, so by type it is no LetterItemsListChangedEventArgs,
// although both concern letters.
void TakeAllQuestCompleteRewardEventArgs::Describe(engine::TypeBuilder<TakeAllQuestCompleteRewardEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void TakeAllGlobalMapMissionRewardEventArgs::Describe(engine::TypeBuilder<TakeAllGlobalMapMissionRewardEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace items
