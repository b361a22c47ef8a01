#pragma once

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scene/Component.h"

namespace core {
class ConfigVarManager;
}

// Message boxes that templates show without code, through an event that calls ShowMessage. Does nothing if there is no
// UiManager above the object.
namespace ui {

class ButtonController;

class ShowMessageBoxHelper final : public engine::Component {
 public:
  ENGINE_TYPE(ShowMessageBoxHelper)
  void ShowMessage() { ShowMessage(_messageConfiguration); }
  void ShowMessage(const battle::MessageBoxConfiguration& message) const;

 private:
  battle::MessageBoxConfiguration _messageConfiguration;
};

// Shows a message with only a text.
class ShowMessageHelper final : public engine::Component {
 public:
  ENGINE_TYPE(ShowMessageHelper)
  void ShowMessage();

 private:
  engine::LocalizedString _message;
};

// For the button for feedback: thanks the player. A config variable can hide the button.
class FeedbackButtonHelper final : public engine::Component {
 public:
  ENGINE_TYPE(FeedbackButtonHelper)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<ButtonController> _buttonController;
  engine::Ref<ShowMessageBoxHelper> _showMessageHelper;
};

}  // namespace ui
