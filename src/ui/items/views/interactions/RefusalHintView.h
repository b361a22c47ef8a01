#pragma once

#include "engine/locale/LocalizedString.h"
#include "engine/tween/Tween.h"
#include "ui/framework/BaseView.h"

namespace engine {
class CanvasGroup;
class LocalizedText;
}  // namespace engine

namespace ui {

// A few words beside the pointer that go by themselves, for what the player sees at once and need not confirm.
class RefusalHintView final : public BaseView {
 public:
  ENGINE_TYPE(RefusalHintView)
  void Show(const engine::LocalizedString& message, engine::Vec2 screenPosition);

 private:
  engine::Ref<engine::LocalizedText> _text;
  engine::Ref<engine::CanvasGroup> _group;
  engine::Vec2 _offset = {0, 40};  // its middle above the pointer, where no finger covers it
  float _duration = 1.8f;          // seconds until it fades
  engine::Tween _fading;
};

}  // namespace ui
