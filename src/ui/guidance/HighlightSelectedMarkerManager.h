#pragma once

#include <optional>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/base/Event.h"
#include "engine/math/Types.h"
#include "engine/scope/EntryPoints.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace items {
class Item;
}

namespace ui {

class HighlightSelectedMarkerManager;

// Makes its object, the mark of a point in the world, one that the player can choose on the map.
class HighlightRequesterController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HighlightRequesterController)

  // The item, which may be null, names the mark.
  void InitializeDependencies(HighlightSelectedMarkerManager& selectedMarkerManager, const items::Item* item);
  // The player has tapped the mark.
  void Request();

  engine::Vec3 Position() const { return Object().GetTransform().Position(); }
  const std::optional<core::LocalizedReference>& Name() const { return _shownName; }
  int32_t Index() const { return _index; }  // 1 and up, among the marks of the kind
  void SetIndex(int32_t index) { _index = index; }
  int32_t MarkerKindId() const { return _markerKindId; }
  int32_t LegendPriority() const { return _legendPriority; }

  void OnDestroy() override;
  void ForgetManager() { _selectedMarkerManager = nullptr; }

 private:
  core::LocalizedReference _name;
  int32_t _legendPriority = 10;  // the legend of the map begins with the lowest
  std::optional<core::LocalizedReference> _shownName;
  int32_t _index = 0;
  int32_t _markerKindId = 0;
  HighlightSelectedMarkerManager* _selectedMarkerManager = nullptr;
};

// Knows the marks that the player can choose, and leads to the chosen one.
class HighlightSelectedMarkerManager final {
 public:
  explicit HighlightSelectedMarkerManager(core::EventManager& eventManager) : _eventManager(eventManager) {}
  ~HighlightSelectedMarkerManager();

  void Register(HighlightRequesterController& marker);
  void Unregister(HighlightRequesterController& marker);
  void ToggleMarkerSelection(HighlightRequesterController& marker);

  const std::vector<HighlightRequesterController*>& Markers() const { return _markers; }
  engine::Event<HighlightRequesterController&> MarkerAdded;
  engine::Event<HighlightRequesterController&> MarkerRemoved;

 private:
  void Select(HighlightRequesterController& marker);
  void Unselect();

  core::EventManager& _eventManager;
  std::vector<HighlightRequesterController*> _markers;
  HighlightRequesterController* _selectedMarker = nullptr;
};

}  // namespace ui
