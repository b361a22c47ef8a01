#pragma once

#include <optional>

#include "core/values/LocalizedReference.h"
#include "engine/math/Types.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class NavigationElement;
}
namespace items {
class Item;
}

namespace ui {

class HighlightSelectedMarkerManager;
class MinimapElement;

// Makes its object, the mark of a point in the world, one that the map's legend lists and that the player can choose on
// the map.
class HighlightRequesterController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HighlightRequesterController)

  // The item, which may be null, names the mark. `number` 0 stands for the next free one among the marks of its kind.
  void InitializeDependencies(HighlightSelectedMarkerManager& selectedMarkerManager, const items::Item* item,
                              int32_t number = 0);
  // The player has tapped the mark.
  void Request();

  engine::Vec3 Position() const;
  const std::optional<core::LocalizedReference>& Name() const { return _shownName; }
  int32_t Index() const { return _index; }  // the number on the map, 1 and up
  void SetIndex(int32_t index);
  int32_t MarkerKindId() const { return _markerKindId; }
  int32_t LegendPriority() const { return _legendPriority; }

  // Shows or hides the mark on compass, screen and map. What it looks like in the world stays.
  void SetVisible(bool value) override;
  using AbstractController::SetVisible;
  bool IsShown() const;
  // Makes a copy of the mark's icon on the map, which then belongs to the caller. Null for marks without one.
  engine::SceneObject* CreateMinimapIcon() const;

  void OnCreate() override;
  void OnDestroy() override;
  void ForgetManager() { _selectedMarkerManager = nullptr; }

 private:
  void OnElementReady();

  engine::Ref<engine::NavigationElement> _element;
  core::LocalizedReference _name;
  int32_t _legendPriority = 10;  // the legend of the map begins with the lowest
  std::optional<core::LocalizedReference> _shownName;
  int32_t _index = 0;
  int32_t _markerKindId = 0;
  engine::Ref<MinimapElement> _minimapMarker;
  HighlightSelectedMarkerManager* _selectedMarkerManager = nullptr;
};

}  // namespace ui
