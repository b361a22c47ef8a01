#pragma once

#include <cstdint>
#include <vector>

#include "ui/framework/BaseView.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"

namespace items {
class Item;
}

namespace ui {

// The class of a cartridge as pips, which shows the armor that it penetrates.
class LevelCartridgeView final : public BaseView {
 public:
  ENGINE_TYPE(LevelCartridgeView)

  // Returns false, without any change, if the item isn't a cartridge, or if the template hides the level.
  bool SetLevel(const items::Item& item);
  void SetLevel(int32_t level);

 private:
  GrowOnlyBehaviourPool _levelViewPool;
  bool _showLevel = false;
  std::vector<engine::Ref<engine::SceneObject>> _views;
};

}  // namespace ui
