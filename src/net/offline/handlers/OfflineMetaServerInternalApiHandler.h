/*
 * Declares how reports of battle servers reach accounts. A start is answered at once, while a
 * finish is a task, taking its request by value so that it keeps its own copy while it waits. Both
 * referenced objects belong to others and have to outlive the handler.
 */
#pragma once

#include "engine/tasks/TaskOwner.h"
#include "meta/api/GameSessionApi.h"
#include "net/offline/HandlerRegistration.h"

namespace meta {
// The declaration is enough for the reference member.
class EventCalendarManager;
}

namespace net {

// Handles the reports of battle servers about their sessions. These requests have the account's id in their data.
class OfflineMetaServerInternalApiHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  OfflineMetaServerInternalApiHandler(OfflineMetaServer& metaServer, meta::EventCalendarManager& eventCalendarManager)
      : _metaServer(metaServer), _eventCalendarManager(eventCalendarManager) {}
  ~OfflineMetaServerInternalApiHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  meta::AccountStartedSessionApi::Response AccountStartedSession(
      const meta::AccountStartedSessionApi::Request& request);
  engine::Task<meta::AccountFinishedSessionApi::Response> AccountFinishedSession(
      meta::AccountFinishedSessionApi::Request request);

  OfflineMetaServer& _metaServer;
  meta::EventCalendarManager& _eventCalendarManager;
};

}  // namespace net
