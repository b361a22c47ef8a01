/*
 * Shows the name and side of a figure and answers a tap with a callback or a message box.
 * InitializeFrom stores the side, which ShowMessage later uses to choose the text.
 */
#include "ui/globalmap/UnitInformationController.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/framework/style/Switchers.h"
#include "ui/globalmap/UnitDescription.h"
#include "ui/screens/UiManager.h"

namespace ui {

void UnitInformationController::Describe(engine::TypeBuilder<UnitInformationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &UnitInformationController::_view);
  t.Field("_nameLabel", &UnitInformationController::_nameLabel);
  t.Field("_enemySwitcher", &UnitInformationController::_enemySwitcher);
  t.Field("_enemyMessage", &UnitInformationController::_enemyMessage);
  t.Field("_allyMessage", &UnitInformationController::_allyMessage);
  t.Method("ShowMessage", &UnitInformationController::ShowMessage);
}

void UnitInformationController::InitializeFrom(const UnitDescription& unitDescription) {
  _isEnemy = unitDescription.IsEnemy;
  _nameLabel->SetText(unitDescription.Name);
  // The state is inverted because the switcher's normal state, true, stands for allies.
  _enemySwitcher->SetState(!_isEnemy);
}

void UnitInformationController::ShowMessage() {
  if (_showMessageCallback) return _showMessageCallback();
  // Without a callback the panel must be below a UiManager in the scene, because the result of the
  // search is used directly.
  Object().FindAbove<UiManager>()->ShowMessageBox(_isEnemy ? _enemyMessage : _allyMessage);
}

}  // namespace ui
