#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "ui/framework/style/StylePresets.h"
#include "ui/items/views/item/ItemComponentView.h"

namespace engine {
class Image;
}
namespace ui {

// The class of a piece of armor as pips: its current class, then the classes that it has lost with its durability.
class LevelArmorView final : public ItemComponentView {
 public:
  ENGINE_TYPE(LevelArmorView)

  void InitializeFrom(const items::Item& item) override { SetVisible(SetLevel(item)); }
  // Returns false, and shows no pips, for items that aren't armor.
  bool SetLevel(const items::Item& item);
  // With a `maxLevel` below 1, no pips are shown as lost.
  void SetLevel(int32_t currentLevel, int32_t maxLevel);

 private:
  engine::AssetRef<engine::Template> _levelTemplate;  // the template of one pip
  std::vector<engine::Ref<engine::Image>> _levels;    // the pips, kept for reuse
  engine::AssetRef<ColorPresetAsset> _normalColor;
  engine::AssetRef<ColorPresetAsset> _emptyColor;
  engine::AssetRef<ColorPresetAsset> _brokenColor;  // for armor that no longer protects
};

}  // namespace ui
