#pragma once

#include <cstdint>
#include <vector>

#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/views/item/ItemComponentView.h"

namespace ui {

// The class of a cartridge as pips, which shows the armor that it penetrates.
class LevelCartridgeView final : public ItemComponentView {
 public:
  ENGINE_TYPE(LevelCartridgeView)

  void InitializeFrom(const items::Item& item) override { SetVisible(SetLevel(item)); }
  // Returns false, without any change, if the item isn't a cartridge, or if the template hides the level.
  bool SetLevel(const items::Item& item);
  void SetLevel(int32_t level);

 private:
  GrowOnlyBehaviourPool _levelViewPool;
  bool _showLevel = false;
  std::vector<engine::Ref<engine::SceneObject>> _views;
};

}  // namespace ui
