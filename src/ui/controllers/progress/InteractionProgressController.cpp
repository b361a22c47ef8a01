/*
 * Shows the name, icon and progress of an interaction, with a button to cancel it. InitializeFrom
 * prepares the looks and the callback, but the countdown only begins with StartInteraction; the
 * times go on to a CountdownWithProgressController. The parts are checked before use, so a layout
 * can do without them.
 */
#include "ui/controllers/progress/InteractionProgressController.h"

#include <utility>

#include "battle/rules/world/InteractionData.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

void InteractionProgressController::Describe(engine::TypeBuilder<InteractionProgressController>& t) {
  using C = InteractionProgressController;
  t.Base<AbstractController>();
  t.Field("_view", &C::_view);
  t.Field("_cancelButton", &C::_cancelButton);
  t.Field("_cancelButtonRoot", &C::_cancelButtonRoot);
  t.Field("_countdownWithProgressBar", &C::_countdownWithProgressBar);
  t.Field("_interactionName", &C::_interactionName);
  t.Field("_iconSwitcher", &C::_iconSwitcher);
}

void InteractionProgressController::OnCreate() {
  if (!_cancelButton) return;
  // Added once and reads the callback at the time of the click, so InitializeFrom can replace it
  // without subscribing again. The copy keeps the function alive if it does so while running.
  _cancelButton->OnClick().Add(this, [this] {
    if (const auto callback = _onCancelClicked) callback();
  });
}

void InteractionProgressController::InitializeFrom(const battle::InteractionData& interactionData,
                                                   std::function<void()> onCancelClicked) {
  // Also stores an empty callback, or a click could still cancel through that of the previous
  // interaction.
  _onCancelClicked = std::move(onCancelClicked);
  if (_interactionName)
    _interactionName->SetString(core::LocalizationUtils::CreateLocalizedString(interactionData.LocalizedProgressLabel));
  if (MultiSwitcher* icons = _iconSwitcher.Get()) icons->SetState(interactionData.Id);
  // Asks the member, as the parameter has been moved from.
  SetCancelButtonVisible(_onCancelClicked != nullptr);
}

void InteractionProgressController::StartInteraction(float duration, float timeLeft) const {
  if (_countdownWithProgressBar) _countdownWithProgressBar->StartCountdown(duration, timeLeft);
}

void InteractionProgressController::SetTimePassed(float timePassed) const {
  if (_countdownWithProgressBar) _countdownWithProgressBar->SetTimePassed(timePassed);
}

void InteractionProgressController::SetCancelButtonVisible(bool visible) const {
  if (engine::SceneObject* root = _cancelButtonRoot.Get()) root->SetActive(visible);
}

}  // namespace ui
