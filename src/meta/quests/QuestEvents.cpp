/*
 * Describes the quest events and the quest state to the engine's type builder. Each event names
 * its base class, and the two that carry a player id also name the interface for it. Their data
 * members are not listed here.
 */
#include "meta/quests/QuestEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// The names are paired with the values by hand, so a new state needs its own entry here as well as
// in the enum.
void Describe(engine::TypeBuilder<QuestState>& t) {
  t.Value("Unavailable", QuestState::Unavailable)
      .Value("Available", QuestState::Available)
      .Value("InProgress", QuestState::InProgress)
      .Value("ReadyToGiveReward", QuestState::ReadyToGiveReward)
      .Value("Completed", QuestState::Completed)
      .Value("UnavailableSpoiler", QuestState::UnavailableSpoiler);
}

void QuestProgressChangedEventArgs::Describe(engine::TypeBuilder<QuestProgressChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void QuestCompletedEventArgs::Describe(engine::TypeBuilder<QuestCompletedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void TakeQuestItemsEventArgs::Describe(engine::TypeBuilder<TakeQuestItemsEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void QuestTimeChangedEventArgs::Describe(engine::TypeBuilder<QuestTimeChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void QuestInfoChangedEventArgs::Describe(engine::TypeBuilder<QuestInfoChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void QuestUpdatedEventArgs::Describe(engine::TypeBuilder<QuestUpdatedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ShowGuidelineFollowMessageEventArgs::Describe(engine::TypeBuilder<ShowGuidelineFollowMessageEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void RequestGetQuestInfoEventArgs::Describe(engine::TypeBuilder<RequestGetQuestInfoEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ClientObjectiveProgressConfirmationEventArgs::Describe(
    engine::TypeBuilder<ClientObjectiveProgressConfirmationEventArgs>& t) {
  // Repeats the second base class from the declaration, as Base covers only GameEventArgs. Keep
  // both places in step when an event gains or loses an interface.
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

void PickUpQuestItemEventArgs::Describe(engine::TypeBuilder<PickUpQuestItemEventArgs>& t) {
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

}  // namespace meta
