#pragma once

#include <vector>

#include "ui/framework/data/BaseView.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"

namespace ui {

// Shows a level as a row of pips.
class GenericLevelView final : public BaseView {
 public:
  ENGINE_TYPE(GenericLevelView)

  void SetLevel(const engine::AssetRef<engine::Template>& pip, int32_t level);

 private:
  engine::Ref<engine::SceneObject> _root;
  GrowOnlyBehaviourPool _levelViewPool;
  std::vector<engine::Ref<engine::SceneObject>> _views;
};

}  // namespace ui
