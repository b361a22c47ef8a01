#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"

namespace engine {
class NavigationElement;
}

namespace ui {

class HighlightSelectedMarkerManager;

// The marks over objects on the screen of a raid.
class HighlightAttentionMarkerManager final {
 public:
  explicit HighlightAttentionMarkerManager(HighlightSelectedMarkerManager& highlightSelectedMarkerManager)
      : _highlightSelectedMarkerManager(highlightSelectedMarkerManager) {}
  ~HighlightAttentionMarkerManager();

  // The parent of the marks. Without one, no marks are shown.
  void SetMarkerParent(engine::SceneObject& parent) { _markersParent = &parent; }
  // Shows or moves the mark of the entity: call it once a frame. `distance` is in metres; 0 and less: not shown.
  void ActivateMarker(engine::Entity entity, engine::Vec3 position, float distance, bool additionally);
  void DeactivateMarker(engine::Entity entity);

 private:
  struct Marker {
    engine::InstanceLoad Load;
    bool IsLoaded = false;
    engine::Ref<engine::SceneObject> Object;
    engine::Ref<engine::NavigationElement> Element;  // null while it is loaded, and after a failed load
  };
  void FinishLoad(Marker& marker);

  HighlightSelectedMarkerManager& _highlightSelectedMarkerManager;
  engine::OrderedMap<engine::Entity, Marker> _markers;
  engine::Ref<engine::SceneObject> _markersParent;
};

// Makes its object the parent of the marks in a raid.
class AttentionMarkersArea final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(AttentionMarkersArea)
  void InjectFrom(engine::Scope& scope) override;
};

}  // namespace ui
