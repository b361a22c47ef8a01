/*
 * Draws a frame rate and a text of measurements over the game, and lets other code reach the one
 * overlay through static functions. Callers clear and append the text, which goes to the label at
 * intervals, while the state changes the style and the blinking at once. The canvas decides
 * whether the panel counts as visible, and the root object above it switches all tools together.
 */
#include "ui/settings/DebugOverlay.h"

#include <cmath>

#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// --- FrameRateMonitor

void FrameRateMonitor::Describe(engine::TypeBuilder<FrameRateMonitor>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_label", &FrameRateMonitor::_label);
}

void FrameRateMonitor::OnUpdate() {
  ++_frames;
  // Unscaled time keeps the rate right when the game runs in slow motion.
  _seconds += engine::FrameClock::Get().UnscaledDelta();
  if (_seconds < 1) return;
  // An average over at least one second: 60 frames in 1.02 seconds give 58.8, shown as 59.
  _label->SetText("FPS: " + std::to_string(std::lround(static_cast<float>(_frames) / _seconds)));
  _frames = 0;
  _seconds = 0;
}

// --- DebugOverlay

void DebugOverlay::Describe(engine::TypeBuilder<DebugOverlay>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_uiStyle", &DebugOverlay::_uiStyle);
  t.Field("_blinking", &DebugOverlay::_blinking);
  t.Field("_canvas", &DebugOverlay::_canvas);
  t.Field("_updateInterval", &DebugOverlay::_updateInterval);
  t.Field("_textLabel", &DebugOverlay::_textLabel);
  t.Field("_frameRateMonitor", &DebugOverlay::_frameRateMonitor);
  t.Field("_debugUtilsRoot", &DebugOverlay::_debugUtilsRoot);
}
void Describe(engine::TypeBuilder<DebugOverlay::State>& t) {
  using enum DebugOverlay::State;
  t.Value("Good", Good).Value("Ok", Ok).Value("Bad", Bad).Value("Alarming", Alarming);
}

void DebugOverlay::OnCreate() {
  // Leaves before registering, so the first overlay stays the instance.
  if (Instance()) return engine::Destroy(&Object());
  _instance = this;
  SetVisible(false);
}

void DebugOverlay::OnDestroy() {
  // A surplus overlay also gets here when it is destroyed, and must not unregister the first one.
  if (Instance() == this) _instance = {};
}

void DebugOverlay::SetDebugOverlayVisible(bool visible) {
  if (const DebugOverlay* overlay = Instance()) overlay->SetVisible(visible);
}

void DebugOverlay::SetDebugOverlayVisibleFromGamePreferences(bool visible) {
  const DebugOverlay* overlay = Instance();
  if (overlay && overlay->_allowChangeVisibilityFromGamePreference) overlay->SetVisible(visible);
}

void DebugOverlay::AllowChangeVisibilityFromGamePreference(bool allow) {
  if (DebugOverlay* overlay = Instance()) overlay->_allowChangeVisibilityFromGamePreference = allow;
}

void DebugOverlay::ToggleDebugOverlay() {
  if (const DebugOverlay* overlay = Instance())
    overlay->_debugUtilsRoot->SetActive(!overlay->_debugUtilsRoot->IsActiveSelf());
}

void DebugOverlay::SetVisible(bool visible) const {
  // ToggleDebugOverlay may have switched the root off, which would keep an enabled canvas from
  // showing.
  _debugUtilsRoot->SetActive(true);
  _canvas->SetEnabled(visible);
  _frameRateMonitor->SetEnabled(visible);
}

bool DebugOverlay::IsVisible() const {
  return _canvas->IsEnabled();
}

void DebugOverlay::AppendText(std::string_view text) {
  if (IsVisible()) _text += text;
}

void DebugOverlay::SetState(State state) {
  // Repeating a state must not restart the blinking, so callers can report it as often as they
  // like.
  if (!IsVisible() || state == _currentState) return;
  _uiStyle.SetValue(state);
  _currentState = state;
  if (state == State::Alarming) {
    _blinking->Restart();
  } else {
    _blinking->Rewind();
  }
}

void DebugOverlay::OnUpdate() {
  if (!IsVisible()) return;
  _updateTimer += engine::FrameClock::Get().UnscaledDelta();
  if (_updateTimer < _updateInterval) return;
  // The surplus is dropped: with an interval of 1 and frames of 0.4 seconds, the label changes at
  // 1.2 seconds and the count starts again at 0.
  _updateTimer = 0;
  _textLabel->SetText(_text);
}

}  // namespace ui
