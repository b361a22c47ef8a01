#pragma once

#include <memory>
#include <string>

#include "core/events/GameEventArgs.h"
#include "engine/base/OrderedMap.h"
#include "engine/locale/Variables.h"
#include "meta/notifications/PopupNotificationConfiguration.h"

namespace meta {

// Shows a message for a while in a raid.
class ShowPopupNotificationEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShowPopupNotificationEventArgs)
  explicit ShowPopupNotificationEventArgs(PopupNotificationConfiguration configuration)
      : Configuration(std::move(configuration)) {}
  PopupNotificationConfiguration Configuration;
  engine::OrderedMap<std::string, std::shared_ptr<engine::LocalizedVariable>>
      Variables;  // variables of the text, by name
};

}  // namespace meta
