#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {
struct HighlightZoneMarker;
}

namespace ui {

class HighlightZoneMarkerManager;

// Shows the marks on the ground around objects with an enabled HighlightZoneMarker.
class HighlightZoneMarkerUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HighlightZoneMarkerUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // The mark of the entity is shown.
  struct HighlightZoneMarkerActiveTag {
    static constexpr bool kIsCleanup = true;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Show(engine::Entity entity, battle::HighlightZoneMarker& marker);
  void Hide(engine::Entity entity);

  engine::EntityQuery _markers, _endedMarkers;
  HighlightZoneMarkerManager* _highlightZoneMarkerManager = nullptr;  // null in worlds without a screen
};

}  // namespace ui
