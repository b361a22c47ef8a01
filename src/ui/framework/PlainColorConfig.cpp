/*
 * Colours a graphic by looking up a state's key in a table of settings filled through the
 * registered fields.
 */
#include "ui/framework/PlainColorConfig.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void PlainColorConfig::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("Key", &Data::Key);
  t.Field("Value", &Data::Value);
}

void PlainColorConfig::Describe(engine::TypeBuilder<PlainColorConfig>& t) {
  t.Field("_targetGraphic", &PlainColorConfig::_targetGraphic);
  t.Field("_defaultValue", &PlainColorConfig::_defaultValue);
  t.Field("_settings", &PlainColorConfig::_settings);
}

void PlainColorConfig::SetValue(int32_t key) const {
  // The first entry with the key wins, so a later duplicate has no effect; without one the default
  // colour is set.
  const auto setting = std::ranges::find(_settings, key, &Data::Key);
  _targetGraphic.Get()->SetColor(setting == _settings.end() ? _defaultValue : setting->Value);
}

}  // namespace ui
