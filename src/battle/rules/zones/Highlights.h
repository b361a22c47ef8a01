#pragma once

#include "core/values/UniqueId.h"
#include "engine/math/Types.h"

// Marks by which clients show the player the way to objects. All structs here are components of the object.
namespace battle {

// A marker over the object, on the screen.
struct HighlightAttentionMarker {
  bool ShowDistance = false;
  engine::Vec3 OffsetPosition;
};
// Keeps the HighlightAttentionMarker while it is switched off.
struct DisabledHighlightAttentionMarker {
  HighlightAttentionMarker Data;
};

// The way to the object is drawn on the ground.
struct HighlightWaypoint {
  engine::Vec3 LocalOffset;  // from the object to the end of the way
  bool Enabled = false;
};

// A marker on the ground around the object.
struct HighlightZoneMarker {
  bool Enabled = false;
  core::UniqueId HighlightTemplateId;
  float HighlightRadius = 0;
  engine::Vec3 PositionOffset;
  bool CalculateGroundOffset = false;
};

}  // namespace battle
