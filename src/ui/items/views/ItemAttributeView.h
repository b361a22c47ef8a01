#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/Template.h"
#include "ui/framework/BaseView.h"

namespace items {
struct AttributeData;
}

namespace ui {

// A row that tells one fact about an item: its title, a value with a sign before it, or a level.
class ItemAttributeView final : public BaseView {
 public:
  ENGINE_TYPE(ItemAttributeView)

  enum class State { Normal = 0, Green = 1, Red = 2, Orange = 3, Yellow = 4, White = 5 };

  struct Data {
    ENGINE_RECORD(Data)
    engine::LocalizedString Title;
    engine::LocalizedString ValueFormat;  // for {0}; empty: the row's own
    float MaxValue = 0;
    std::string Value;
    std::string Sign;
    engine::AssetRef<engine::Template> LevelTemplate;
    State TitleStyle = State::Normal;
    State ValueStyle = State::Normal;
    State SignStyle = State::Normal;
    bool SignSpace = false;  // between sign and value
    bool ShowDot = false;
    std::optional<int32_t> Level;
  };

  // A value that modifiers have changed from its base is green or red.
  static Data CreateViewData(const items::AttributeData& attribute, float value, float baseValue);

  void InitializeFrom(const Data& data);
};
void Describe(engine::TypeBuilder<ItemAttributeView::State>& t);

}  // namespace ui
