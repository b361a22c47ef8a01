/*
 * Registers the events between screens with the type system, each as a kind of core::GameEventArgs
 * and without fields.
 */
#include "ui/screens/UiEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void AllPopupMessageClosedEventArgs::Describe(engine::TypeBuilder<AllPopupMessageClosedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

// IsVisible isn't registered, so the type system knows the event but not its value; handlers read
// the C++ member. The same holds for the events below that carry data. A new member needs a
// t.Field call only if the type system must know it.
void GamePreferencesViewVisibleChangedEventArgs::Describe(
    engine::TypeBuilder<GamePreferencesViewVisibleChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void NotificationClickedEvent::Describe(engine::TypeBuilder<NotificationClickedEvent>& t) {
  t.Base<core::GameEventArgs>();
}

void QuestNotificationClickedEvent::Describe(engine::TypeBuilder<QuestNotificationClickedEvent>& t) {
  t.Base<core::GameEventArgs>();
}

void MailboxButtonClickedEvent::Describe(engine::TypeBuilder<MailboxButtonClickedEvent>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemSelectedEventArgs::Describe(engine::TypeBuilder<ItemSelectedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemDragStartedEventArgs::Describe(engine::TypeBuilder<ItemDragStartedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemDragFinishedEventArgs::Describe(engine::TypeBuilder<ItemDragFinishedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace ui
