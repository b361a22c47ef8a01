/*
 * Passes highlighting calls on to the handlers whose objects are active. Outlines go to all of
 * these handlers, while the overlay belongs to one object at a time, the first one under the
 * pointer that has a handler. The component at the end keeps the shared set of handlers up to date
 * as objects are enabled and disabled.
 */
#include "ui/items/views/interactions/ItemHighlightingManager.h"

#include <algorithm>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void ItemHighlightingManager::RegisterHandler(IHighlightingHandler& handler, engine::SceneObject& target) {
  // One component per object: registering again replaces its handler instead of adding a second
  // one.
  auto* registration = target.Find<RegisterHighlightingHandlerComponent>();
  if (!registration) registration = &target.AddComponent<RegisterHighlightingHandlerComponent>();
  registration->InitializeFrom(handler, _highlightingHandlers);
}

// Calls a function for each handler. Iterates over a copy, since highlighting may show and hide other handlers.
template <class F>
void ItemHighlightingManager::ForEach(F call) const {
  const std::vector<IHighlightingHandler*> handlers(_highlightingHandlers->begin(), _highlightingHandlers->end());
  // An earlier call may have removed this handler, so the copied pointer is looked up again before
  // it is used.
  for (IHighlightingHandler* handler : handlers)
    if (_highlightingHandlers->Has(handler)) call(*handler);
}

void ItemHighlightingManager::UpdateOutlineHighlighters(items::Item& item) {
  ForEach([&](IHighlightingHandler& handler) { handler.UpdateOutlineHighlighters(item); });
}

void ItemHighlightingManager::DisableOutlineHighlighters() {
  ForEach([](IHighlightingHandler& handler) { handler.DisableOutlineHighlighters(); });
}

void ItemHighlightingManager::UpdateOverlayHighlighters(const engine::PointerEvent& e,
                                                        std::span<engine::SceneObject* const> hits, items::Item& item) {
  const auto hit = std::ranges::find_if(
      hits, [](const engine::SceneObject* object) { return object->Find<IHighlightingHandler>(); });
  engine::SceneObject* target = hit == hits.end() ? nullptr : *hit;
  // Leaving the old object, even for empty space, has to remove its overlay before the new target
  // is stored, since the stored target is what gets cleared.
  if (target != _currentTarget.Get()) DisableOverlayHighlighters();
  _currentTarget = target;
  if (target) target->Find<IHighlightingHandler>()->UpdateOverlayHighlighters(e, item);
}

void ItemHighlightingManager::DisableOverlayHighlighters() {
  if (const engine::SceneObject* target = _currentTarget.Get())
    target->Find<IHighlightingHandler>()->DisableOverlayHighlighters();
  _currentTarget = nullptr;
}

void ItemHighlightingManager::DisableHighlighters() {
  DisableOutlineHighlighters();
  DisableOverlayHighlighters();
}

// --- Registration

void RegisterHighlightingHandlerComponent::Describe(engine::TypeBuilder<RegisterHighlightingHandlerComponent>& t) {
  t.Base<engine::Component>();
}

void RegisterHighlightingHandlerComponent::InitializeFrom(
    IHighlightingHandler& handler, const std::shared_ptr<ItemHighlightingManager::Handlers>& handlers) {
  // Takes the previous handler out of its set while the fields still point to both. On first use
  // the weak pointer is empty and nothing happens.
  OnDisable();
  _handler = &handler;
  _handlers = handlers;
  // An OnEnable before this point had no set to add to, so an object that is already active is
  // registered here.
  if (Object().IsActiveInHierarchy()) OnEnable();
}

void RegisterHighlightingHandlerComponent::OnEnable() {
  if (const auto handlers = _handlers.lock()) handlers->Add(_handler);
}

void RegisterHighlightingHandlerComponent::OnDisable() {
  if (const auto handlers = _handlers.lock()) handlers->Erase(_handler);
}

}  // namespace ui
