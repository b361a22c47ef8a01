#pragma once

#include "core/events/GameEvents.h"
#include "core/events/MetaEventManager.h"

namespace meta {

class AccountContext;

// The meta server's rules for notifications.
namespace NotificationManagerUtils {

// A function for core::MetaEventManagerUtils. The context has to outlive the event manager.
void SubscribeToEvents(core::MetaEventManager& eventManager, AccountContext& accountContext);
// Removes the notifications that the event names, and those about the recipes and modules that it names.
void RemoveNotifications(const core::RemoveNotificationsEventArgs& eventArgs, AccountContext& accountContext);

}  // namespace NotificationManagerUtils
}  // namespace meta
