/*
 * Holds no account data, only a reference to the server, which must outlive it. The registered
 * callbacks point back to this object, so it must outlive their use too.
 */
#pragma once

#include "engine/tasks/TaskOwner.h"
#include "meta/api/AccountApi.h"
#include "net/offline/HandlerRegistration.h"

namespace net {

// Handles requests for the state of the player's own account.
class OfflineCharacterStateHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  explicit OfflineCharacterStateHandler(OfflineMetaServer& metaServer) : _metaServer(metaServer) {}
  // Called here and not left to the base class, so that tasks end while `_metaServer` still
  // exists.
  ~OfflineCharacterStateHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  engine::Task<meta::GetSessionForReconnectHttpResponse> GetSessionForReconnect(core::UniqueId accountId);
  engine::Task<meta::CancelLastSessionResponse> CancelLastSession(core::UniqueId accountId);

  OfflineMetaServer& _metaServer;
};

}  // namespace net
