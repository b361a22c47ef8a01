#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Canvas;
class Label;
class SequencePlayer;
}  // namespace engine

namespace ui {

// Shows how many frames a second the program draws, while it is enabled.
class FrameRateMonitor final : public engine::Component {
 public:
  ENGINE_TYPE(FrameRateMonitor)
  void OnUpdate() override;

 private:
  engine::Ref<engine::Label> _label;
  int _frames = 0;  // since the last change of the label
  float _seconds = 0;
};

// A panel with measurements for testers, in front of all screens. It is hidden at first. The program has one overlay at
// a time: an overlay that is created while there is another one destroys itself.
class DebugOverlay final : public engine::Component {
 public:
  ENGINE_TYPE(DebugOverlay)
  // How good the connection is that the text is about.
  enum class State : uint8_t { Good = 0, Ok = 1, Bad = 2, Alarming = 3 };

  static DebugOverlay* Instance() { return _instance.Get(); }  // may be null

  // --- The static functions do nothing without an overlay

  static void SetDebugOverlayVisible(bool visible);
  // The same for the player's settings. The place that the overlay belongs to can forbid it.
  static void SetDebugOverlayVisibleFromGamePreferences(bool visible);
  static void AllowChangeVisibilityFromGamePreference(bool allow);
  // Takes all tools for testers from the screen, or puts them back. A panel that is hidden stays hidden.
  static void ToggleDebugOverlay();

  // --- The panel. While it is hidden, it ignores new texts and states

  bool IsVisible() const;
  void Clear() { _text.clear(); }
  void AppendText(std::string_view text);
  void SetState(State state);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void SetVisible(bool visible) const;

  static inline engine::Ref<DebugOverlay> _instance;

  UiStyleGroupConfig<State> _uiStyle;
  engine::Ref<engine::SequencePlayer> _blinking;  // for the alarming state
  engine::Ref<engine::Canvas> _canvas;
  float _updateInterval = 1;  // seconds; faster changes can't be read
  engine::Ref<engine::Label> _textLabel;
  engine::Ref<FrameRateMonitor> _frameRateMonitor;
  engine::Ref<engine::SceneObject> _debugUtilsRoot;  // contains the panel and all other tools

  State _currentState = State::Ok;
  std::string _text;
  float _updateTimer = 0;
  bool _allowChangeVisibilityFromGamePreference = true;
};
void Describe(engine::TypeBuilder<DebugOverlay::State>& t);

}  // namespace ui
