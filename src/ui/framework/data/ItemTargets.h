#pragma once

#include <span>

#include "engine/types/TypeInfo.h"
#include "engine/ui/PointerEvents.h"

namespace items {
class Item;
}

// Targets for dragged items: cells and slots, but also buttons and tabs.
namespace ui {

// A component on which dragged items can be dropped.
class IDropItemHandler {
 public:
  ENGINE_INTERFACE(IDropItemHandler)
  virtual void OnDropItem(engine::PointerEvent& e, items::Item& item) = 0;
};

// A target for items that shows whether it accepts the item. While an item is dragged or held, the outline shows
// whether the item can go there; the overlay shows what happens if the player drops the item now.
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

  // Outlines the handler whenever its object is active. Each object can have one handler. The handler has to be a
  // component of the object, since the overlay finds the handler by its object.
  virtual void RegisterHandler(IHighlightingHandler& handler, engine::SceneObject& target) = 0;
  virtual void DisableHighlighters() = 0;
  virtual void DisableOutlineHighlighters() = 0;
  // `hits` has the objects under the pointer, the topmost first. Only one handler at a time has an overlay.
  virtual void UpdateOverlayHighlighters(const engine::PointerEvent& e, std::span<engine::SceneObject* const> hits,
                                         items::Item& item) = 0;
  virtual void UpdateOutlineHighlighters(items::Item& item) = 0;
};

}  // namespace ui
