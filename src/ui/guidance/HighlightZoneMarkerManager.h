#pragma once

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/scene/Template.h"
#include "items/model/ItemTemplatesRepository.h"

namespace ui {

class HighlightRequesterController;
class HighlightSelectedMarkerManager;
class WaypointDrawer;

// Scales the look of a mark on the ground to the mark's radius.
class RadiusToScale final : public engine::Component {
 public:
  ENGINE_TYPE(RadiusToScale)
  void SetRadius(float radius) const;

  // For looks with and without this component. Without it, a look has a radius of 1 metre.
  static void SetRadius(const engine::SceneObject& look, float radius);

 private:
  float _sourceRadius = 1;  // of the unscaled look, in metres
  engine::Ref<engine::Transform> _scaleTarget;
};

// The marks on the ground around objects. They look like items.
class HighlightZoneMarkerManager final {
 public:
  HighlightZoneMarkerManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                             HighlightSelectedMarkerManager& highlightSelectedMarkerManager)
      : _itemTemplatesRepository(itemTemplatesRepository),
        _highlightSelectedMarkerManager(highlightSelectedMarkerManager) {}
  ~HighlightZoneMarkerManager();

  // Shows or changes the mark of the entity: call it once a frame. `radius` is in metres. The map shows the number; 0
  // stands for the next free one.
  void ActivateHighlightZone(engine::Entity entity, engine::Vec3 position, float radius,
                             const core::UniqueId& highlightTemplateId, int32_t number);
  void DeactivateHighlightZone(engine::Entity entity);

 private:
  struct Drawer {
    core::UniqueId HighlightTemplateId;
    engine::InstanceLoad Load;
    bool IsLoaded = false;
    engine::Ref<engine::SceneObject> Source;  // null while it is loaded, and after a failed load
    engine::Ref<ui::WaypointDrawer> WaypointDrawer;
    int32_t Number = 0;
    bool IsToBeChosen = false;  // the mark takes the place of one to which the player is led
  };
  static HighlightRequesterController* FindRequester(const Drawer& drawer);
  void FinishLoad(Drawer& drawer);
  // Empty for unknown templates.
  std::string AddressOf(const core::UniqueId& templateId) const;

  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  HighlightSelectedMarkerManager& _highlightSelectedMarkerManager;
  engine::OrderedMap<engine::Entity, Drawer> _zoneMarkerDrawers;
};

}  // namespace ui
