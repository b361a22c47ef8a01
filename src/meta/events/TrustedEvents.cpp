/*
 * Compares events from the player's screens with the patterns that quests wait for, and describes
 * the event classes and their enums to the engine. In each IsMatched, the object itself is the
 * pattern and `other` is the event that came in. The comparison first narrows `other` to the
 * pattern's own class and then looks at the fields, so an event of another class is a mismatch and
 * not an error. Fields are compared for equality, except for the optional lists of
 * ShelterModuleOpenedEventArgs, which follow looser rules.
 */
#include "meta/events/TrustedEvents.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

using core::GameEventArgs;
using core::IEquitableGameEventArgs;
using core::ITrustedGameEventArgs;
using core::ScriptingGameEventArgs;

// --- Matching with awaited events

bool LetterInfoSelectedEventArgs::IsMatched(const GameEventArgs& other) const {
  // The cast gives null when `other` is of another class, so the pointer has to be tested before
  // OriginId is read.
  const auto* selected = engine::As<LetterInfoSelectedEventArgs>(&other);
  return selected && selected->OriginId == OriginId;
}

bool QuestInfoSelectedEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* selected = engine::As<QuestInfoSelectedEventArgs>(&other);
  return selected && selected->QuestDataId == QuestDataId;
}

// Level is no wildcard at its default: a pattern with -1 matches only events that also carry -1. A
// pattern for level 3 rejects both level 2 and an event from a screen without levels.
bool ShelterModuleInfoSelectedEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* selected = engine::As<ShelterModuleInfoSelectedEventArgs>(&other);
  return selected && selected->ShelterModuleId == ShelterModuleId && selected->Level == Level;
}

ShelterModuleOpenedEventArgs::ShelterModuleOpenedEventArgs(ShelterTabId shelterTabName,
                                                           std::optional<std::vector<core::UniqueId>> moduleUniqueIds,
                                                           std::optional<ShelterTabId> originShelterTabName)
    : ShelterTabName(shelterTabName), ModuleUniqueIds(std::move(moduleUniqueIds)) {
  // Builds a list with one element, the given tab. Without an origin the optional stays empty,
  // which is different from an empty list: as a pattern it accepts every origin, but as an event
  // it fails each pattern that asks for one.
  if (originShelterTabName) OriginShelterTabNames.emplace(1, *originShelterTabName);
}

// The tab has to be equal in any case; the two lists are checked only if the pattern has them. For
// example, a pattern with modules {A, B} accepts an event with {A, B, C} but rejects one with {A}.
bool ShelterModuleOpenedEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* opened = engine::As<ShelterModuleOpenedEventArgs>(&other);
  if (!opened || opened->ShelterTabName != ShelterTabName) return false;
  // Makes a predicate that tells whether a value is in `list`. It keeps a reference, so the list
  // must outlive the predicate; here both lists are members of events that live through the whole
  // call.
  const auto isIn = [](const auto& list) {
    return [&list](const auto& value) { return std::ranges::find(list, value) != list.end(); };
  };
  if (ModuleUniqueIds) {
    // This test comes before the list is dereferenced below. It also means that a pattern with an
    // empty list still needs an event that names at least one module.
    if (!opened->ModuleUniqueIds || opened->ModuleUniqueIds->empty()) return false;
    // The direction matters: each module of the pattern is looked up in the event, so additional
    // modules in the event do no harm.
    if (!std::ranges::all_of(*ModuleUniqueIds, isIn(*opened->ModuleUniqueIds))) return false;
  }
  if (!OriginShelterTabNames) return true;
  // One common tab is enough here, unlike the modules above. With pattern origins {X, Y}, an event
  // from Y matches. An empty list in the pattern has nothing in common with any event and matches
  // none.
  return opened->OriginShelterTabNames &&
         std::ranges::any_of(*opened->OriginShelterTabNames, isIn(*OriginShelterTabNames));
}

// Both fields have to agree, so closing a window doesn't fulfil a pattern that waits for the same
// window to open.
bool UiWindowInteractEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* interacted = engine::As<UiWindowInteractEventArgs>(&other);
  return interacted && interacted->WindowId == WindowId && interacted->InteractionType == InteractionType;
}

bool UiControlInteractEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* interacted = engine::As<UiControlInteractEventArgs>(&other);
  return interacted && interacted->ControlId == ControlId && interacted->InteractionType == InteractionType;
}

// A default pattern isn't a pattern for any reason: its Reason is NothingToShow, and it rejects
// BlockedByRequirements.
bool MoveItemsToInventoryAfterSessionDeclinedEventArgs::IsMatched(const GameEventArgs& other) const {
  const auto* declined = engine::As<MoveItemsToInventoryAfterSessionDeclinedEventArgs>(&other);
  return declined && declined->Reason == Reason;
}

// --- Descriptions

