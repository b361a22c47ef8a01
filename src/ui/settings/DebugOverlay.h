#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace ui {

// Measurements for testers, shown over a raid if the player's settings say so.
class DebugOverlay final : public engine::Component {
 public:
  ENGINE_TYPE(DebugOverlay)

  // The static settings also apply to overlays that are created later.
  static void SetDebugOverlayVisible(bool visible) { _isVisible = visible; }
  // The time of a packet to the battle server and back. Higher times are more conspicuous.
  static void ShowRoundTrip(float milliseconds) { _roundTrip = milliseconds; }

  void OnUpdate() override;

 private:
  static inline bool _isVisible = false;
  static inline float _roundTrip = 0;

  float _updateInterval = 1;  // seconds; faster changes can't be read
  engine::Ref<engine::Label> _textLabel;
  float _updateTimer = 0;
};

}  // namespace ui
