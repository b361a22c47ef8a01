/*
 * Declares the manager that spreads highlighting over registered handlers, and the component that
 * ties each registration to the life of a scene object. Both share one set: the manager owns it,
 * and the components only watch it.
 */
#pragma once

#include <memory>
#include <span>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"
#include "ui/framework/data/ItemTargets.h"

namespace ui {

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
  // Defined in the .cpp file, so only code there can use it.
  template <class F>
  void ForEach(F call) const;

  // Held by a shared pointer so that components can tell through a weak one whether the set still
  // exists.
  std::shared_ptr<Handlers> _highlightingHandlers = std::make_shared<Handlers>();  // handlers with active objects
  engine::Ref<engine::SceneObject> _currentTarget;                                 // has the handler with the overlay
};

// Belongs on the object of a handler. The handler is registered while the component is enabled.
class RegisterHighlightingHandlerComponent final : public engine::Component {
 public:
  ENGINE_TYPE(RegisterHighlightingHandlerComponent)

  void InitializeFrom(IHighlightingHandler& handler,
                      const std::shared_ptr<ItemHighlightingManager::Handlers>& handlers);
  void OnEnable() override;
  void OnDisable() override;

 private:
  IHighlightingHandler* _handler = nullptr;
  // Weak, as the component may outlive the manager; enabling and disabling then do nothing.
  std::weak_ptr<ItemHighlightingManager::Handlers> _handlers;
};

}  // namespace ui
