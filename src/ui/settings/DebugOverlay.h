#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace ui {

// Figures over the raid for testers, shown when the player's settings say so.
class DebugOverlay final : public engine::Component {
 public:
  ENGINE_TYPE(DebugOverlay)

  // Both hold for overlays that come later, too.
  static void SetDebugOverlayVisible(bool visible) { _isVisible = visible; }
  // How long a packet travels to the battle server and back; the worse, the more it catches the eye.
  static void ShowRoundTrip(float milliseconds) { _roundTrip = milliseconds; }

  void OnUpdate() override;

 private:
  static inline bool _isVisible = false;
  static inline float _roundTrip = 0;

  float _updateInterval = 1;  // seconds: quicker ones can't be read
  engine::Ref<engine::Label> _textLabel;
  float _updateTimer = 0;
};

}  // namespace ui
