#pragma once

#include "core/values/UniqueId.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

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
  core::UniqueId HighlightTemplateId;  // of the item whose look is shown
  float HighlightRadius = 0;           // metres
  engine::Vec3 PositionOffset;         // from the object to the marker
  bool CalculateGroundOffset = false;  // the marker's next appearance sets PositionOffset to the ground below
  int32_t Number = 0;                  // on the map; 0: the next free one
};

// Gives an object of a map its marker on the ground.
class HighlightZoneMarkerAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HighlightZoneMarkerAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _enabled = false;
  core::UniqueId _templateId;
  engine::Vec3 _positionOffset;
  float _highlightRadius = 0;  // 0: 1 metre
  bool _calculateGroundOffset = false;
};

}  // namespace battle
