/*
 * Registers the palette types with the engine and finds the colour for a number by scanning the
 * ranges in their listed order.
 */
#include "ui/framework/style/ValueMappedColorPalette.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void ValueMappedColorPalette::ColorData::Describe(engine::TypeBuilder<ColorData>& t) {
  t.Field("From", &ColorData::From);
  t.Field("To", &ColorData::To);
  t.Field("Color", &ColorData::Color);
}

void ValueMappedColorPalette::Describe(engine::TypeBuilder<ValueMappedColorPalette>& t) {
  t.Field("Colors", &ValueMappedColorPalette::Colors);
}

void ValueMappedColorPaletteAsset::Describe(engine::TypeBuilder<ValueMappedColorPaletteAsset>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_palette", &ValueMappedColorPaletteAsset::_palette);
}

// Both ends belong to a range, so with 0 to 10 followed by 10 to 20, the value 10 gets the first
// colour. A gap between ranges leads to the warning.
engine::Color ValueMappedColorPalette::FindColor(float value) const {
  const auto data = std::ranges::find_if(Colors, [value](const ColorData& color) { return color.InRange(value); });
  if (data != Colors.end()) return data->Color;
  engine::Logger::Get("ValueMappedColorPalette").Warn("No color mapping for value {Value}", value);
  return engine::Color();
}

}  // namespace ui
