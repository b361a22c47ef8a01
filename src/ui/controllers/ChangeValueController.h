#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"

namespace engine {
class Slider;
}

namespace ui {

class ButtonController;

// Asks the player for a number between two limits.
class ChangeValueController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ChangeValueController)

  // The controller closes before it calls either callback, so that the callback can open it again.
  void InitializeFrom(float value, float min, float max, std::function<void(float)> onConfirmChanges,
                      std::function<void()> onCancel = {});

  void OnCreate() override;

 private:
  engine::Ref<engine::Slider> _slider;
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _confirmButton;
  std::function<void(float)> _onConfirmChanges;
  std::function<void()> _onCancel;
};

}  // namespace ui
