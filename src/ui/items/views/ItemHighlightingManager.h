#pragma once

#include <memory>
#include <span>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace items {
class Item;
}

namespace ui {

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

class ItemHighlightingManager final : public IItemHighlightingManager {
 public:
  using Handlers = engine::OrderedSet<IHighlightingHandler*>;

  void RegisterHandler(IHighlightingHandler& handler, engine::SceneObject& target) override;
  void DisableHighlighters() override;
  void DisableOutlineHighlighters() override;
  void UpdateOverlayHighlighters(const engine::PointerEvent& e, std::span<engine::SceneObject* const> hits,
                                 items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOverlayHighlighters();

 private:
  template <class F>
  void ForEach(F call) const;

  std::shared_ptr<Handlers> _highlightingHandlers = std::make_shared<Handlers>();  // those whose objects are active
  engine::Ref<engine::SceneObject> _currentTarget;                                 // of the handler with the overlay
};

// On the objects of handlers: they are registered while it is enabled.
class RegisterHighlightingHandlerComponent final : public engine::Component {
 public:
  ENGINE_TYPE(RegisterHighlightingHandlerComponent)

  void InitializeFrom(IHighlightingHandler& handler,
                      const std::shared_ptr<ItemHighlightingManager::Handlers>& handlers);
  void OnEnable() override;
  void OnDisable() override;

 private:
  IHighlightingHandler* _handler = nullptr;
  std::weak_ptr<ItemHighlightingManager::Handlers> _handlers;
};

}  // namespace ui
