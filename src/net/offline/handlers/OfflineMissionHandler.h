#pragma once

#include "net/offline/HandlerRegistration.h"

namespace net {

// Handles requests for the missions of the global map.
class OfflineMissionHandler final : public IOfflineHandler {
 public:
  explicit OfflineMissionHandler(OfflineMetaServer& metaServer) : _metaServer(metaServer) {}

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  OfflineMetaServer& _metaServer;
};

}  // namespace net
