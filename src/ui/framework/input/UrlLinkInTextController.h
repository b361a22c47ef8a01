#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class Label;
}

namespace ui {

// Opens the web links in a text when the player clicks them. Only opens secure links.
class UrlLinkInTextController final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(UrlLinkInTextController)

  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  engine::Ref<engine::Label> _textWithUrlLink;
};

}  // namespace ui
