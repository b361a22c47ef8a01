#pragma once

#include "net/offline/HandlerRegistration.h"

namespace net {

// Handles requests for letters and notifications.
class OfflineMailboxHandler final : public IOfflineHandler {
 public:
  void RegisterHandlers(HandlerRegistration& registration) override;
};

}  // namespace net
