#pragma once

#include "core/events/GameEvents.h"
#include "core/events/MetaEventManager.h"

namespace meta {

class AccountContext;

// The meta side's rules of notifications.
namespace NotificationManagerUtils {

// For core::MetaEventManagerUtils. The context has to outlive the event manager.
void SubscribeToEvents(core::MetaEventManager& eventManager, AccountContext& accountContext);
// Takes away what the event names, and what is about the recipes and modules that it names.
void RemoveNotifications(const core::RemoveNotificationsEventArgs& eventArgs, AccountContext& accountContext);

}  // namespace NotificationManagerUtils
}  // namespace meta
