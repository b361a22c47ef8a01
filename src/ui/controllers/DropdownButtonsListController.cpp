/*
 * Fills a drop-down list with pooled buttons, one for each entry, after giving back those of the
 * previous call.
 */
#include "ui/controllers/DropdownButtonsListController.h"

#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void DropdownButtonsListController::Describe(engine::TypeBuilder<DropdownButtonsListController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &DropdownButtonsListController::_view);
  t.Field("_buttonsPool", &DropdownButtonsListController::_buttonsPool);
}

void DropdownButtonsListController::InitializeFrom(const std::vector<DropdownButtons>& buttons, bool isOpenState) {
  for (const engine::Ref<ButtonController>& button : _buttonsList) {
    // If the pool hands out this button again, a handler left on it would run the old callback
    // together with the new one.
    button->OnClick().Remove(this);
    _buttonsPool.Destroy(button->Object());
  }
  _buttonsList.clear();
  SetState(isOpenState);
  for (const DropdownButtons& entry : buttons) {
    auto& button = _buttonsPool.Instantiate<ButtonController>(View().ElementsRoot());
    // The size before the insertion serves as the index, so the names end in 0, 1, 2 and so on.
    button.Object().SetName(Object().Name() + "_Button_" + std::to_string(_buttonsList.size()));
    button.SetName(entry.Text);
    button.OnClick().Add(this, entry.Callback);
    _buttonsList.push_back(&button);
  }
}

}  // namespace ui
