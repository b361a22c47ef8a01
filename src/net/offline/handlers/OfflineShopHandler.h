#pragma once

#include "net/offline/HandlerRegistration.h"

namespace net {

// Handles requests for the shops and their goods.
class OfflineShopHandler final : public IOfflineHandler {
 public:
  void RegisterHandlers(HandlerRegistration& registration) override;
};

}  // namespace net
