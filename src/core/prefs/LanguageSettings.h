#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/prefs/SettingsValues.h"

namespace core {

class ConfigVarManager;

// The language that the player reads, one of those of the string tables: they have to be initialized before any of this
// is used.
class LanguageSettings {
 public:
  ENGINE_RECORD(LanguageSettings)

  static void RegisterConfigVars(ConfigVarManager& vars);
  // Whether players are offered the choice.
  static bool CanSwitchLocalization();

  // On the first start of an installation, the language of the system can become the player's.
  void Apply();
  bool IsValid() const;
  // The first language stands for one that isn't there.
  void SwitchLocaleSetting(int32_t index);

  // A switch for each language; that of the selected one is on.
  const std::vector<SettingsBoolValue>& Locales() { return GetLocales(); }
  int32_t SelectedLanguageValue() const { return _selectedLanguageValue.Value; }

 private:
  struct LocaleName {
    ENGINE_RECORD(LocaleName)
    std::string Code;
    LocalizedReference LocalizedName;
  };

  std::vector<SettingsBoolValue>& GetLocales();
  std::vector<SettingsBoolValue> LoadLocales();
  void Select(int32_t index, std::vector<SettingsBoolValue>& locales);

  SettingsGenericValue<int32_t> _selectedLanguageValue;
  std::vector<LocaleName> _localesLocalization;  // only the default preferences have them
  std::optional<std::vector<SettingsBoolValue>> _locales;
};

}  // namespace core
