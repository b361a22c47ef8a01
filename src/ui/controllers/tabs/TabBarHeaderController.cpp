/*
 * Passes a localized text to the header's label and one state to three style configs, for the
 * blink animation, the background and the text style. The Describe functions register the state
 * names and the fields with the type system.
 */
#include "ui/controllers/tabs/TabBarHeaderController.h"

#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<TabBarHeaderController::State>& t) {
  using State = TabBarHeaderController::State;
  t.Value("Normal", State::Normal).Value("Green", State::Green).Value("GreenGlow", State::GreenGlow);
  t.Value("Red", State::Red).Value("Orange", State::Orange);
}

void TabBarHeaderController::Describe(engine::TypeBuilder<TabBarHeaderController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &TabBarHeaderController::_view);
  t.Field("_title", &TabBarHeaderController::_title);
  t.Field("_blinkAnimationStyleConfig", &TabBarHeaderController::_blinkAnimationStyleConfig);
  t.Field("_backgroundStyleConfig", &TabBarHeaderController::_backgroundStyleConfig);
  t.Field("_textStyleStyleConfig", &TabBarHeaderController::_textStyleStyleConfig);
}

void TabBarHeaderController::SetText(const engine::LocalizedString& text) const {
  _title->SetString(text);
}

// The configs don't know of each other, so they are set together; updating only some of them would
// mix the looks of two states.
void TabBarHeaderController::SetState(State state) const {
  _blinkAnimationStyleConfig.SetValue(state);
  _backgroundStyleConfig.SetValue(state);
  _textStyleStyleConfig.SetValue(state);
}

}  // namespace ui
