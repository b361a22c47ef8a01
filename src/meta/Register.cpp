#include "meta/Register.h"

#include "engine/types/TypeRegistry.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/crafting/CraftBench.h"
#include "meta/notifications/PopupNotificationConfiguration.h"

namespace meta {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("meta");
  r.Add<PopupNotificationConfiguration, AccountCountersResetNotification, CraftNotification>();
}

}  // namespace meta
