#pragma once

#include <memory>

#include "meta/quests/messages/QuestBoxConfigurations.h"

namespace core {
class IEventPublisher;
}

// What scripts have the buttons of a message do: all events of a button, in their order. Without a configuration there
// are none.
namespace ui::ButtonScriptingEvents {

using Configuration = std::shared_ptr<const meta::ButtonScriptingEventsConfiguration>;

void OnConfirm(const Configuration& configuration, core::IEventPublisher& publisher);
void OnCancel(const Configuration& configuration, core::IEventPublisher& publisher);
void OnClose(const Configuration& configuration, core::IEventPublisher& publisher);
// Such buttons are shown in any case.
bool HasOnCancelEvents(const Configuration& configuration);
bool HasOnCloseEvents(const Configuration& configuration);

}  // namespace ui::ButtonScriptingEvents
