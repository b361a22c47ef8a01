/*
 * Runs the single steps of a deal as operations on the account and turns their outcomes into
 * simple results. Take, SendLetter and, through it, GiveBack all go through Execute, which turns a
 * standard exception into a null response. The callers thus decide by null or false how the deal
 * goes on.
 */
#include "meta/market/AccountSteps.h"

#include "engine/log/Log.h"
#include "items/operations/processing/ItemTemplateAndIdForLog.h"
#include "meta/market/MailboxManager.h"

namespace meta::market::AccountSteps {

using items::ItemOperationPtr;

static const engine::Logger kLog = engine::Logger::Get("Market");

engine::Task<ItemOperationPtr> Execute(IMarketProvider& provider, ItemOperationPtr operation, std::string requestId) {
  // The try block covers both the call that starts the operation and the wait for its result.
  try {
    const engine::Task<ItemOperationPtr> task =
        provider.ExecuteInternalOperationOnMeta(std::move(operation), std::move(requestId));
    co_return co_await task;
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't execute an operation on the account");
  }
  co_return nullptr;
}

engine::Task<std::shared_ptr<TakeItemsFromAccountItemOperationResponse>> Take(
    IMarketProvider& provider, std::shared_ptr<TakeItemsFromAccountItemOperationRequest> request, std::string requestId,
    std::string_view error) {
  using Response = TakeItemsFromAccountItemOperationResponse;
  const ItemOperationPtr result = co_await Execute(provider, std::move(request), std::move(requestId));
  const auto response = std::dynamic_pointer_cast<Response>(result);
  // Both the error code and the status have to be good. A null result or a response of another
  // type fails the cast and counts as nothing taken.
  if (response && response->ErrorCode == items::ErrorCodes::None && response->Status == Response::Statuses::Success)
    co_return response;
  // The values go in the order ErrorCode, ErrorMessage, Status; without a response of the expected
  // type all three are absent.
  kLog.Error(error, response ? std::optional(response->ErrorCode) : std::nullopt,
             response ? std::optional(response->ErrorMessage) : std::nullopt,
             response ? std::optional(response->Status) : std::nullopt);
  co_return nullptr;
}

engine::Task<bool> SendLetter(IMarketProvider& provider, int32_t operationId, items::LetterToSendDescription letter,
                              std::string requestId) {
  using Response = SendLotItemToMailboxItemOperationResponse;
  const auto request = std::make_shared<SendLotItemToMailboxItemOperationRequest>();
  request->OperationId = operationId;
  request->Letter = std::move(letter);
  const ItemOperationPtr result = co_await Execute(provider, request, std::move(requestId));
  const auto* response = engine::As<Response>(result.get());
  co_return response && response->Status == Response::Statuses::Success;
}

// Tries once. If the letter can't be sent, the fatal log entry with the items is what remains of
// them.
engine::Task<> GiveBack(IMarketProvider& provider, int32_t operationId, std::vector<items::ItemWithContainerDto> items,
                        core::UniqueId lotId, std::string requestId) {
  if (items.empty()) co_return;
  // The parameter `items` doesn't hide the namespace here, as a lookup before `::` skips
  // variables. The list isn't moved into the letter, because the log below may still need it.
  items::LetterToSendDescription letter =
      MailboxManager::CreateLetter(items, provider.GetMarketConfiguration(), lotId, provider.AccountId());
  const bool isSent = co_await SendLetter(provider, operationId, std::move(letter), std::move(requestId));
  if (isSent) co_return;
  items::ItemTemplateAndIdForLog lost;
  lost.Append(items);
  kLog.Fatal("Can't give back what was taken (AccountId={AccountId};ids={ids})", provider.AccountId(), lost);
}

}  // namespace meta::market::AccountSteps
