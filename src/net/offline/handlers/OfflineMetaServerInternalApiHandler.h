#pragma once

#include "engine/tasks/TaskOwner.h"
#include "meta/api/GameSessionApi.h"
#include "net/offline/HandlerRegistration.h"

namespace net {

// What battle servers report of their sessions. They name the account themselves.
class OfflineMetaServerInternalApiHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  explicit OfflineMetaServerInternalApiHandler(OfflineMetaServer& metaServer) : _metaServer(metaServer) {}
  ~OfflineMetaServerInternalApiHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  meta::AccountStartedSessionApi::Response AccountStartedSession(
      const meta::AccountStartedSessionApi::Request& request);
  engine::Task<meta::AccountFinishedSessionApi::Response> AccountFinishedSession(
      meta::AccountFinishedSessionApi::Request request);

  OfflineMetaServer& _metaServer;
};

}  // namespace net
