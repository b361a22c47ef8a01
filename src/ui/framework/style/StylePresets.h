#pragma once

#include <cstdint>

#include "engine/math/Color.h"
#include "engine/scene/TemplateReader.h"
#include "engine/ui/Graphics.h"

namespace engine {
class Font;
class Material;
}  // namespace engine

// The looks of widgets, in files that many widgets share: below content/UI/Styles. The controllers in
// StyleControllers.h apply a preset to a widget; UiStyleConfig.h lets views choose a preset by their state.
namespace ui {

// The colour variants of buttons.
enum class UiStyle { Default = 0, Green = 1, Yellow = 2, Red = 3, White = 4 };
void Describe(engine::TypeBuilder<UiStyle>& t);

class AbstractStylePresetAsset : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(AbstractStylePresetAsset)
};

//   {"format": 1, "type": "ColorPresetAsset", "_color": "#5FC08AFF"}
class ColorPresetAsset final : public AbstractStylePresetAsset {
 public:
  ENGINE_TYPE(ColorPresetAsset)

  const engine::Color& Color() const { return _color; }

 private:
  engine::Color _color;
};

// Returns transparent black without a preset.
engine::Color ColorOf(const engine::AssetRef<ColorPresetAsset>& preset);

class TextStylePresetAsset final : public AbstractStylePresetAsset {
 public:
  ENGINE_TYPE(TextStylePresetAsset)

  engine::Color Color() const { return ColorOf(_color); }
  // Labels keep their own value if the preset has none.
  const engine::AssetRef<engine::Material>& Material() const { return _material; }
  const engine::AssetRef<engine::Font>& FontAsset() const { return _fontAsset; }

 private:
  engine::AssetRef<ColorPresetAsset> _color;
  engine::AssetRef<engine::Material> _material;
  engine::AssetRef<engine::Font> _fontAsset;
};

class PanelStylePresetAsset final : public AbstractStylePresetAsset {
 public:
  ENGINE_TYPE(PanelStylePresetAsset)

  engine::Color Background() const { return ColorOf(_backgroundColor); }
  engine::Color BackgroundElement() const { return ColorOf(_backgroundElementColor); }
  engine::Color Border() const { return ColorOf(_borderColor); }

 private:
  engine::AssetRef<ColorPresetAsset> _backgroundColor;
  engine::AssetRef<ColorPresetAsset> _backgroundElementColor;
  engine::AssetRef<ColorPresetAsset> _borderColor;
};

// The settings for a GradientEffect.
class GradientPresetAsset final : public AbstractStylePresetAsset {
 public:
  ENGINE_TYPE(GradientPresetAsset)

  engine::GradientMode GradientMode() const { return _gradientMode; }
  engine::GradientDir GradientDir() const { return _gradientDir; }
  bool OverwriteAllColor() const { return _overwriteAllColor; }
  const engine::Color& Vertex1() const { return _vertex1; }
  const engine::Color& Vertex2() const { return _vertex2; }

 private:
  engine::GradientMode _gradientMode = engine::GradientMode::Global;
  engine::GradientDir _gradientDir = engine::GradientDir::Vertical;
  bool _overwriteAllColor = false;
  engine::Color _vertex1;
  engine::Color _vertex2 = {0, 0, 0, 1};
};

// Each part of the toggle has a colour for on and a colour for off.
class ToggleStylePresetAsset final : public AbstractStylePresetAsset {
 public:
  ENGINE_TYPE(ToggleStylePresetAsset)

  struct Element {
    ENGINE_RECORD(Element)
    engine::Color GetColor(bool state) const { return ColorOf(state ? _onState : _offState); }

    engine::AssetRef<ColorPresetAsset> _onState;
    engine::AssetRef<ColorPresetAsset> _offState;
  };

  engine::Color GetBackgroundColor(bool state) const { return _background.GetColor(state); }
  engine::Color GetBorderColor(bool state) const { return _border.GetColor(state); }
  engine::Color GetBorderGlowColor(bool state) const { return _borderGlow.GetColor(state); }
  engine::Color GetGradientColor(bool state) const { return _gradient.GetColor(state); }
  engine::Color GetCheckMarkColor(bool state) const { return _checkMark.GetColor(state); }
  engine::Color GetCheckMarkGlowColor(bool state) const { return _checkMarkGlow.GetColor(state); }

 private:
  Element _background;
  Element _border;
  Element _borderGlow;
  Element _gradient;
  Element _checkMark;
  Element _checkMarkGlow;
};

class ColorButtonStylePresetAsset final : public AbstractStylePresetAsset {
 public:
  ENGINE_TYPE(ColorButtonStylePresetAsset)

  class State {
   public:
    ENGINE_RECORD(State)

    engine::Color BackgroundColor() const { return ColorOf(_background); }
    engine::Color GradientColor() const { return ColorOf(_gradient); }
    engine::Color BorderColor() const { return ColorOf(_border); }
    engine::Color BorderGlowColor() const { return ColorOf(_borderGlow); }  // transparent if the button has no glow
    engine::Color IconColor() const { return ColorOf(_icon); }
    engine::Color TextColor() const;
    engine::AssetRef<engine::Material> TextMaterial() const;
    engine::AssetRef<engine::Font> TextFontAsset() const;

   private:
    engine::AssetRef<ColorPresetAsset> _background;
    engine::AssetRef<ColorPresetAsset> _gradient;
    engine::AssetRef<ColorPresetAsset> _border;
    engine::AssetRef<ColorPresetAsset> _borderGlow;
    engine::AssetRef<ColorPresetAsset> _icon;
    engine::AssetRef<TextStylePresetAsset> _text;
  };

  const State& GetStateStylePreset() const { return _normalState; }

 private:
  State _normalState;
  State _pressedState;  // unused: buttons look the same while they are pressed
};

}  // namespace ui
