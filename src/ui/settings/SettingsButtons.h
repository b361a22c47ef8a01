#pragma once

#include <functional>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class LocalizedText;
class TextField;
}  // namespace engine

namespace ui {

class ButtonController;

// A row of the settings with a button.
class ButtonSettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ButtonSettingsController)

  // An empty text keeps the button's own name. The callback gets this row.
  void InitializeFrom(const engine::LocalizedString& header, const engine::LocalizedString& buttonText,
                      std::function<void(ButtonSettingsController&)> onButtonClick);
  ButtonController& Button() const;

  void OnCreate() override;

 private:
  engine::Ref<engine::LocalizedText> _headerLocalizedStringEvent;
  engine::Ref<ButtonController> _button;
  std::function<void(ButtonSettingsController&)> _onButtonClick;
};

// A row of the settings with a text, which the player can edit after a click on it or on the button.
class InputTextSettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InputTextSettingsController)
  using OnValueChanged = std::function<void(const std::string& text)>;

  // An empty `buttonText` keeps the button's own name. `canChangeCheck` may refuse a change, and then tells the player
  // why: after a click on the button at once, after one on the text when he has edited it. Empty: always allowed.
  void InitializeFrom(std::string text, const engine::LocalizedString& header,
                      const engine::LocalizedString& buttonText, OnValueChanged onValueChanged,
                      std::function<bool()> canChangeCheck);
  void SetText(std::string text);
  // Begins the editing, like a click on the button.
  void FocusInputField();

  void OnCreate() override;

 private:
  // Keeps the click that has ended the editing from beginning it again.
  static constexpr double kDelayBeforeNextActivation = 0.25;  // seconds

  void OnEndEdit();

  engine::Ref<engine::LocalizedText> _headerLocalizedStringEvent;
  engine::Ref<engine::TextField> _inputField;
  engine::Ref<ButtonController> _button;
  OnValueChanged _onValueChanged;
  std::function<bool()> _canChangeCheck;
  std::string _previousText;
  double _nextActivationTime = 0;  // since the scene was loaded
};

}  // namespace ui
