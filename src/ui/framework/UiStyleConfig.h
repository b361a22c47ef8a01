#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "ui/framework/StyleControllers.h"

// How a view looks by its state: a flag, a number or an enumeration of its own. These are fields of views, whose
// templates tell which state has which preset. The source that describes such a view includes UiStyleConfigType.h.
//
//   UiStyleGroupConfig<bool> _selectedStyle;      // _selectedStyle.SetValue(isSelected);
//
//   "_selectedStyle": {"_configurations": [
//     {"_uiStyleController": {"ref": "frame"}, "_defaultValue": {"asset": "UI/Styles/Frame"},
//      "_settings": [{"Key": true, "Value": {"asset": "UI/Styles/SelectedFrame"}}]}]}
namespace ui {

// One widget, by the presets of its style controller.
template <class TKey, class TValue = AbstractStylePresetAsset>
class UiStyleConfig {
 public:
  ENGINE_RECORD(UiStyleConfig)

  struct Data {
    ENGINE_RECORD(Data)
    TKey Key{};
    engine::AssetRef<TValue> Value;
  };

  // That of the first setting with the key, even if it is empty; the default without one.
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
  std::string _alias;  // for those who read the template
  engine::Ref<AbstractUiStyleControllerBase> _uiStyleController;
  bool _setAsOverride = false;
  engine::AssetRef<TValue> _defaultValue;
  std::vector<Data> _settings;
};

// Several widgets by one state.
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

// The colour of a graphic that needs no style controller.
template <class TKey>
class UiColorPresetConfig {
 public:
  ENGINE_RECORD(UiColorPresetConfig)

  struct Data {
    ENGINE_RECORD(Data)
    TKey Key{};
    engine::AssetRef<ColorPresetAsset> Value;
  };

  // Transparent black where there is no preset.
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
