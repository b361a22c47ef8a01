/*
 * Gives one graphic the colour that belongs to an integer key, from a list of keys and colours
 * with a default.
 */
#include "ui/framework/UiColorPresetConfig.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void UiColorPresetConfig::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("Key", &Data::Key);
  t.Field("Value", &Data::Value);
}

void UiColorPresetConfig::Describe(engine::TypeBuilder<UiColorPresetConfig>& t) {
  t.Field("_targetGraphic", &UiColorPresetConfig::_targetGraphic);
  t.Field("_defaultValue", &UiColorPresetConfig::_defaultValue);
  t.Field("_settings", &UiColorPresetConfig::_settings);
}

// Of several entries with the same key the first counts; an unknown key gives the default. The
// target graphic has to be set.
void UiColorPresetConfig::SetValue(int32_t key) const {
  const auto setting = std::ranges::find(_settings, key, &Data::Key);
  _targetGraphic.Get()->SetColor(setting == _settings.end() ? _defaultValue : setting->Value);
}

}  // namespace ui
