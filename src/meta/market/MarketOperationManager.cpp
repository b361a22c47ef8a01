/*
 * Runs market requests against one context, made from the provider in the constructor and shared
 * by all calls. The request id is set before execution, so that the operation can read it, and a
 * std::exception ends in the log and a null response.
 */
#include "meta/market/MarketOperationManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "meta/market/MarketOperationContext.h"

namespace meta::market {

static const engine::Logger kLog = engine::Logger::Get("MarketOperationManager");

MarketOperationManager::MarketOperationManager(IMarketProvider& marketProvider)
    : _context(ItemsOperationContextFactory::Create(marketProvider)) {}

engine::Task<items::ItemOperationPtr> MarketOperationManager::ExecuteOperation(
    std::shared_ptr<AbstractMarketOperationRequest> request, std::string requestId) {
  if (!request) {
    kLog.Error("Request is null");
    co_return nullptr;
  }
  request->SetRequestId(std::move(requestId));
  kLog.Info("Executing operation (request=({request}))", *request);
  const engine::Stopwatch stopwatch;
  try {
    // The sender is null: an operation that needs the caller has to take the account from the
    // provider.
    engine::Task<items::ItemOperationPtr> task = request->ExecuteAuthoritativeAsync(*_context, nullptr);
    const engine::ScopeGuard endWithManager([&task] { task.Stop(); });  // the operation must not outlive _context
    items::ItemOperationPtr response = co_await task;
    kLog.Info("Operation executed (response=({response});duration={duration:F3})", response, stopwatch.Seconds());
    co_return response;
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Operation throw exception (duration={duration:F3})", stopwatch.Seconds());
  }
  // Reached only after a caught exception, as the try block returns by itself.
  co_return nullptr;
}

}  // namespace meta::market
