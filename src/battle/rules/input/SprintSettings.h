#pragma once

#include "battle/rules/input/SettingRequests.h"
#include "core/events/GameEventArgs.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct GamePreferences;
}  // namespace core

namespace battle {

// On every character: whether it stops aiming in order to sprint. With false a character can't sprint while it aims.
struct SprintSettings {
  bool SprintStopsAiming = false;
};

// Raised when the player changes "sprint stops aiming" on the settings screen.
class SprintStopsAimingToggleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SprintStopsAimingToggleEventArgs)
  explicit SprintStopsAimingToggleEventArgs(bool sprintStopsAiming = false) : SprintStopsAiming(sprintStopsAiming) {}

  bool SprintStopsAiming;
};

// Tells the server that the player has changed "sprint stops aiming".
class SprintSettingsChangeOperation final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(SprintSettingsChangeOperation)
  explicit SprintSettingsChangeOperation(bool sprintStopsAiming = false) : SprintStopsAiming(sprintStopsAiming) {}

  bool SprintStopsAiming;

  SprintSettings GetSetting() const { return {SprintStopsAiming}; }
};

using SprintSettingsRequestHandler = SettingOperationHandler<SprintSettingsChangeOperation, SprintSettings>;

// Starts each battle with the setting from the player's preferences, then follows the settings screen.
class SprintSettingsClientSystem final : public SettingRequestSystem<SprintSettings>, public engine::IInjectable {
 public:
  ENGINE_TYPE(SprintSettingsClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnDestroy() override;
  void Apply(bool sprintStopsAiming);

  const core::GamePreferences* _gamePreferences = nullptr;
  core::EventManager* _eventManager = nullptr;
  core::OperationProcessor* _operationProcessor = nullptr;
};

class SprintSettingsServerSystem final : public SettingRequestSystem<SprintSettings> {
 public:
  ENGINE_TYPE(SprintSettingsServerSystem)
  static void Place(engine::SystemPlace& p);
};

}  // namespace battle
