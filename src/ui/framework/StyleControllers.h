#pragma once

#include <vector>

#include "ui/framework/BaseView.h"
#include "ui/framework/StylePresets.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace ui {

// Gives a widget the look of a preset: when it is created, and whenever it gets another one. What looks so already
// isn't touched. A second preset may lie in front of the first one for a while.
//
//   {"type": "GraphicStyleController", "TargetGraphic": {"ref": "frame"}, "_preset": {"asset": "UI/Styles/Accent"}}
class AbstractUiStyleControllerBase : public BaseView {
 public:
  ENGINE_TYPE(AbstractUiStyleControllerBase)

  virtual const engine::TypeInfo& PresetType() const = 0;
  // None, and one of another kind, change nothing. An override in use stays in front of a new preset.
  virtual void SetPreset(const engine::AnyAssetRef& preset, bool asOverride) = 0;
  virtual void ClearOverride() = 0;
  // Applies the present preset; nothing without one.
  virtual void UpdateStyle() = 0;

  void OnCreate() override;

 protected:
  // None of these writes what is there already, nor to a target that is missing.
  static void SetColor(engine::Graphic* graphic, const engine::Color& color);
  static void SetColor(engine::CanvasGroup* group, const engine::Color& color);  // only its opacity
  static void SetTextMaterial(engine::Label* label, const engine::AssetRef<engine::Material>& material);
  static void SetTextFontAsset(engine::Label* label, const engine::AssetRef<engine::Font>& font);

 private:
  bool _updateStyleOnAwake = true;
};

// A controller for one kind of preset. Describe its field with the others:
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

  // A part of the button, which may consist of several graphics.
  struct Element {
    ENGINE_RECORD(Element)
    void SetVisible(bool visible) const;

    engine::Ref<engine::Graphic> Target;
    std::vector<engine::Ref<engine::Graphic>> AdditionalTargets;
  };
  struct TextElement {
    ENGINE_RECORD(TextElement)
    engine::Ref<engine::Label> Target;
    std::vector<engine::Ref<engine::Label>> AdditionalTargets;  // these keep their font and material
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

// Only the opacity of the colour counts.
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
  engine::Ref<engine::Graphic> _gradient;  // has the colour of the borders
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

  // On or off; templates may call it.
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
