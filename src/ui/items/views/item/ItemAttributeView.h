#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "battle/client/localization/LocalizationConstants.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine
namespace items {
struct AttributeData;
}

namespace ui {

class AbstractProgressBarView;
class GenericLevelView;

// A row with one fact about an item: a title, and a value with a sign before it, or a level.
class ItemAttributeView final : public BaseView {
 public:
  ENGINE_TYPE(ItemAttributeView)
  using State = battle::ItemAttributeViewState;

  struct Data {
    ENGINE_RECORD(Data)
    engine::LocalizedString Title;
    engine::LocalizedString ValueFormat;  // contains {0}; empty: the row's own format
    std::string Value;
    std::string Sign;
    engine::AssetRef<engine::Template> LevelTemplate;  // the template of one pip, for levels
    State TitleStyle = State::Normal;
    State ValueStyle = State::Normal;
    State SignStyle = State::Normal;
    bool SignSpace = false;  // a space between the sign and the value
    bool ShowDot = false;
    std::optional<int32_t> Level;
  };

  // A value that modifiers have raised or lowered is green or red.
  static Data CreateViewData(const items::AttributeData& attribute, float value, float baseValue);

  void InitializeFrom(const Data& data) const;
  // Sets the progress of a row with a bar.
  void SetProgress(float value, float maxValue) const;

 private:
  void SetValue(const std::string& value, const engine::LocalizedString& format) const;
  void SetSign(const std::string& sign, bool signSpace) const;
  void SetLevel(const engine::AssetRef<engine::Template>& levelTemplate, std::optional<int32_t> level) const;

  engine::Ref<engine::SceneObject> _dotRoot;
  engine::Ref<engine::LocalizedText> _title;
  engine::Ref<engine::SceneObject> _valueRoot;
  engine::Ref<engine::LocalizedText> _value;
  engine::LocalizedString _defaultValueFormat;
  engine::Ref<engine::SceneObject> _signRoot;
  engine::Ref<engine::Label> _sign;
  engine::Ref<AbstractProgressBarView> _progressBar;
  engine::Ref<GenericLevelView> _genericLevelView;
  UiStyleConfig<State, TextStylePresetAsset> _titleStyleController;
  UiStyleConfig<State, TextStylePresetAsset> _valueStyleController;
  UiStyleConfig<State, TextStylePresetAsset> _signStyleController;
};

}  // namespace ui
