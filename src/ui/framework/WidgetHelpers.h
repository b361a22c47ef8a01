#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace ui {

// A click on the object copies the text of a label, by default of the label on the same object.
class CopyToClipboardFromText final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(CopyToClipboardFromText)
  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  engine::Ref<engine::Label> _label;
};

// Moves a slider by a step. For buttons beside the slider, which call AddValue.
class SliderAddValue final : public engine::Component {
 public:
  ENGINE_TYPE(SliderAddValue)
  void AddValue();

 private:
  float _valueToAdd = 0;
  engine::Ref<engine::Slider> _slider;
};

}  // namespace ui
