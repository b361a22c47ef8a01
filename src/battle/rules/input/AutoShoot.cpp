/*
 * Turns two events, the toggle from the settings screen and the start of a battle, into auto shoot
 * settings for the server and for the client's own world. InjectFrom subscribes to both, and both
 * handlers end in CreateToggleRequest, which drops the change in the tutorial. The client and
 * server systems share the base SettingRequestSystem and differ here in the world where they are
 * placed.
 */
#include "battle/rules/input/AutoShoot.h"

#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/session/SessionEvents.h"
#include "net/world/SystemGroups.h"

namespace battle {

void AutoShootToggleEventArgs::Describe(engine::TypeBuilder<AutoShootToggleEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void AutoShootToggleOperation::Describe(engine::TypeBuilder<AutoShootToggleOperation>& t) {
  t.TypeId("AutoShootToggleOperation").Base<core::AbstractOperation>().Mark(core::kSentByClients);
  t.Field("AutoShootEnabled", &AutoShootToggleOperation::AutoShootEnabled).Key(0);
  t.Field("LimitHipFireRange", &AutoShootToggleOperation::LimitHipFireRange).Key(1);
}

void AutoShootEnablingClientSystem::Describe(engine::TypeBuilder<AutoShootEnablingClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void AutoShootEnablingClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::LocalPlayerId>();
}

void AutoShootEnablingClientSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_gamePreferences, _operationProcessor, _eventManager);
  // Clears this system's earlier handlers, so a repeated injection doesn't send each change twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<AutoShootToggleEventArgs>(
      [this](const AutoShootToggleEventArgs& eventArgs) {
        CreateToggleRequest(eventArgs.AutoShootActivated, eventArgs.LimitHipFireRange);
      },
      this);
  // The preference is read when the event arrives, not at injection, so changes made in between
  // count. The hip fire limit starts as false until a toggle event brings another value.
  _eventManager->Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto&) { CreateToggleRequest(_gamePreferences->GameplaySettings.AutoShoot.Value, false); }, this);
}

void AutoShootEnablingClientSystem::OnDestroy() {
  // The handlers capture this and must not outlive the system. The pointer is still null if
  // nothing was injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void AutoShootEnablingClientSystem::CreateToggleRequest(bool autoShootActive, bool limitHipFireRange) {
  if (_isTutorial) return;
  _operationProcessor->Send(AutoShootToggleOperation(autoShootActive, limitHipFireRange), nullptr);
  GetWorld().Create(SettingRequest<AutoShootActiveSetting>{{}, {autoShootActive, limitHipFireRange}});
}

void AutoShootEnablingServerSystem::Describe(engine::TypeBuilder<AutoShootEnablingServerSystem>& t) {
  t.Base<engine::System>();
}
void AutoShootEnablingServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}

}  // namespace battle
