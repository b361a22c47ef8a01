#pragma once

#include "net/offline/HandlerRegistration.h"

namespace meta {
class EventCalendarManager;
}

namespace net {

// Handles requests that only run a rule on the account: letters, notifications, quests, shelter, shops and missions.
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
