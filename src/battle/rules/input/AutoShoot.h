#pragma once

#include "battle/rules/input/SettingRequests.h"
#include "core/events/GameEventArgs.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct GamePreferences;
}  // namespace core

namespace battle {

// On every character: whether its weapon fires automatically when a target is locked.
struct AutoShootActiveSetting {
  bool AutoShootActive = false;
  bool LimitHipFireRange = false;
};

// Published by the settings screen when it shows or changes the option.
class AutoShootToggleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AutoShootToggleEventArgs)
  explicit AutoShootToggleEventArgs(bool autoShootActivated = false, bool limitHipFireRange = false)
      : AutoShootActivated(autoShootActivated), LimitHipFireRange(limitHipFireRange) {}

  bool AutoShootActivated;
  bool LimitHipFireRange;
};

// Tells the server that the player has changed the auto shoot settings.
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

// Starts each battle with the settings from the player's preferences, then follows the settings screen.
class AutoShootEnablingClientSystem final : public SettingRequestSystem<AutoShootActiveSetting>,
                                            public engine::IInjectable {
 public:
  ENGINE_TYPE(AutoShootEnablingClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // In the tutorial auto shoot stays off.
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
