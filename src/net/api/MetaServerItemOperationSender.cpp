/*
 * Routes item operations to one of two services and feeds the answers into the operations
 * processor. Send picks the service by the operation's type and starts a coroutine with a copy.
 * The coroutine awaits the service and ends in Receive, with either the service's own answer or a
 * substitute made from the OperationId. InitializeFrom has to come first, because it sets the
 * processor and the reload callback used here.
 */
#include "net/api/MetaServerItemOperationSender.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/ValueKind.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/api/MarketApi.h"
#include "meta/market/MarketQueries.h"
#include "net/rpc/RpcConnectionId.h"

namespace net {

using meta::ErrorInfo;

namespace {

const engine::Logger kLog = engine::Logger::Get("MetaServerItemOperationSender");

// False without an error, so a market response with neither error nor result counts as refused,
// not as unavailable.
bool IsUnavailable(const std::optional<ErrorInfo>& error) {
  return error && (error->ErrorCode == ErrorInfo::Code::NetworkError ||
                   error->ErrorCode == ErrorInfo::Code::ServicesUnavailable);
}

}  // namespace

void MetaServerItemOperationSender::Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr&) {
  if (!_itemsOperationProcessor)
    throw engine::InvalidOperation("MetaServerItemOperationSender is used before initialization!");
  // Tested first, so an operation that fits both types goes to the market. The copy is needed
  // because the coroutine may go on after Send has returned, when the caller's operation may be
  // gone.
  if (const auto* marketOperation = engine::As<meta::market::AbstractMarketOperationRequest>(&operation)) {
    SendToMarket(engine::DeepCopy(*marketOperation));
  } else if (const auto* itemOperation = engine::As<items::AbstractItemOperation>(&operation)) {
    SendToMeta(engine::DeepCopy(*itemOperation));
  } else {
    kLog.Error(
        "MetaServerItemOperationSender can't send anything except AbstractItemOperations, but was called with "
        "operation "
        "of type {0}!",
        operation.GetType().Name());
  }
}

engine::Task<> MetaServerItemOperationSender::SendToMarket(
    std::shared_ptr<meta::market::AbstractMarketOperationRequest> operation) {
  meta::MarketOperationApi::Request request;
  request.Operation = operation;
  const meta::MarketOperationApi::Response response = co_await _marketServiceSender.Send(std::move(request));
  if (!response.ErrorInfo && response.Result) {
    Receive(response.Result);
  } else if (IsUnavailable(response.ErrorInfo)) {
    Receive(meta::market::MarketUnavailableResponse::Create(operation->OperationId));
    // Comes after Receive, so the processor gets its answer before the reload is asked for.
    // Queries go without a reload.
    if (!dynamic_cast<const meta::market::AbstractMarketQuery*>(operation.get())) _reloadInventory();
  } else {
    Receive(items::FailedItemOperationResponse::Create(operation->OperationId));
  }
}

engine::Task<> MetaServerItemOperationSender::SendToMeta(items::ItemOperationPtr operation) {
  meta::ExecuteItemOperationRequest request;
  request.ItemOperation = operation;
  const meta::ExecuteItemOperationResponse response = co_await _metaServiceSender.Send(std::move(request));
  // Unlike the market path, this one has no case for an unavailable service: an error with
  // whatever code, or an empty answer, becomes a refusal.
  const bool isAnswered = !response.ErrorInfo && response.ItemOperation;
  Receive(isAnswered ? response.ItemOperation : items::FailedItemOperationResponse::Create(operation->OperationId));
}

void MetaServerItemOperationSender::Receive(const items::ItemOperationPtr& answer) {
  _itemsOperationProcessor->ReceiveOperation(answer, RpcConnectionId::Empty());
}

}  // namespace net
