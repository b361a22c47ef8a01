/*
 * Registers the quest modifiers with the type system and decides how each one answers a game
 * event. An answer is a match, a mismatch, or a request to drop the progress or complete the
 * stage. Some modifiers judge only the event itself and let unrelated events match. Those for map,
 * location and exit zone keep a flag between events, so they must receive the events that change
 * it, not just those that could count. The item modifiers ignore the event and look at the
 * player's items at that moment.
 */
#include "meta/quests/QuestModifiers.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/CurrencyEvents.h"

namespace meta {

// --- Descriptions

void ForceCompleteStageOnObjectiveCompleted::Describe(engine::TypeBuilder<ForceCompleteStageOnObjectiveCompleted>& t) {
  // The id is a literal, independent of the class name: renaming the class leaves it alone, while
  // editing the string registers the type under another id. The same holds for the field names
  // below.
  t.TypeId("ForceCompleteStageOnObjectiveCompleted").Implements<IQuestModifier>();
}

void ObjectiveIsOptionalModifier::Describe(engine::TypeBuilder<ObjectiveIsOptionalModifier>& t) {
  t.TypeId("ObjectiveIsOptionalModifier").Implements<IQuestModifier>();
}

void ShowOnMapModifier::Describe(engine::TypeBuilder<ShowOnMapModifier>& t) {
  t.TypeId("ShowOnMapModifier").Implements<IQuestModifier>();
  t.Field("MapId", &ShowOnMapModifier::MapId);
}

void RequestPartialWipeOnQuestCompleted::Describe(engine::TypeBuilder<RequestPartialWipeOnQuestCompleted>& t) {
  t.TypeId("RequestPartialWipeOnQuestCompleted").Implements<IQuestModifier>();
  // Holds a separate wipe parameter for each completion type, so the way a quest ends can decide
  // about the wipe.
  t.Field("CompletionTypeToParameter", &RequestPartialWipeOnQuestCompleted::CompletionTypeToParameter);
}

void ByWeaponModifier::Describe(engine::TypeBuilder<ByWeaponModifier>& t) {
  t.TypeId("ByWeaponModifier").Implements<IQuestModifier>();
  t.Field("ItemsFilter", &ByWeaponModifier::ItemsFilter);
}

void EnemyTypeModifier::Describe(engine::TypeBuilder<EnemyTypeModifier>& t) {
  t.TypeId("EnemyTypeModifier").Implements<IQuestModifier>();
  t.Field("EnemyType", &EnemyTypeModifier::EnemyType);
}

void FromDistanceModifier::Describe(engine::TypeBuilder<FromDistanceModifier>& t) {
  t.TypeId("FromDistanceModifier").Implements<IQuestModifier>();
  t.Field("Distance", &FromDistanceModifier::Distance);
}

void OnBodyPartModifier::Describe(engine::TypeBuilder<OnBodyPartModifier>& t) {
  t.TypeId("OnBodyPartModifier").Implements<IQuestModifier>();
  t.Field("BodyParts", &OnBodyPartModifier::BodyParts);
}

void WithShoppingNpcModifier::Describe(engine::TypeBuilder<WithShoppingNpcModifier>& t) {
  t.TypeId("WithShoppingNpcModifier").Implements<IQuestModifier>();
  t.Field("NpcIds", &WithShoppingNpcModifier::NpcIds);
}

// An enum can't have a member function, so its description is a free function, declared next to
// the class in the header.
void Describe(engine::TypeBuilder<ChangeStageProgressModifier::ProgressChangeType>& t) {
  using Type = ChangeStageProgressModifier::ProgressChangeType;
  t.Value("Restart", Type::Restart).Value("Complete", Type::Complete);
}

// The flags are read in different places: Handle uses OnSessionFinished, while OnLogin and
// OnEnterSession only count in ShouldBeCompleted and ShouldBeRestarted.
void ChangeStageProgressModifier::Describe(engine::TypeBuilder<ChangeStageProgressModifier>& t) {
  t.TypeId("ChangeStageProgressModifier").Implements<IQuestModifier>();
  t.Field("OnLogin", &ChangeStageProgressModifier::OnLogin);
  t.Field("OnEnterSession", &ChangeStageProgressModifier::OnEnterSession);
  t.Field("OnSessionFinished", &ChangeStageProgressModifier::OnSessionFinished);
  t.Field("ProgressChange", &ChangeStageProgressModifier::ProgressChange);
}

void InOneSessionModifier::Describe(engine::TypeBuilder<InOneSessionModifier>& t) {
  t.TypeId("InOneSessionModifier").Implements<IQuestModifier>();
}

void WithoutDeathModifier::Describe(engine::TypeBuilder<WithoutDeathModifier>& t) {
  t.TypeId("WithoutDeathModifier").Implements<IQuestModifier>();
}

// Only MapId is described. _mapMatches is left out because it comes from events and not from
// design data; the same goes for the flags of the next two modifiers.
void OnMapModifier::Describe(engine::TypeBuilder<OnMapModifier>& t) {
  t.TypeId("OnMapModifier").Implements<IQuestModifier>();
  t.Field("MapId", &OnMapModifier::MapId);
}

void OnLocationModifier::Describe(engine::TypeBuilder<OnLocationModifier>& t) {
  t.TypeId("OnLocationModifier").Implements<IQuestModifier>();
  t.Field("LocationId", &OnLocationModifier::LocationId);
}

void OnExitZoneModifier::Describe(engine::TypeBuilder<OnExitZoneModifier>& t) {
  t.TypeId("OnExitZoneModifier").Implements<IQuestModifier>();
  t.Field("ExitZoneId", &OnExitZoneModifier::ExitZoneId);
}

void CompatibleWithFilterInSessionModifier::Describe(engine::TypeBuilder<CompatibleWithFilterInSessionModifier>& t) {
  t.TypeId("CompatibleWithFilterInSessionModifier").Implements<IQuestModifier>();
  t.Field("ItemsFilter", &CompatibleWithFilterInSessionModifier::ItemsFilter);
}

void WhileCarryingItemModifier::Describe(engine::TypeBuilder<WhileCarryingItemModifier>& t) {
  t.TypeId("WhileCarryingItemModifier").Implements<IQuestModifier>();
  t.Field("ItemsFilter", &WhileCarryingItemModifier::ItemsFilter);
  // Chooses where Handle looks for items: in the equipment if true, otherwise in all that the
  // items provider gathers.
  t.Field("ShouldBeEquipped", &WhileCarryingItemModifier::ShouldBeEquipped);
}

// --- Matching of events

static ModifierHandleResult MatchesIf(bool isMatched) {
  return isMatched ? ModifierHandleResult::Matches : ModifierHandleResult::NotMatches;
}

// AssaultModifier::Handle calls this only for assaults by the player; other events have matched by
// then. The weapon is looked up by the id in the event, and if it isn't found, the assault doesn't
// count, whatever the filter is.
bool ByWeaponModifier::IsMatched(const AssaultingEventArgsBase& assault,
                                 const ChangeQuestProgressContext& context) const {
  const items::Item* weapon = context.ItemsProvider.FindItem(assault.AssaultingItemId, true, false);
  return weapon && items::IsNullOrCompatible(ItemsFilter, *weapon);
}

// An empty BodyParts accepts no hit at all; it doesn't mean any body part.
bool OnBodyPartModifier::IsMatched(const AssaultingEventArgsBase& assault, const ChangeQuestProgressContext&) const {
  return std::ranges::find(BodyParts, assault.BodyPart) != BodyParts.end();
}

// npcId stays null for events that are not about currency, and these match. With NpcIds {A, B},
// money spent at C gives NotMatches, money earned at A gives Matches, and so does a kill. An empty
// list rejects every trade.
ModifierHandleResult WithShoppingNpcModifier::Handle(const ChangeQuestProgressContext& context) {
  const core::UniqueId* npcId = nullptr;
  if (const auto* spent = engine::As<items::CurrencySpentEventArgs>(&context.GameEvent)) npcId = &spent->NpcId;
  if (const auto* earned = engine::As<items::CurrencyEarnedEventArgs>(&context.GameEvent)) npcId = &earned->NpcId;
  return MatchesIf(!npcId || std::ranges::find(NpcIds, *npcId) != NpcIds.end());
}

// The player's own finish only: other players' finished sessions must not touch this player's
// progress.
static bool IsSessionFinished(const ChangeQuestProgressContext& context) {
  const auto* finished = engine::As<FinishedSessionEventArgs>(&context.GameEvent);
  return finished && context.PlayerId == finished->PlayerId;
}

// Never answers NotMatches, so it doesn't filter events; it only acts when the player's session
// ends and OnSessionFinished is set.
ModifierHandleResult ChangeStageProgressModifier::Handle(const ChangeQuestProgressContext& context) {
  if (!OnSessionFinished || !IsSessionFinished(context)) return ModifierHandleResult::Matches;
  return ProgressChange == ProgressChangeType::Complete ? ModifierHandleResult::ShouldComplete
                                                        : ModifierHandleResult::ShouldDropProgress;
}

// Progress can't add up over sessions: with 3 of 5 kills at the end of a raid, the answer asks to
// drop the 3. Until then every event matches.
ModifierHandleResult InOneSessionModifier::Handle(const ChangeQuestProgressContext& context) {
  return IsSessionFinished(context) ? ModifierHandleResult::ShouldDropProgress : ModifierHandleResult::Matches;
}

// Only a kill with this player as the victim drops the progress. Kills by the player, and deaths
// of others, match.
ModifierHandleResult WithoutDeathModifier::Handle(const ChangeQuestProgressContext& context) {
  const auto* kill = engine::As<KillEventArgs>(&context.GameEvent);
  return kill && kill->IsPlayerVictim(context.PlayerId) ? ModifierHandleResult::ShouldDropProgress
                                                        : ModifierHandleResult::Matches;
}

ModifierHandleResult OnMapModifier::Handle(const ChangeQuestProgressContext& context) {
  const auto* started = engine::As<StartedSessionEventArgs>(&context.GameEvent);
  // Only the event that starts a session names the map, so later events give false here and |=
  // keeps the earlier result. With MapId 3, a start on map 3 sets the flag, and a kill after it
  // still matches. Before such a start nothing matches.
  _mapMatches |= started && context.PlayerId == started->PlayerId && started->MapId == MapId;
  return MatchesIf(_mapMatches);
}

// Shared by the location and exit zone modifiers. Any value other than Enter and Leave ends in the
// exception, with the flag unchanged.
static void Remember(LocationInteractionType interactionType, bool& isInside) {
  switch (interactionType) {
    case LocationInteractionType::Enter:
      isInside = true;
      return;
    case LocationInteractionType::Leave:
      isInside = false;
      return;
  }
  throw engine::Argument("InteractionType");
}

// The flag is updated before the answer, so the Enter event itself already matches and the Leave
// event no longer does. Events of other players or other locations leave the flag alone, and it is
// false until the first Enter.
ModifierHandleResult OnLocationModifier::Handle(const ChangeQuestProgressContext& context) {
  const auto* location = engine::As<LocationInteractionEventArgs>(&context.GameEvent);
  if (location && context.PlayerId == location->PlayerId && location->LocationId == LocationId)
    Remember(location->InteractionType, _locationMatches);
  return MatchesIf(_locationMatches);
}

// Works like OnLocationModifier, but with the events and ids of exit zones.
ModifierHandleResult OnExitZoneModifier::Handle(const ChangeQuestProgressContext& context) {
  const auto* exitZone = engine::As<ExitZoneInteractionEventArgs>(&context.GameEvent);
  if (exitZone && context.PlayerId == exitZone->PlayerId && exitZone->ExitZoneId == ExitZoneId)
    Remember(exitZone->InteractionType, _exitZoneMatches);
  return MatchesIf(_exitZoneMatches);
}

// Without a filter nothing matches; the check also keeps the null pointer from being used. With
// WithAny, one compatible item is enough.
static ModifierHandleResult MatchesAny(const items::ItemsFilterPtr& filter, std::span<items::Item* const> items) {
  return MatchesIf(filter && filter->IsCompatible(items, items::FilterPolicy::WithAny));
}

ModifierHandleResult CompatibleWithFilterInSessionModifier::Handle(const ChangeQuestProgressContext& context) {
  return MatchesAny(ItemsFilter, context.PlayerAccountItems);
}

ModifierHandleResult WhileCarryingItemModifier::Handle(const ChangeQuestProgressContext& context) {
  // Gathered anew for each event, so picking up or dropping an item changes the answer from the
  // next event on. If an equipped item is required but there is no equipment, the list stays
  // empty.
  std::vector<items::Item*> carried;
  if (!ShouldBeEquipped) {
    context.ItemsProvider.GatherItems(carried, true);
  } else if (const items::Equipment* equipment = context.ItemsProvider.Equipment()) {
    equipment->GatherItems(carried, false);
  }
  return MatchesAny(ItemsFilter, carried);
}

}  // namespace meta
