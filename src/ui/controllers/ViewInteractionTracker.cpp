/*
 * Publishes events when its object is enabled, disabled or clicked, as three flags allow. All
 * trackers share the static _eventManager; while it is null, events are dropped and not made up
 * for later.
 */
#include "ui/controllers/ViewInteractionTracker.h"

#include "core/events/EventBus.h"
#include "engine/types/TypeBuilder.h"
#include "meta/events/TrustedEvents.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

using meta::UiWindowInteractEventArgs;
using meta::UiWindowInteractionType;

void ViewInteractionTracker::Describe(engine::TypeBuilder<ViewInteractionTracker>& t) {
  t.Base<engine::Component>();
  t.Field("_uiElementId", &ViewInteractionTracker::_uiElementId);
  t.Field("_trackOnOpen", &ViewInteractionTracker::_trackOnOpen);
  t.Field("_trackOnClose", &ViewInteractionTracker::_trackOnClose);
  t.Field("_trackOnClick", &ViewInteractionTracker::_trackOnClick);
}

void ViewInteractionTracker::RemoveEventManager(const core::IEventPublisher& eventManager) {
  if (_eventManager == &eventManager) _eventManager = nullptr;
}

void ViewInteractionTracker::OnEnable() {
  if (auto* button = _trackOnClick ? Find<ButtonController>() : nullptr)
    button->OnClick().Add(this, [this] {
      // Reads the manager at the time of the click, so one that is set after OnEnable is used
      // without subscribing again.
      if (_eventManager)
        _eventManager->Publish(
            meta::UiControlInteractEventArgs(_uiElementId, meta::UiControlInteractionType::ButtonPressed));
    });
  if (_trackOnOpen && _eventManager)
    _eventManager->Publish(UiWindowInteractEventArgs(_uiElementId, UiWindowInteractionType::Open));
}

void ViewInteractionTracker::OnDisable() {
  // Doesn't ask for _trackOnClick, so that a handler goes even if the flag was cleared after it
  // was added.
  if (auto* button = Find<ButtonController>()) button->OnClick().Remove(this);
  if (_trackOnClose && _eventManager)
    _eventManager->Publish(UiWindowInteractEventArgs(_uiElementId, UiWindowInteractionType::Close));
}

}  // namespace ui
