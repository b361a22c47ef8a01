#include "ui/settings/DebugOverlay.h"

#include <cmath>
#include <string>

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace ui {

void DebugOverlay::Describe(engine::TypeBuilder<DebugOverlay>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_updateInterval", &DebugOverlay::_updateInterval);
  t.Field("_textLabel", &DebugOverlay::_textLabel);
}

void DebugOverlay::OnUpdate() {
  engine::Label& label = *_textLabel;
  label.SetEnabled(_isVisible);
  const float frameTime = engine::FrameClock::Get().Delta();
  _updateTimer += frameTime;
  if (!_isVisible || _updateTimer < _updateInterval) return;
  _updateTimer = 0;
  const engine::Color good{1, 1, 1, 1}, bad{0.88f, 0.65f, 0.23f, 1}, alarming{0.85f, 0.2f, 0.2f, 1};
  label.SetColor(_roundTrip < 200 ? good : _roundTrip < 300 ? bad : alarming);
  label.SetText("FPS: " + std::to_string(std::lround(1 / frameTime)) +
                "\nRTT: " + std::to_string(std::lround(_roundTrip)));
}

}  // namespace ui
