#include "core/prefs/LanguageSettings.h"

#include <algorithm>

#include "core/config/ConfigVarManager.h"
#include "engine/files/KeyValues.h"
#include "engine/locale/StringTables.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

constexpr std::string_view kPrefsKey = "selected-locale";  // the string tables read it at their start
constexpr std::string_view kPrefsLocaleInitialized = "locale-initialized";

const engine::Logger kLog = engine::Logger::Get("LanguageSettings");

ConfigVar* _canSwitchLocalization;
ConfigVar* _supportSystemLocaleSelector;

bool IsIn(int32_t index, const std::vector<SettingsBoolValue>& locales) {
  return index >= 0 && index < std::ssize(locales);
}

}  // namespace

void LanguageSettings::LocaleName::Describe(engine::TypeBuilder<LocaleName>& t) {
  t.Field("Code", &LocaleName::Code);
  t.Field("LocalizedName", &LocaleName::LocalizedName);
}
void LanguageSettings::Describe(engine::TypeBuilder<LanguageSettings>& t) {
  t.Field("_selectedLanguageValue", &LanguageSettings::_selectedLanguageValue);
  t.Field("_localesLocalization", &LanguageSettings::_localesLocalization).NotWritten();
}

void LanguageSettings::RegisterConfigVars(ConfigVarManager& vars) {
  vars.RegisterConfigVar(_canSwitchLocalization,
                         {"localization.can_switch_localization", "false", "User can change Localization"});
  vars.RegisterConfigVar(_supportSystemLocaleSelector, {"localization.support_system_locale_selector", "false",
                                                        "Game will try to choose locale based on system locale."});
}

bool LanguageSettings::CanSwitchLocalization() {
  return _canSwitchLocalization->BoolValue();
}

void LanguageSettings::Apply() {
  engine::KeyValues& keyValues = engine::KeyValues::Shared();
  if (_supportSystemLocaleSelector->BoolValue() && !keyValues.Has(kPrefsLocaleInitialized)) {
    _selectedLanguageValue.Value = engine::StringTables::Shared().Selected();
    keyValues.Set(kPrefsLocaleInitialized, 1);
    keyValues.Save();
  }
  SwitchLocaleSetting(_selectedLanguageValue.Value);
}

bool LanguageSettings::IsValid() const {
  const int32_t index = _selectedLanguageValue.Value;
  return index >= 0 && index < std::ssize(engine::StringTables::Shared().Languages());
}

std::vector<SettingsBoolValue>& LanguageSettings::GetLocales() {
  if (!_locales) _locales = LoadLocales();
  return *_locales;
}

std::vector<SettingsBoolValue> LanguageSettings::LoadLocales() {
  std::vector<SettingsBoolValue> locales;
  for (const engine::Language& language : engine::StringTables::Shared().Languages()) {
    const auto name = std::ranges::find(_localesLocalization, language.code, &LocaleName::Code);
    if (name == _localesLocalization.end())
      kLog.Error("Missing localized name preference for locale {Code}", language.code);
    locales.push_back({false, name == _localesLocalization.end() ? LocalizedReference() : name->LocalizedName});
  }
  if (locales.empty()) {
    kLog.Error("No locales has been loaded");
  } else {
    Select(_selectedLanguageValue.Value, locales);
  }
  return locales;
}

void LanguageSettings::SwitchLocaleSetting(int32_t index) {
  std::vector<SettingsBoolValue>& locales = GetLocales();
  if (locales.empty()) return kLog.Error("No locales has been loaded");
  const int32_t previous = _selectedLanguageValue.Value;
  if (IsIn(previous, locales)) {
    locales[static_cast<size_t>(previous)].Value = false;
  } else {
    kLog.Error("Previous selected language index is out of range. (Count = {Count})", locales.size());
  }
  Select(index, locales);
}

void LanguageSettings::Select(int32_t index, std::vector<SettingsBoolValue>& locales) {
  if (!IsIn(index, locales)) {
    index = 0;
    kLog.Error("Selected language index is out of range. Set to 0 (Count = {Count})", locales.size());
  }
  _selectedLanguageValue.Value = index;
  locales[static_cast<size_t>(index)].Value = true;
  engine::StringTables& tables = engine::StringTables::Shared();
  tables.Select(index);
  engine::KeyValues::Shared().Set(kPrefsKey, tables.Languages()[static_cast<size_t>(index)].code);
  engine::KeyValues::Shared().Save();
}

}  // namespace core
