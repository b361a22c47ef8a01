#pragma once

#include <vector>

#include "engine/base/Event.h"

namespace core {
class EventManager;
}

namespace ui {

class HighlightRequesterController;

// Knows the marks that the player can choose, and leads to the chosen one.
class HighlightSelectedMarkerManager final {
 public:
  explicit HighlightSelectedMarkerManager(core::EventManager& eventManager) : _eventManager(eventManager) {}
  ~HighlightSelectedMarkerManager();

  // With the number 0, the marker gets the next one of its kind.
  void Register(HighlightRequesterController& marker, int32_t number);
  void Unregister(HighlightRequesterController& marker);
  void ToggleMarkerSelection(HighlightRequesterController& marker);
  bool IsSelected(const HighlightRequesterController& marker) const { return _selectedMarker == &marker; }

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
