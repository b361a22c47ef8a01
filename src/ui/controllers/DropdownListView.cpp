/*
 * Toggles a list with a button and shows the matching parts through a switcher. Clicks, the owner
 * and the optional preset in OnEnable all go through SetState, so the next click starts from
 * whatever was set last.
 */
#include "ui/controllers/DropdownListView.h"

#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/GenericSwitcherType.h"

namespace ui {

void DropdownListView::Describe(engine::TypeBuilder<DropdownListView>& t) {
  using V = DropdownListView;
  t.Base<BaseView>();
  t.Field("_elementsRoot", &V::_elementsRoot);
  t.Field("_switchButton", &V::_switchButton);
  t.Field("_stateSwitcher", &V::_stateSwitcher);
  t.Field("_state", &V::_state);
  t.Field("_hideTextOnStart", &V::_hideTextOnStart);
  t.Field("_setTextOnStart", &V::_setTextOnStart);
  t.Field("_textLocalizedString", &V::_textLocalizedString);
  t.Field("_setStateByEnable", &V::_setStateByEnable);
  t.Field("_stateByEnable", &V::_stateByEnable);
}

void DropdownListView::OnCreate() {
  if (_setTextOnStart) SetText(_textLocalizedString);
  // Must follow SetText, since setting a name ends the hiding of the previous one.
  if (_hideTextOnStart) SetTextVisible(false);
}

void DropdownListView::OnEnable() {
  // Paired with the removal in OnDisable. A second handler left from an earlier showing would
  // toggle the list twice for one click, and so leave it unchanged.
  _switchButton->OnClick().Add(this, [this] { SetState(!_state); });
  if (_setStateByEnable) SetState(_stateByEnable);
}

void DropdownListView::OnDisable() {
  // The button may already be gone when the view is disabled, hence the check.
  if (const ButtonController* button = _switchButton.Get()) button->OnClick().Remove(this);
}

void DropdownListView::SetState(bool isOpen) {
  _state = isOpen;
  _stateSwitcher.SetState(isOpen);
}

void DropdownListView::SetText(const engine::LocalizedString& text) const {
  _switchButton->SetName(text);
}

void DropdownListView::SetTextVisible(bool visible) const {
  _switchButton->SetNameVisible(visible);
}

void DropdownListView::SetAlertVisible(bool visible) const {
  _switchButton->SetAlertVisible(visible);
}

}  // namespace ui
