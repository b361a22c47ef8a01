#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/TemplateReader.h"

namespace ui {

// A colour for each range of a number.
struct ValueMappedColorPalette {
  ENGINE_RECORD(ValueMappedColorPalette)

  struct ColorData {
    ENGINE_RECORD(ColorData)
    bool InRange(float value) const { return From <= value && value <= To; }

    float From = 0;
    float To = 0;
    engine::Color Color;
  };

  // That of the first range that holds the value. Without one white, and a warning in the log.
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
