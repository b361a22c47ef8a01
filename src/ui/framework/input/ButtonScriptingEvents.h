#pragma once

#include <memory>

#include "meta/quests/messages/QuestBoxConfigurations.h"

namespace core {
class IEventPublisher;
}

// The actions that scripts attach to the buttons of a message: runs all events of a button, in their order. Without a
// configuration, there are no events.
namespace ui::ButtonScriptingEvents {

using Configuration = std::shared_ptr<const meta::ButtonScriptingEventsConfiguration>;

void OnConfirm(const Configuration& configuration, core::IEventPublisher& publisher);
void OnCancel(const Configuration& configuration, core::IEventPublisher& publisher);
void OnClose(const Configuration& configuration, core::IEventPublisher& publisher);
// Buttons with events are always shown.
bool HasOnCancelEvents(const Configuration& configuration);
bool HasOnCloseEvents(const Configuration& configuration);

}  // namespace ui::ButtonScriptingEvents
