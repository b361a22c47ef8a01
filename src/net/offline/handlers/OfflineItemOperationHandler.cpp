/*
 * Runs an item operation on the caller's account and answers with its result. Without an account
 * context, the answer is an error and the operation isn't started.
 */
#include "net/offline/handlers/OfflineItemOperationHandler.h"

#include "net/offline/OfflineAccount.h"

namespace net {

void OfflineItemOperationHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.Add<meta::ExecuteItemOperationRequest>(
      [this](const auto& request, const OfflineCaller& caller) { return Execute(request, caller.AccountId); });
}

// Both parameters are values, because the coroutine needs its own copies after a suspension, when
// the caller's request may be gone.
engine::Task<meta::ExecuteItemOperationResponse> OfflineItemOperationHandler::Execute(
    meta::ExecuteItemOperationRequest request, core::UniqueId accountId) {
  meta::ExecuteItemOperationResponse response;
  const auto context = _metaServer.GetAccountContext(accountId);
  if (!context) {
    HandlerRegistration::SetError(response, "No context");
    co_return response;
  }
  response.ItemOperation = co_await _itemOperationManager.ExecuteClientOperationAsync(
      context, request.ItemOperation, true, &_metaServer.LeaderboardManager());
  co_return response;
}

}  // namespace net
