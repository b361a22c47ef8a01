#pragma once

#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"

namespace ui {

// Shows its object only to players with a keyboard, or only to players with a touch screen.
class ControlSchemeView final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(ControlSchemeView)
  void InjectFrom(engine::Scope& scope) override;

 private:
  bool _isForKeyboard = true;
};

}  // namespace ui
