/*
 * Holds the price label, the button and the state of an action that can be done at once, where the
 * state selects the style and is kept for CurrentState.
 */
#include "ui/controllers/DoInstantlyView.h"

#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<DoInstantlyView::State>& t) {
  t.Value("Available", DoInstantlyView::State::Available);
  t.Value("Unavailable", DoInstantlyView::State::Unavailable);
}

void DoInstantlyView::Describe(engine::TypeBuilder<DoInstantlyView>& t) {
  t.Base<BaseView>();
  t.Field("_actionPrice", &DoInstantlyView::_actionPrice);
  t.Field("_doInstantlyButton", &DoInstantlyView::_doInstantlyButton);
  t.Field("_uiStyleGroupConfig", &DoInstantlyView::_uiStyleGroupConfig);
}

void DoInstantlyView::SetState(State state) {
  // An unavailable button still raises its clicks, so whoever handles them has to check
  // CurrentState.
  _currentState = state;
  _uiStyleGroupConfig.SetValue(state);
}

void DoInstantlyView::SetPrice(std::string price) const {
  _actionPrice->SetText(std::move(price));
}

}  // namespace ui
