#pragma once

#include "battle/client/settings/ISettings.h"
#include "engine/base/OrderedMap.h"

namespace battle {

// The settings of a client, one for each class. The current scene may override them. The settings have to stay alive
// while they are registered. Nothing changes before Apply is called.
class SettingsManager {
 public:
  // False, with an error in the log, when there are settings of that class already.
  bool TryRegisterSetting(const ISettings& setting);
  void RegisterOrReplaceSetting(const ISettings& setting);
  // Removes the registered settings of the same class.
  void UnregisterSetting(const ISettings& setting);

  // Ignores invalid settings.
  void RegisterOrReplaceSettingOverride(const ISettings& setting);
  void UnregisterSettingOverride(const ISettings& setting);

  // The scope of the client's current state. Call it with null when that scope ends.
  void SetCurrentScopeContainer(engine::Scope* container) { _container = container; }

  void Apply() const;

 private:
  using SettingsByType = engine::OrderedMap<const engine::TypeInfo*, const ISettings*>;

  SettingsByType _settings;
  SettingsByType _settingOverrides;
  engine::Scope* _container = nullptr;
};

}  // namespace battle
