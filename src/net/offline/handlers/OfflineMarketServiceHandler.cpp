/*
 * Runs a market operation in a coroutine: it checks that the caller has an account context, builds
 * a provider bound to that account, and lets a manager on top of it do the work.
 */
#include "net/offline/handlers/OfflineMarketServiceHandler.h"

#include "meta/market/MarketOperationManager.h"

namespace net {

using Response = meta::MarketOperationApi::Response;

void OfflineMarketServiceHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.Add<meta::MarketOperationApi::Request>(
      [this](const auto& request, const OfflineCaller& caller) { return Execute(request, caller); });
}

engine::Task<Response> OfflineMarketServiceHandler::Execute(meta::MarketOperationApi::Request request,
                                                            OfflineCaller caller) {
  Response response;
  if (!_services.MetaServer.GetAccountContext(caller.AccountId)) {
    HandlerRegistration::SetError(response, "No account context");
    co_return response;
  }
  // Provider and manager live in the coroutine frame until the awaited operation ends. The manager
  // is declared second, so it is destroyed before the provider it was given.
  OfflineMarketProvider provider(_services, caller.AccountId);
  meta::market::MarketOperationManager manager(provider);
  response.Result = co_await manager.ExecuteOperation(request.Operation, caller.RequestId);
  co_return response;
}

}  // namespace net
