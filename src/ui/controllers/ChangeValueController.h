#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"

namespace engine {
class Slider;
}

namespace ui {

class ButtonController;

// Asks for a number between two limits.
class ChangeValueController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ChangeValueController)

  // It is closed before either callback comes, which so may ask again.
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
