#pragma once

#include "core/values/UniqueId.h"
#include "engine/math/Types.h"

// By what clients show the player where things are. All of these are components of the thing.
namespace battle {

// A mark over it, on the screen.
struct HighlightAttentionMarker {
  bool ShowDistance = false;
  engine::Vec3 OffsetPosition;
};
// In place of that while the mark is off.
struct DisabledHighlightAttentionMarker {
  HighlightAttentionMarker Data;
};

// The way there is drawn on the ground.
struct HighlightWaypoint {
  engine::Vec3 LocalOffset;  // from it to the end of the way
  bool Enabled = false;
};

// A mark on the ground around it.
struct HighlightZoneMarker {
  bool Enabled = false;
  core::UniqueId HighlightTemplateId;
  float HighlightRadius = 0;
  engine::Vec3 PositionOffset;
  bool CalculateGroundOffset = false;
};

}  // namespace battle
