#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/StylePresets.h"

namespace engine {
class Image;
}
namespace items {
class Item;
}

namespace ui {

// The class of a piece of armor as pips: those that it still has, then those that it has lost with its durability.
class LevelArmorView final : public BaseView {
 public:
  ENGINE_TYPE(LevelArmorView)

  // False, and no pips, for what is no armor.
  bool SetLevel(const items::Item& item);
  // Without a maximum (below 1) none count as lost.
  void SetLevel(int32_t currentLevel, int32_t maxLevel);

 private:
  engine::AssetRef<engine::Template> _levelTemplate;  // of one pip
  std::vector<engine::Ref<engine::Image>> _levels;    // kept for the next time
  engine::AssetRef<ColorPresetAsset> _normalColor;
  engine::AssetRef<ColorPresetAsset> _emptyColor;
  engine::AssetRef<ColorPresetAsset> _brokenColor;  // of armor that protects no more
};

}  // namespace ui
