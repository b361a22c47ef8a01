/*
 * Turns an event that asks for the removal of notifications into a list of ids, and has the
 * account mark those as read. The event can name notifications directly, or through the recipes
 * and shelter modules they are about. SubscribeToEvents has to run first for such events to arrive
 * here.
 */
#include "meta/notifications/NotificationManagerUtils.h"

#include <algorithm>

#include "meta/account/AccountContext.h"
#include "meta/shelter/ShelterNotifications.h"

namespace meta::NotificationManagerUtils {

void SubscribeToEvents(core::MetaEventManager& eventManager, AccountContext& accountContext) {
  // The handler keeps a reference to the context, not a copy.
  eventManager.Subscribe<core::RemoveNotificationsEventArgs>(
      [&accountContext](const auto& eventArgs) { RemoveNotifications(eventArgs, accountContext); }, &accountContext);
}

void RemoveNotifications(const core::RemoveNotificationsEventArgs& eventArgs, AccountContext& accountContext) {
  const auto contains = [](const std::vector<core::UniqueId>& ids, const core::UniqueId& id) {
    return std::ranges::find(ids, id) != ids.end();
  };
  // A copy, because the event is const and the matches found below are appended.
  std::vector<core::UniqueId> ids = eventArgs.NotificationIds;
  for (const Notification& notification : accountContext.GetNotifications().Notifications) {
    // The casts give null for other kinds of data, so such notifications are removed only when the
    // event names their own id.
    const auto* craft = engine::As<CraftNotification>(notification.Data.get());
    const auto* build = engine::As<BuildShelterModuleNotification>(notification.Data.get());
    // Despite its name, CraftBenchesIds holds ids of recipes.
    if ((craft && contains(eventArgs.CraftBenchesIds, craft->CraftRecipeDataId)) ||
        (build && contains(eventArgs.ShelterModuleFoundationIds, build->ShelterModuleFoundationId)))
      ids.push_back(notification.Id);
  }
  // Comes after the loop, so the notifications don't change while they are being walked. An id can
  // occur twice: if the event names notification 7 and also its recipe, the list holds 7 two
  // times.
  accountContext.MarkNotificationsAsRead(ids);
}

}  // namespace meta::NotificationManagerUtils
