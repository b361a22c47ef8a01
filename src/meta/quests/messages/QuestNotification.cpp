/*
 * Registers the quest notifications with the type system and defines when two of them are equal.
 * Both comparisons first cast the other notification to their own class, so one of another kind is
 * unequal.
 */
#include "meta/quests/messages/QuestNotification.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<QuestNotificationType>& t) {
  using enum QuestNotificationType;
  t.Value("NewQuest", NewQuest).Value("ObjectiveCompleted", ObjectiveCompleted).Value("Completed", Completed);
  t.Value("CanGiveItem", CanGiveItem).Value("ObjectiveChanged", ObjectiveChanged).Value("Max", Max);
}

void QuestNotification::Describe(engine::TypeBuilder<QuestNotification>& t) {
  t.TypeId("QuestNotification").Implements<core::INotificationData>();
  // The fields of this notification have numeric keys besides their names; a new field needs a
  // number that isn't taken.
  t.Field("QuestDataId", &QuestNotification::QuestDataId).Key(0);
  t.Field("QuestId", &QuestNotification::QuestId).Key(1);
  t.Field("Type", &QuestNotification::Type).Key(2);
  t.Field("StageIndex", &QuestNotification::StageIndex).Key(3);
  t.Field("ObjectiveIndex", &QuestNotification::ObjectiveIndex).Key(4);
}

bool QuestNotification::Equals(const core::INotificationData& other) const {
  const auto* notification = engine::As<QuestNotification>(&other);
  // ObjectiveChanged and ObjectiveCompleted for stage 1, objective 2 of the same quest are equal
  // here.
  return notification && notification->QuestId == QuestId && notification->QuestDataId == QuestDataId &&
         notification->StageIndex == StageIndex && notification->ObjectiveIndex == ObjectiveIndex;
}

void ShowMessageBoxNotification::Describe(engine::TypeBuilder<ShowMessageBoxNotification>& t) {
  t.TypeId("ShowMessageBoxNotification").Implements<core::INotificationData>();
  t.Field("Message", &ShowMessageBoxNotification::Message);
}

bool ShowMessageBoxNotification::Equals(const core::INotificationData& other) const {
  const auto* notification = engine::As<ShowMessageBoxNotification>(&other);
  // Message is tested first because two empty optionals compare as equal.
  return notification && Message && Message == notification->Message;
}

}  // namespace meta
