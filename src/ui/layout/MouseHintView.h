#pragma once

#include "engine/scene/Component.h"

namespace ui {

// Tells players with a mouse how to free it for the buttons, or how to look around again.
class MouseHintView final : public engine::Component {
 public:
  ENGINE_TYPE(MouseHintView)
  void OnUpdate() override;

 private:
  engine::Ref<engine::SceneObject> _whileLocked;
  engine::Ref<engine::SceneObject> _whileFree;
};

}  // namespace ui
