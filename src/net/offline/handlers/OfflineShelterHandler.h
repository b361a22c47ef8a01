/*
 * Declares the shelter's handler, which keeps references to the meta server and the event calendar
 * manager; both must outlive it.
 */
#pragma once

#include "net/offline/HandlerRegistration.h"

namespace meta {
// A reference needs no full definition.
class EventCalendarManager;
}

namespace net {

// Handles requests for the shelter and its modules.
class OfflineShelterHandler final : public IOfflineHandler {
 public:
  OfflineShelterHandler(OfflineMetaServer& metaServer, meta::EventCalendarManager& eventCalendarManager)
      : _metaServer(metaServer), _eventCalendarManager(eventCalendarManager) {}

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  OfflineMetaServer& _metaServer;
  meta::EventCalendarManager& _eventCalendarManager;
};

}  // namespace net
