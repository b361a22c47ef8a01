/*
 * Brings the sprint setting from the preferences and the settings screen to the characters. On the
 * client both events end in Apply, which informs the server and also creates a local request;
 * SettingRequestSystem then writes that request to the characters. The server system adds only its
 * type and place to the same base class.
 */
#include "battle/rules/input/SprintSettings.h"

#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/session/SessionEvents.h"
#include "net/world/SystemGroups.h"

namespace battle {

void SprintStopsAimingToggleEventArgs::Describe(engine::TypeBuilder<SprintStopsAimingToggleEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void SprintSettingsChangeOperation::Describe(engine::TypeBuilder<SprintSettingsChangeOperation>& t) {
  t.TypeId("SprintSettingsChangeOperation").Base<core::AbstractOperation>().Mark(core::kSentByClients);
  t.Field("SprintStopsAiming", &SprintSettingsChangeOperation::SprintStopsAiming).Key(0);
}

void SprintSettingsClientSystem::Describe(engine::TypeBuilder<SprintSettingsClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void SprintSettingsClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::LocalPlayerId>();
}

void SprintSettingsClientSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_gamePreferences, _operationProcessor, _eventManager);
  // Drops earlier subscriptions of this system first, so that a repeated injection doesn't make
  // one event call Apply twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<SprintStopsAimingToggleEventArgs>(
      [this](const SprintStopsAimingToggleEventArgs& eventArgs) { Apply(eventArgs.SprintStopsAiming); }, this);
  // The preference is read when the event arrives, not when subscribing, so changes made in
  // between count.
  _eventManager->Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto&) { Apply(_gamePreferences->GameplaySettings.SprintStopsAiming.Value); }, this);
}

void SprintSettingsClientSystem::OnDestroy() {
  // The subscribed lambdas hold this and must not outlive the system. The pointer is null if
  // nothing was ever injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void SprintSettingsClientSystem::Apply(bool sprintStopsAiming) {
  _operationProcessor->Send(SprintSettingsChangeOperation(sprintStopsAiming), nullptr);
  // Without a player id the request matches each character in this world that has SprintSettings.
  GetWorld().Create(SettingRequest<SprintSettings>{{}, {sprintStopsAiming}});
}

void SprintSettingsServerSystem::Describe(engine::TypeBuilder<SprintSettingsServerSystem>& t) {
  t.Base<engine::System>();
}
void SprintSettingsServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}

}  // namespace battle
