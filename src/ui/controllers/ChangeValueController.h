#pragma once

#include <functional>
#include <memory>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class LocalizedText;
class Slider;
}  // namespace engine

namespace ui {

class ButtonController;

// Asks the player for a number between two limits.
class ChangeValueController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ChangeValueController)

  // The controller closes before it calls either callback, so that the callback can open it again.
  void InitializeFrom(float value, float min, float max, std::function<void(float)> onConfirmChanges,
                      std::function<void()> onCancel = {});
  // Lets the player choose only multiples of the step, unless that is 0.
  void SetStep(float step) const;
  // Names the number, and shows it: `valueText` gets the slider's current value, times the factor, as {value}.
  void SetTexts(const engine::LocalizedString& header, const engine::LocalizedString& valueText, float shownFactor);

  void OnCreate() override;

 private:
  void ShowValue() const;

  engine::Ref<engine::Slider> _slider;
  engine::Ref<engine::LocalizedText> _header;     // may be null
  engine::Ref<engine::LocalizedText> _valueText;  // may be null
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _confirmButton;
  std::function<void(float)> _onConfirmChanges;
  std::function<void()> _onCancel;
  const std::shared_ptr<engine::FloatVariable> _shownValue = std::make_shared<engine::FloatVariable>();
  float _shownFactor = 1;
};

}  // namespace ui
