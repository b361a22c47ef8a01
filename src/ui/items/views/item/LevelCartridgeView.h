#pragma once

#include <cstdint>
#include <vector>

#include "ui/framework/BaseView.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"

namespace items {
class Item;
}

namespace ui {

// The class of a cartridge as pips: what armor it gets through.
class LevelCartridgeView final : public BaseView {
 public:
  ENGINE_TYPE(LevelCartridgeView)

  // False, and no change, for what is no cartridge, and where the template doesn't want it.
  bool SetLevel(const items::Item& item);
  void SetLevel(int32_t level);

 private:
  GrowOnlyBehaviourPool _levelViewPool;
  bool _showLevel = false;
  std::vector<engine::Ref<engine::SceneObject>> _views;
};

}  // namespace ui
