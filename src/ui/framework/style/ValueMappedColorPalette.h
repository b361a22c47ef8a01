#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/TemplateReader.h"

namespace ui {

// Assigns a colour to each range of a number.
struct ValueMappedColorPalette {
  ENGINE_RECORD(ValueMappedColorPalette)

  struct ColorData {
    ENGINE_RECORD(ColorData)
    bool InRange(float value) const { return From <= value && value <= To; }

    float From = 0;
    float To = 0;
    engine::Color Color;
  };

  // The colour of the first range that contains the value. If there is none, logs a warning and returns white.
  engine::Color FindColor(float value) const;

  std::vector<ColorData> Colors;
};

class ValueMappedColorPaletteAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ValueMappedColorPaletteAsset)

  engine::Color FindColor(float value) const { return _palette.FindColor(value); }

 private:
  ValueMappedColorPalette _palette;
};

}  // namespace ui
