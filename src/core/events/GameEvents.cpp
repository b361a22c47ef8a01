#include "core/events/GameEvents.h"

#include "core/events/NotificationData.h"
#include "engine/types/TypeBuilder.h"

namespace core {

GameEventArgs::~GameEventArgs() = default;
void GameEventArgs::Describe(engine::TypeBuilder<GameEventArgs>&) {}

ScriptingGameEventArgs::~ScriptingGameEventArgs() = default;
void ScriptingGameEventArgs::Describe(engine::TypeBuilder<ScriptingGameEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AddFuelToPowerGeneratorEventArgs::Describe(engine::TypeBuilder<AddFuelToPowerGeneratorEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void OutOfFuelInGeneratorEventArgs::Describe(engine::TypeBuilder<OutOfFuelInGeneratorEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AccountBalanceChangedEventArgs::Describe(engine::TypeBuilder<AccountBalanceChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AccountHealthChangedEventArgs::Describe(engine::TypeBuilder<AccountHealthChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void ForceUpdateNotificationsEventArgs::Describe(engine::TypeBuilder<ForceUpdateNotificationsEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void RemoveNotificationsEventArgs::Describe(engine::TypeBuilder<RemoveNotificationsEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void RequestUpdateAutoRepairEventArgs::Describe(engine::TypeBuilder<RequestUpdateAutoRepairEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void ResponseUpdateAutoRepairEventArgs::Describe(engine::TypeBuilder<ResponseUpdateAutoRepairEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void CleanMessagesFromNpc::Describe(engine::TypeBuilder<CleanMessagesFromNpc>& t) {
  t.TypeId("CleanMessagesFromNpc").Base<ScriptingGameEventArgs>();
  t.Layout(0);
}

void ScriptingGameEventNotification::Describe(engine::TypeBuilder<ScriptingGameEventNotification>& t) {
  t.TypeId("ScriptingGameEventNotification").Implements<INotificationData, IMarkAsReadOnSessionFinished>();
  t.Field("ScriptingEvent", &ScriptingGameEventNotification::ScriptingEvent).Key(0);
}

}  // namespace core
