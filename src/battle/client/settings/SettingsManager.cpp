/*
 * Keeps two maps from a settings class to a settings object, one for the base and one for
 * overrides. An override hides the base entry without removing it, so the base returns with the
 * first Apply after the override is unregistered.
 */
#include "battle/client/settings/SettingsManager.h"

#include "engine/log/Log.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("SettingsManager");

}

bool SettingsManager::TryRegisterSetting(const ISettings& setting) {
  if (_settings.Add(&setting.GetType(), &setting)) return true;
  kLog.Error("Setting already registered. Use \"RegisterOrReplaceSettingOverride\" to register setting override");
  return false;
}

void SettingsManager::RegisterOrReplaceSetting(const ISettings& setting) {
  _settings.Set(&setting.GetType(), &setting);
}

void SettingsManager::UnregisterSetting(const ISettings& setting) {
  _settings.Erase(&setting.GetType());
}

void SettingsManager::RegisterOrReplaceSettingOverride(const ISettings& setting) {
  if (setting.IsValid()) _settingOverrides.Set(&setting.GetType(), &setting);
}

void SettingsManager::UnregisterSettingOverride(const ISettings& setting) {
  // Invalid settings were never registered, so removing them mustn't erase another object's
  // override of the same class.
  if (setting.IsValid()) _settingOverrides.Erase(&setting.GetType());
}

void SettingsManager::Apply() const {
  // Overridden classes are skipped, so their base values don't take effect even briefly. Overrides
  // without a base entry are applied as well.
  for (const auto& [type, setting] : _settings)
    if (!_settingOverrides.Has(type)) setting->Apply(_container);
  for (const auto& [type, setting] : _settingOverrides) setting->Apply(_container);
}

}  // namespace battle
