#pragma once

#include "net/offline/HandlerRegistration.h"

namespace net {

// Letters, notifications, quests, the shelter, shops and missions: all that only has to run a rule on the account.
class OfflineFeatureHandler final : public IOfflineHandler {
 public:
  explicit OfflineFeatureHandler(OfflineMetaServer& metaServer) : _metaServer(metaServer) {}

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  void AddShelter(HandlerRegistration& registration);

  OfflineMetaServer& _metaServer;
};

}  // namespace net
