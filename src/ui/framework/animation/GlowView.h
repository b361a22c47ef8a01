#pragma once

#include "ui/framework/data/BaseView.h"

namespace engine {
class Image;
}

namespace ui {

// An image that pulses while it is visible.
class GlowView final : public BaseView {
 public:
  ENGINE_TYPE(GlowView)
  void OnStart() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::Image> _image;
  float _glowTime = 2;  // seconds for a rise or a fall; with 0, the image stays dark
  bool _adding = true;
};

}  // namespace ui