void LetterInfoSelectedEventArgs::Describe(engine::TypeBuilder<LetterInfoSelectedEventArgs>& t) {
  // The base class and the interfaces repeat the class declaration in the header, so a change to
  // the inheritance has to be made in both places.
  t.TypeId("LetterInfoSelectedEventArgs")
      .Base<GameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("OriginId", &LetterInfoSelectedEventArgs::OriginId);
}

void QuestInfoSelectedEventArgs::Describe(engine::TypeBuilder<QuestInfoSelectedEventArgs>& t) {
  t.TypeId("QuestInfoSelectedEventArgs")
      .Base<GameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("QuestDataId", &QuestInfoSelectedEventArgs::QuestDataId);
}

void ShelterModuleInfoSelectedEventArgs::Describe(engine::TypeBuilder<ShelterModuleInfoSelectedEventArgs>& t) {
  t.TypeId("ShelterModuleInfoSelectedEventArgs")
      .Base<GameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("ShelterModuleId", &ShelterModuleInfoSelectedEventArgs::ShelterModuleId);
  t.Field("Level", &ShelterModuleInfoSelectedEventArgs::Level);
}

void ShelterModuleOpenedEventArgs::Describe(engine::TypeBuilder<ShelterModuleOpenedEventArgs>& t) {
  t.TypeId("ShelterModuleOpenedEventArgs")
      .Base<GameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("ShelterTabName", &ShelterModuleOpenedEventArgs::ShelterTabName);
  t.Field("ModuleUniqueIds", &ShelterModuleOpenedEventArgs::ModuleUniqueIds);
  t.Field("OriginShelterTabNames", &ShelterModuleOpenedEventArgs::OriginShelterTabNames);
}

// An enum can't have a member function, so its description is a free function, chosen by the type
// of the builder. It stands in the namespace of the enum, where argument-dependent lookup finds
// it.
void Describe(engine::TypeBuilder<UiWindowInteractionType>& t) {
  t.Value("Open", UiWindowInteractionType::Open).Value("Close", UiWindowInteractionType::Close);
}

void UiWindowInteractEventArgs::Describe(engine::TypeBuilder<UiWindowInteractEventArgs>& t) {
  t.TypeId("UiWindowInteractEventArgs")
      .Base<GameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("WindowId", &UiWindowInteractEventArgs::WindowId);
  t.Field("InteractionType", &UiWindowInteractEventArgs::InteractionType);
}

void Describe(engine::TypeBuilder<UiControlInteractionType>& t) {
  t.Value("ButtonPressed", UiControlInteractionType::ButtonPressed);
}

void UiControlInteractEventArgs::Describe(engine::TypeBuilder<UiControlInteractEventArgs>& t) {
  // The base is ScriptingGameEventArgs here, as in the class declaration, and not GameEventArgs as
  // for the window event above.
  t.TypeId("UiControlInteractEventArgs")
      .Base<ScriptingGameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("ControlId", &UiControlInteractEventArgs::ControlId);
  t.Field("InteractionType", &UiControlInteractEventArgs::InteractionType);
}

void MoveItemsToInventoryAfterSessionControllerClosedEventArgs::Describe(
    engine::TypeBuilder<MoveItemsToInventoryAfterSessionControllerClosedEventArgs>& t) {
  // IEquitableGameEventArgs is left out because the class has no IsMatched; it carries no fields
  // that could be compared.
  t.TypeId("MoveItemsToInventoryAfterSessionControllerClosedEventArgs")
      .Base<GameEventArgs>()
      .Implements<ITrustedGameEventArgs>();
}

void Describe(engine::TypeBuilder<MoveItemsToInventoryAfterSessionDeclinedEventArgs::Reasons>& t) {
  using enum MoveItemsToInventoryAfterSessionDeclinedEventArgs::Reasons;
  t.Value("NothingToShow", NothingToShow).Value("BlockedByRequirements", BlockedByRequirements);
}

void MoveItemsToInventoryAfterSessionDeclinedEventArgs::Describe(
    engine::TypeBuilder<MoveItemsToInventoryAfterSessionDeclinedEventArgs>& t) {
  t.TypeId("MoveItemsToInventoryAfterSessionDeclinedEventArgs")
      .Base<ScriptingGameEventArgs>()
      .Implements<IEquitableGameEventArgs, ITrustedGameEventArgs>();
  t.Field("Reason", &MoveItemsToInventoryAfterSessionDeclinedEventArgs::Reason);
}

void ReactOnNotificationEventArgs::Describe(engine::TypeBuilder<ReactOnNotificationEventArgs>& t) {
  t.TypeId("ReactOnNotificationEventArgs").Base<GameEventArgs>().Implements<ITrustedGameEventArgs>();
  // The field is a shared pointer to an interface, and it is null in an event made by the default
  // constructor.
  t.Field("NotificationData", &ReactOnNotificationEventArgs::NotificationData);
}

}  // namespace meta
