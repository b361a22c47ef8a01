#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "meta/market/InternalOperations.h"
#include "meta/market/MarketProvider.h"

// The steps of deals on the account of the player who asked for the deal. None of them throws: what goes wrong counts
// as not done. The provider has to outlive the tasks.
namespace meta::market::AccountSteps {

// The response to the operation; null without one.
engine::Task<items::ItemOperationPtr> Execute(IMarketProvider& provider, items::ItemOperationPtr operation,
                                              std::string requestId);
// Null when nothing was taken. `error` is the log entry for that, a literal with places for ErrorCode, ErrorMessage and
// Status.
engine::Task<std::shared_ptr<TakeItemsFromAccountItemOperationResponse>> Take(
    IMarketProvider& provider, std::shared_ptr<TakeItemsFromAccountItemOperationRequest> request, std::string requestId,
    std::string_view error);
// False when the letter wasn't delivered.
engine::Task<bool> SendLetter(IMarketProvider& provider, int32_t operationId, items::LetterToSendDescription letter,
                              std::string requestId);
// Sends back what a deal has taken, but doesn't need.
engine::Task<> GiveBack(IMarketProvider& provider, int32_t operationId, std::vector<items::ItemWithContainerDto> items,
                        core::UniqueId lotId, std::string requestId);

}  // namespace meta::market::AccountSteps
