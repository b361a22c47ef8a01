#pragma once

#include "net/offline/HandlerRegistration.h"

namespace meta {
class EventCalendarManager;
}

namespace net {

// Letters, notifications, quests, the shelter, shops and missions: all that only has to run a rule on the account.
class OfflineFeatureHandler final : public IOfflineHandler {
 public:
  OfflineFeatureHandler(OfflineMetaServer& metaServer, meta::EventCalendarManager& eventCalendarManager)
      : _metaServer(metaServer), _eventCalendarManager(eventCalendarManager) {}

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  void AddShelter(HandlerRegistration& registration);

  OfflineMetaServer& _metaServer;
  meta::EventCalendarManager& _eventCalendarManager;
};

}  // namespace net
