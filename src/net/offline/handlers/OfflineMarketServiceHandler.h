/*
 * Holds what market operations need: the services are bundled once in the constructor, and Execute
 * makes its provider from them. Execute takes request and caller by value, so its coroutine
 * doesn't depend on the caller's objects.
 */
#pragma once

#include "engine/tasks/TaskOwner.h"
#include "meta/api/MarketApi.h"
#include "net/offline/HandlerRegistration.h"
#include "net/offline/OfflineMarketProvider.h"

namespace net {

// Executes the operations of the players' market.
class OfflineMarketServiceHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  OfflineMarketServiceHandler(OfflineMetaServer& metaServer, meta::ItemOperationManager& itemOperationManager,
                              const items::IItemTemplatesRepository& itemTemplates,
                              const items::IGameplayConstantsDataRepository& gameplayConstants,
                              const core::TypeResolver& typeResolver)
      : _serializer(typeResolver),
        _services{metaServer, itemOperationManager, itemTemplates, gameplayConstants, _serializer} {}
  // Calls EndTasks before _services and _serializer are destroyed, since a running Execute uses
  // them.
  ~OfflineMarketServiceHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  engine::Task<meta::MarketOperationApi::Response> Execute(meta::MarketOperationApi::Request request,
                                                           OfflineCaller caller);

  // Has to be declared before _services: members are initialised in this order, and _services is
  // built from it.
  const core::JsonAbstractionSerializer _serializer;
  const OfflineMarketProvider::Services _services;
};

}  // namespace net
