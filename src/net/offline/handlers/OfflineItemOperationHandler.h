/*
 * Declares a handler that passes item operations to an ItemOperationManager. It owns neither the
 * manager nor the meta server, so both must outlive it. Execute is a coroutine that uses these
 * members, which is why the destructor ends the tasks.
 */
#pragma once

#include "engine/tasks/TaskOwner.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/operations/ItemOperationManager.h"
#include "net/offline/HandlerRegistration.h"

namespace net {

// Executes the item operations of players between raids. Allows cheats, because no other players are affected.
class OfflineItemOperationHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  OfflineItemOperationHandler(OfflineMetaServer& metaServer, meta::ItemOperationManager& itemOperationManager)
      : _metaServer(metaServer), _itemOperationManager(itemOperationManager) {}
  // Must stay in this class: the base's destructor runs only after these members are gone.
  ~OfflineItemOperationHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  engine::Task<meta::ExecuteItemOperationResponse> Execute(meta::ExecuteItemOperationRequest request,
                                                           core::UniqueId accountId);

  OfflineMetaServer& _metaServer;
  meta::ItemOperationManager& _itemOperationManager;
};

}  // namespace net
