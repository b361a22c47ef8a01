#include "battle/rules/input/SprintSettings.h"

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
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
  _operationProcessor = &scope.Get<core::OperationProcessor>();
  _eventManager = &scope.Get<core::EventManager>();
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<SprintStopsAimingToggleEventArgs>(
      [this](const SprintStopsAimingToggleEventArgs& eventArgs) {
        _operationProcessor->Send(SprintSettingsChangeOperation(eventArgs.SprintStopsAiming), nullptr);
        GetWorld().Create(SettingRequest<SprintSettings>{{}, {eventArgs.SprintStopsAiming}});
      },
      this);
}

void SprintSettingsClientSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void SprintSettingsServerSystem::Describe(engine::TypeBuilder<SprintSettingsServerSystem>& t) {
  t.Base<engine::System>();
}
void SprintSettingsServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}

}  // namespace battle
