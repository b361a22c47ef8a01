#pragma once

#include "battle/rules/input/SettingRequests.h"
#include "core/events/GameEventArgs.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct GamePreferences;
}  // namespace core

namespace battle {

// On every character: whether its weapon fires by itself once a target is locked.
struct AutoShootActiveSetting {
  bool AutoShootActive = false;
  bool LimitHipFireRange = false;
};

// From the settings screen, when the option is shown or changed.
class AutoShootToggleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AutoShootToggleEventArgs)
  explicit AutoShootToggleEventArgs(bool autoShootActivated = false, bool limitHipFireRange = false)
      : AutoShootActivated(autoShootActivated), LimitHipFireRange(limitHipFireRange) {}

  bool AutoShootActivated;
  bool LimitHipFireRange;
};

// The same for the server.
class AutoShootToggleOperation final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(AutoShootToggleOperation)
  explicit AutoShootToggleOperation(bool autoShootEnabled = false, bool limitHipFireRange = false)
      : AutoShootEnabled(autoShootEnabled), LimitHipFireRange(limitHipFireRange) {}

  bool AutoShootEnabled;
  bool LimitHipFireRange;

  AutoShootActiveSetting GetSetting() const { return {AutoShootEnabled, LimitHipFireRange}; }
};

using AutoShootToggleRequestHandler = SettingOperationHandler<AutoShootToggleOperation, AutoShootActiveSetting>;

// Every battle begins with what the player's preferences say; then the settings screen is followed.
class AutoShootEnablingClientSystem final : public SettingRequestSystem<AutoShootActiveSetting>,
                                            public engine::IInjectable {
 public:
  ENGINE_TYPE(AutoShootEnablingClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // In the tutorial the setting stays off.
  void EnableTutorialMode() { _isTutorial = true; }

 private:
  void OnDestroy() override;
  void CreateToggleRequest(bool autoShootActive, bool limitHipFireRange);

  const core::GamePreferences* _gamePreferences = nullptr;
  core::EventManager* _eventManager = nullptr;
  core::OperationProcessor* _operationProcessor = nullptr;
  bool _isTutorial = false;
};

class AutoShootEnablingServerSystem final : public SettingRequestSystem<AutoShootActiveSetting> {
 public:
  ENGINE_TYPE(AutoShootEnablingServerSystem)
  static void Place(engine::SystemPlace& p);
};

}  // namespace battle
