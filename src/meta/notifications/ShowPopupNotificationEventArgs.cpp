/*
 * Describes the popup event by its base class, without its message or variables.
 */
#include "meta/notifications/ShowPopupNotificationEventArgs.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ShowPopupNotificationEventArgs::Describe(engine::TypeBuilder<ShowPopupNotificationEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
