/*
 * Publishes the events that a configuration lists for the confirm, cancel or close button, and
 * tells whether the lists for cancel and close have entries. A null configuration publishes
 * nothing and counts as having no events.
 */
#include "ui/framework/input/ButtonScriptingEvents.h"

#include "core/events/EventBus.h"

namespace ui::ButtonScriptingEvents {

using Events = meta::ButtonScriptingEventsConfiguration::Events;

// Works through the list from front to back and skips null entries, so an empty place in a
// configuration doesn't stop the events after it.
static void PublishAll(const Events& events, core::IEventPublisher& publisher) {
  for (const auto& eventArgs : events)
    if (eventArgs) publisher.Publish(core::SharedEvent(eventArgs));
}

void OnConfirm(const Configuration& configuration, core::IEventPublisher& publisher) {
  if (configuration) PublishAll(configuration->_onConfirm, publisher);
}

void OnCancel(const Configuration& configuration, core::IEventPublisher& publisher) {
  if (configuration) PublishAll(configuration->_onCancel, publisher);
}

void OnClose(const Configuration& configuration, core::IEventPublisher& publisher) {
  if (configuration) PublishAll(configuration->_onClose, publisher);
}

bool HasOnCancelEvents(const Configuration& configuration) {
  return configuration && !configuration->_onCancel.empty();
}

bool HasOnCloseEvents(const Configuration& configuration) {
  return configuration && !configuration->_onClose.empty();
}

}  // namespace ui::ButtonScriptingEvents
