/*
 * Connects components in templates to the message boxes of the UiManager. The helpers search for
 * the UiManager above their own object at each call, so they keep no reference to it and need no
 * injection. The feedback button listens for clicks only while it is enabled, and passes a fixed
 * message to a ShowMessageBoxHelper, which does the search.
 */
#include "ui/screens/MessageHelpers.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/config/ConfigVarManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"

namespace ui {

static core::ConfigVar* _disableFeedbackButton;

void ShowMessageBoxHelper::Describe(engine::TypeBuilder<ShowMessageBoxHelper>& t) {
  t.Base<engine::Component>();
  t.Field("_messageConfiguration", &ShowMessageBoxHelper::_messageConfiguration);
  // ShowMessage has two overloads, so the cast is needed to choose the one without parameters,
  // which shows the configured message.
  t.Method("ShowMessage", static_cast<void (ShowMessageBoxHelper::*)()>(&ShowMessageBoxHelper::ShowMessage));
}

void ShowMessageBoxHelper::ShowMessage(const battle::MessageBoxConfiguration& message) const {
  if (auto* uiManager = Object().FindAbove<UiManager>()) uiManager->ShowMessageBox(message, {});
}

void ShowMessageHelper::Describe(engine::TypeBuilder<ShowMessageHelper>& t) {
  t.Base<engine::Component>();
  t.Field("_message", &ShowMessageHelper::_message);
  t.Method("ShowMessage", &ShowMessageHelper::ShowMessage);
}

void ShowMessageHelper::ShowMessage() {
  if (auto* uiManager = Object().FindAbove<UiManager>()) uiManager->ShowMessageBox(_message);
}

void FeedbackButtonHelper::Describe(engine::TypeBuilder<FeedbackButtonHelper>& t) {
  t.Base<engine::Component>();
  t.Field("_buttonController", &FeedbackButtonHelper::_buttonController);
  t.Field("_showMessageHelper", &FeedbackButtonHelper::_showMessageHelper);
}

void FeedbackButtonHelper::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_disableFeedbackButton, {"cbt.disable_feedback_button", "false", "Disable feedback button"});
}

void FeedbackButtonHelper::OnEnable() {
  ButtonController& button = *_buttonController;
  // Read at each enabling: a change of the variable has no effect on a button that is already
  // enabled.
  button.SetVisible(!_disableFeedbackButton->BoolValue());
  button.OnClick().Add(this, [this] {
    _showMessageHelper->ShowMessage(battle::LocalizationConstantsAsset::Instance()->ClosedBetaTestThanks);
  });
}

void FeedbackButtonHelper::OnDisable() {
  // The button may already be gone here. Removing by the same key as in OnEnable keeps repeated
  // enabling from collecting handlers.
  if (const ButtonController* button = _buttonController.Get()) button->OnClick().Remove(this);
}

}  // namespace ui
