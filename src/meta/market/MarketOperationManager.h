#pragma once

#include <memory>
#include <string>

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/market/MarketOperations.h"

namespace meta::market {

class IMarketProvider;

// Executes the operations of the players' market, for its service: each manager serves one caller.
class MarketOperationManager final : public engine::TaskOwner {
 public:
  // The provider has to outlive the manager.
  explicit MarketOperationManager(IMarketProvider& marketProvider);
  ~MarketOperationManager() { EndTasks(); }

  // The response. Null, with an error in the log, when the operation fails with an exception.
  engine::Task<items::ItemOperationPtr> ExecuteOperation(std::shared_ptr<AbstractMarketOperationRequest> request,
                                                         std::string requestId);

 private:
  const std::shared_ptr<items::ItemsOperationContext> _context;
};

}  // namespace meta::market
