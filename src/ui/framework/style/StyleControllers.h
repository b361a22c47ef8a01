#pragma once

#include <vector>

#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/StylePresets.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace ui {

// Applies a preset to a widget: when the widget is created, and whenever the preset changes. Values that are the same
// aren't written again. An override can replace the preset for a while.
//
//   {"type": "GraphicStyleController", "TargetGraphic": {"ref": "frame"}, "_preset": {"asset": "UI/Styles/Accent"}}
class AbstractUiStyleControllerBase : public BaseView {
 public:
  ENGINE_TYPE(AbstractUiStyleControllerBase)

  virtual const engine::TypeInfo& PresetType() const = 0;
  // Ignores an empty preset, and a preset of another type. An override in use stays in use when the preset changes.
  virtual void SetPreset(const engine::AnyAssetRef& preset, bool asOverride) = 0;
  virtual void ClearOverride() = 0;
  // Applies the current preset. Does nothing without a preset.
  virtual void UpdateStyle() = 0;

  void OnCreate() override;

 protected:
  // The functions for setting values skip values that are the same, and missing targets.
  static void SetColor(engine::Graphic* graphic, const engine::Color& color);
  static void SetColor(engine::CanvasGroup* group, const engine::Color& color);  // only sets the opacity
  static void SetTextMaterial(engine::Label* label, const engine::AssetRef<engine::Material>& material);
  static void SetTextFontAsset(engine::Label* label, const engine::AssetRef<engine::Font>& font);

 private:
  bool _updateStyleOnAwake = true;
};

// A controller for one type of preset. Describe its field together with your own:
//
//   t.Base<AbstractUiStyleControllerBase>();
//   t.Field("_preset", &TextStyleController::_preset);
template <class T>
class AbstractUiStyleController : public AbstractUiStyleControllerBase {
 public:
  const engine::AssetRef<T>& Preset() const { return _useOverridePreset ? _overridePreset : _preset; }

  const engine::TypeInfo& PresetType() const override { return T::StaticType(); }
  void SetPreset(const engine::AnyAssetRef& preset, bool asOverride) override {
    engine::AssetRef<T> own(preset);
    if (!own) return;
    (asOverride ? _overridePreset : _preset) = std::move(own);
    _useOverridePreset |= asOverride;
    UpdateStyle();
  }
  void ClearOverride() override {
    _useOverridePreset = false;
    UpdateStyle();
  }
  void UpdateStyle() override {
    if (const T* preset = Preset().Get()) Apply(*preset);
  }

 protected:
  virtual void Apply(const T& preset) = 0;

  engine::AssetRef<T> _preset;

 private:
  bool _useOverridePreset = false;
  engine::AssetRef<T> _overridePreset;
};

class ButtonStyleController final : public AbstractUiStyleController<ColorButtonStylePresetAsset> {
 public:
  ENGINE_TYPE(ButtonStyleController)

  // A part of the button. It may consist of several graphics.
  struct Element {
    ENGINE_RECORD(Element)
    void SetVisible(bool visible) const;

    engine::Ref<engine::Graphic> Target;
    std::vector<engine::Ref<engine::Graphic>> AdditionalTargets;
  };
  struct TextElement {
    ENGINE_RECORD(TextElement)
    engine::Ref<engine::Label> Target;
    std::vector<engine::Ref<engine::Label>> AdditionalTargets;  // only get the colour, and keep their font and material
  };

 private:
  void Apply(const ColorButtonStylePresetAsset& preset) override;

  Element _background;
  Element _gradient;
  Element _border;
  Element _borderGlow;  // hidden in styles without a glow
  Element _icon;
  TextElement _text;
};

// Only uses the opacity of the colour.
class CanvasGroupStyleController final : public AbstractUiStyleController<ColorPresetAsset> {
 public:
  ENGINE_TYPE(CanvasGroupStyleController)

 private:
  void Apply(const ColorPresetAsset& preset) override;

  engine::Ref<engine::CanvasGroup> CanvasGroup;
};

class GradientStyleController final : public AbstractUiStyleController<GradientPresetAsset> {
 public:
  ENGINE_TYPE(GradientStyleController)

 private:
  void Apply(const GradientPresetAsset& preset) override;

  engine::Ref<engine::GradientEffect> _target;
};

class GraphicArrayStyleController final : public AbstractUiStyleController<ColorPresetAsset> {
 public:
  ENGINE_TYPE(GraphicArrayStyleController)

 private:
  void Apply(const ColorPresetAsset& preset) override;

  std::vector<engine::Ref<engine::Graphic>> TargetGraphic;
};

class GraphicStyleController final : public AbstractUiStyleController<ColorPresetAsset> {
 public:
  ENGINE_TYPE(GraphicStyleController)

 private:
  void Apply(const ColorPresetAsset& preset) override;

  engine::Ref<engine::Graphic> TargetGraphic;
};

class PanelStyleController final : public AbstractUiStyleController<PanelStylePresetAsset> {
 public:
  ENGINE_TYPE(PanelStyleController)

 private:
  void Apply(const PanelStylePresetAsset& preset) override;

  engine::Ref<engine::Graphic> _background;
  engine::Ref<engine::Graphic> _backgroundElement;
  engine::Ref<engine::Graphic> _gradient;  // gets the colour of the borders
  std::vector<engine::Ref<engine::Graphic>> _borders;
};

class TextStyleController final : public AbstractUiStyleController<TextStylePresetAsset> {
 public:
  ENGINE_TYPE(TextStyleController)

 private:
  void Apply(const TextStylePresetAsset& preset) override;

  engine::Ref<engine::Label> _label;
};

class ToggleStyleController final : public AbstractUiStyleController<ToggleStylePresetAsset> {
 public:
  ENGINE_TYPE(ToggleStyleController)

  // Shows the toggle as on or off. Templates may call it.
  void SetState(bool state);

 private:
  void Apply(const ToggleStylePresetAsset& preset) override;

  engine::Ref<engine::Graphic> _background;
  engine::Ref<engine::Graphic> _border;
  engine::Ref<engine::Graphic> _borderGlow;
  engine::Ref<engine::Graphic> _gradient;
  engine::Ref<engine::Graphic> _checkMark;
  engine::Ref<engine::Graphic> _checkMarkGlow;
  bool _state = false;
};

}  // namespace ui
