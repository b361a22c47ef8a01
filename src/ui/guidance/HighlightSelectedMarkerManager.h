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
