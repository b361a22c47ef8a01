#pragma once

#include <span>

#include "engine/types/TypeInfo.h"
#include "engine/ui/PointerEvents.h"

namespace items {
class Item;
}

// What dragged items can be put on: cells and slots, but also buttons and tabs.
namespace ui {

// A component that items can be let go on.
class IDropItemHandler {
 public:
  ENGINE_INTERFACE(IDropItemHandler)
  virtual void OnDropItem(engine::PointerEvent& e, items::Item& item) = 0;
};

// Something that an item can be put on, and that shows the player so. The outline tells for as long as an item is
// dragged or held whether it can go there, the overlay what happens if it is let go of now.
class IHighlightingHandler {
 public:
  ENGINE_INTERFACE(IHighlightingHandler)

  virtual void DisableOverlayHighlighters() = 0;
  virtual void UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) = 0;
  virtual void DisableOutlineHighlighters() = 0;
  virtual void UpdateOutlineHighlighters(items::Item& item) = 0;
};

class IItemHighlightingManager {
 public:
  virtual ~IItemHighlightingManager() = default;

  // Outlines the handler whenever its object is active. One for each object; the overlay finds the handler by its
  // object, of which it has to be a component.
  virtual void RegisterHandler(IHighlightingHandler& handler, engine::SceneObject& target) = 0;
  virtual void DisableHighlighters() = 0;
  virtual void DisableOutlineHighlighters() = 0;
  // `hits` is what lies under the pointer, topmost first. Only one handler at a time has an overlay.
  virtual void UpdateOverlayHighlighters(const engine::PointerEvent& e, std::span<engine::SceneObject* const> hits,
                                         items::Item& item) = 0;
  virtual void UpdateOutlineHighlighters(items::Item& item) = 0;
};

}  // namespace ui
