#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/prefs/SettingsValues.h"

namespace core {

class ConfigVarManager;

// The player's language, one of those in the string tables.
// Initialize the string tables before using this class.
class LanguageSettings {
 public:
  ENGINE_RECORD(LanguageSettings)

  static void RegisterConfigVars(ConfigVarManager& vars);
  // Whether players can choose the language.
  static bool CanSwitchLocalization();

  // Applies the language. At the first start after installation, the system's language may be used.
  void Apply();
  bool IsValid() const;
  // An invalid index selects the first language.
  void SwitchLocaleSetting(int32_t index);

  // A switch for each language; only that of the selected language is on.
  const std::vector<SettingsBoolValue>& Locales() { return GetLocales(); }
  int32_t SelectedLanguageValue() const { return _selectedLanguageValue.Value; }
  const LocalizedReference& LocalizedName() const { return _selectedLanguageValue.LocalizedName; }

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
  std::vector<LocaleName> _localesLocalization;  // only set in the default preferences
  std::optional<std::vector<SettingsBoolValue>> _locales;
};

}  // namespace core
