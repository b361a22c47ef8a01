#pragma once

#include "engine/locale/LocalizedString.h"
#include "engine/tween/Tween.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class CanvasGroup;
class LocalizedText;
}  // namespace engine

namespace ui {

// A short message beside the pointer that disappears by itself. For refusals that the player needn't confirm.
class RefusalHintView final : public BaseView {
 public:
  ENGINE_TYPE(RefusalHintView)
  void Show(const engine::LocalizedString& message, engine::Vec2 screenPosition);

 private:
  engine::Ref<engine::LocalizedText> _text;
  engine::Ref<engine::CanvasGroup> _group;
  engine::Vec2 _offset = {0, 40};  // from the pointer to the middle of the message, so that no finger covers it
  float _duration = 1.8f;          // seconds until it fades
  engine::Tween _fading;
};

}  // namespace ui
