/*
 * Defines the Describe functions of the style configurations, the colour presets and
 * UiStyleBinding, which register fields by name with a TypeBuilder. They are templates, so the
 * compiler needs these bodies wherever it instantiates them for a key type. The group types
 * register just their list of configurations, while the single configurations register a target, a
 * default and a list of settings.
 */
#pragma once

#include "engine/types/TypeBuilder.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace ui {

template <class TKey, class TValue>
void UiStyleConfig<TKey, TValue>::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("Key", &Data::Key);
  t.Field("Value", &Data::Value);
}

// The names are plain strings: renaming a member doesn't change the name under which it is
// registered.
template <class TKey, class TValue>
void UiStyleConfig<TKey, TValue>::Describe(engine::TypeBuilder<UiStyleConfig>& t) {
  t.Field("_alias", &UiStyleConfig::_alias);
  t.Field("_uiStyleController", &UiStyleConfig::_uiStyleController);
  t.Field("_setAsOverride", &UiStyleConfig::_setAsOverride);
  t.Field("_defaultValue", &UiStyleConfig::_defaultValue);
  t.Field("_settings", &UiStyleConfig::_settings);
}

template <class TKey, class TValue>
void UiStyleGroupConfig<TKey, TValue>::Describe(engine::TypeBuilder<UiStyleGroupConfig>& t) {
  t.Field("_configurations", &UiStyleGroupConfig::_configurations);
}

template <class TKey>
void UiColorPresetConfig<TKey>::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("Key", &Data::Key);
  t.Field("Value", &Data::Value);
}

template <class TKey>
void UiColorPresetConfig<TKey>::Describe(engine::TypeBuilder<UiColorPresetConfig>& t) {
  t.Field("_targetGraphic", &UiColorPresetConfig::_targetGraphic);
  t.Field("_defaultValue", &UiColorPresetConfig::_defaultValue);
  t.Field("_settings", &UiColorPresetConfig::_settings);
}

template <class TKey>
void UiColorPresetGroupConfig<TKey>::Describe(engine::TypeBuilder<UiColorPresetGroupConfig>& t) {
  t.Field("_configurations", &UiColorPresetGroupConfig::_configurations);
}

// Registers the style group alone, without a Base call for PropertyBinding.
template <class T>
void UiStyleBinding<T>::Describe(engine::TypeBuilder<UiStyleBinding>& t) {
  t.Field("_uiStyle", &UiStyleBinding::_uiStyle);
}

}  // namespace ui
