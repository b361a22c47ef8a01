#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "ui/framework/style/StyleControllers.h"

// The looks of a view for its states, which are a flag, a number or an enumeration. Use these classes as fields of
// views, whose templates assign a preset to each state. The view's source has to include UiStyleConfigType.h.
//
//   UiStyleGroupConfig<bool> _selectedStyle;      // _selectedStyle.SetValue(isSelected);
//
//   "_selectedStyle": {"_configurations": [
//     {"_uiStyleController": {"ref": "frame"}, "_defaultValue": {"asset": "UI/Styles/Frame"},
//      "_settings": [{"Key": true, "Value": {"asset": "UI/Styles/SelectedFrame"}}]}]}
namespace ui {

// Selects a preset for the style controller of one widget.
template <class TKey, class TValue = AbstractStylePresetAsset>
class UiStyleConfig {
 public:
  ENGINE_RECORD(UiStyleConfig)

  struct Data {
    ENGINE_RECORD(Data)
    TKey Key{};
    engine::AssetRef<TValue> Value;
  };

  // The value of the first setting with the key, even if the value is empty. Without such a setting, the default.
  const engine::AssetRef<TValue>& GetValue(const TKey& key) const {
    const auto setting = std::ranges::find(_settings, key, &Data::Key);
    return setting == _settings.end() ? _defaultValue : setting->Value;
  }
  // An empty value leaves the widget as it is.
  void SetValue(const TKey& key) const {
    if (AbstractUiStyleControllerBase* style = _uiStyleController.Get())
      style->SetPreset(GetValue(key), _setAsOverride);
  }
  void ClearOverride() const {
    if (AbstractUiStyleControllerBase* style = _uiStyleController.Get()) style->ClearOverride();
  }

 private:
  std::string _alias;  // a name for readers of the template
  engine::Ref<AbstractUiStyleControllerBase> _uiStyleController;
  bool _setAsOverride = false;
  engine::AssetRef<TValue> _defaultValue;
  std::vector<Data> _settings;
};

// Selects the looks of several widgets by the same state.
template <class TKey, class TValue = AbstractStylePresetAsset>
class UiStyleGroupConfig {
 public:
  ENGINE_RECORD(UiStyleGroupConfig)

  void SetValue(const TKey& key) const {
    for (const auto& configuration : _configurations) configuration.SetValue(key);
  }
  void ClearOverride() const {
    for (const auto& configuration : _configurations) configuration.ClearOverride();
  }

 private:
  std::vector<UiStyleConfig<TKey, TValue>> _configurations;
};

// Selects the colour of a graphic that has no style controller.
template <class TKey>
class UiColorPresetConfig {
 public:
  ENGINE_RECORD(UiColorPresetConfig)

  struct Data {
    ENGINE_RECORD(Data)
    TKey Key{};
    engine::AssetRef<ColorPresetAsset> Value;
  };

  // Returns transparent black if there is no preset.
  engine::Color GetValue(const TKey& key) const {
    const auto setting = std::ranges::find(_settings, key, &Data::Key);
    return ColorOf(setting == _settings.end() ? _defaultValue : setting->Value);
  }
  void SetValue(const TKey& key) const {
    if (engine::Graphic* graphic = _targetGraphic.Get()) graphic->SetColor(GetValue(key));
  }

 private:
  engine::Ref<engine::Graphic> _targetGraphic;
  engine::AssetRef<ColorPresetAsset> _defaultValue;
  std::vector<Data> _settings;
};

template <class TKey>
class UiColorPresetGroupConfig {
 public:
  ENGINE_RECORD(UiColorPresetGroupConfig)

  void SetValue(const TKey& key) const {
    for (const auto& configuration : _configurations) configuration.SetValue(key);
  }

 private:
  std::vector<UiColorPresetConfig<TKey>> _configurations;
};

}  // namespace ui
