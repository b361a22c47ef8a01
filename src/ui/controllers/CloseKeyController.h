#pragma once

#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"

namespace battle {
class InputManager;
}

namespace ui {

// Lets Escape click the button of its object, whenever the player could click it himself.
class CloseKeyController final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(CloseKeyController)
  void InjectFrom(engine::Scope& scope) override;
  void OnUpdate() override;

 private:
  battle::InputManager* _input = nullptr;
  bool _isTyping = false;
};

}  // namespace ui
