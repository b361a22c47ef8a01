#pragma once

#include "battle/client/settings/ISettings.h"
#include "engine/base/OrderedMap.h"

namespace battle {

// The settings that hold for a client, one of each class. The place where the player is may override them. Whoever
// registers settings keeps them; nothing takes effect before Apply.
class SettingsManager {
 public:
  // False, and an error in the log, when there are some of that class.
  bool TryRegisterSetting(const ISettings& setting);
  void RegisterOrReplaceSetting(const ISettings& setting);
  // Any of that class.
  void UnregisterSetting(const ISettings& setting);

  // Invalid ones are passed over.
  void RegisterOrReplaceSettingOverride(const ISettings& setting);
  void UnregisterSettingOverride(const ISettings& setting);

  // That of the place where the player is, null when it ends.
  void SetCurrentScopeContainer(engine::Scope* container) { _container = container; }

  void Apply() const;

 private:
  using SettingsByType = engine::OrderedMap<const engine::TypeInfo*, const ISettings*>;

  SettingsByType _settings;
  SettingsByType _settingOverrides;
  engine::Scope* _container = nullptr;
};

}  // namespace battle
