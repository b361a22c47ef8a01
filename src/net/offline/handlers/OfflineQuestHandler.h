#pragma once

#include "net/offline/HandlerRegistration.h"

namespace net {

// Handles requests for quests.
class OfflineQuestHandler final : public IOfflineHandler {
 public:
  void RegisterHandlers(HandlerRegistration& registration) override;
};

}  // namespace net
