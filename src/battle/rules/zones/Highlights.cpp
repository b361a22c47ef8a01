/*
 * Lets designers give a map object a ground marker, by copying the authored settings into a
 * HighlightZoneMarker when the object is converted.
 */
#include "battle/rules/zones/Highlights.h"

#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void HighlightZoneMarkerAuthoring::Describe(engine::TypeBuilder<HighlightZoneMarkerAuthoring>& t) {
  t.Base<Component>();
  t.Field("_enabled", &HighlightZoneMarkerAuthoring::_enabled);
  t.Field("_templateId", &HighlightZoneMarkerAuthoring::_templateId);
  t.Field("_positionOffset", &HighlightZoneMarkerAuthoring::_positionOffset);
  t.Field("_highlightRadius", &HighlightZoneMarkerAuthoring::_highlightRadius);
  t.Field("_calculateGroundOffset", &HighlightZoneMarkerAuthoring::_calculateGroundOffset);
}

void HighlightZoneMarkerAuthoring::Convert(engine::ConvertContext& context) {
  // A radius of 0 or less becomes 1, while 2.5 stays 2.5, so the marker never gets an empty or
  // negative size. Number isn't set here and keeps its default of 0.
  context.Add(HighlightZoneMarker{.Enabled = _enabled,
                                  .HighlightTemplateId = _templateId,
                                  .HighlightRadius = _highlightRadius > 0 ? _highlightRadius : 1,
                                  .PositionOffset = _positionOffset,
                                  .CalculateGroundOffset = _calculateGroundOffset});
}

}  // namespace battle
