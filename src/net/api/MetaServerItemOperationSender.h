#pragma once

#include "core/wire/IOperationSender.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/ServiceSenders.h"

namespace items {
class AbstractItemOperation;
class IItemsOperationProcessor;
}  // namespace items
namespace meta::market {
class AbstractMarketOperationRequest;
}

namespace net {

// Between raids the meta server is the authority for items: sends item operations from a client's processor to the meta
// server, or to the player market, and passes the responses back. An operation without response is refused.
class MetaServerItemOperationSender final : public core::IOperationSender, public engine::TaskOwner {
 public:
  MetaServerItemOperationSender(meta::IMetaServiceSender& metaServiceSender,
                                meta::IMarketServiceSender& marketServiceSender)
      : _metaServiceSender(metaServiceSender), _marketServiceSender(marketServiceSender) {}
  ~MetaServerItemOperationSender() { EndTasks(); }

  // Call it before the first operation: sets the processor that gets the responses.
  void InitializeFrom(items::IItemsOperationProcessor& itemsOperationProcessor) {
    _itemsOperationProcessor = &itemsOperationProcessor;
  }

  // Copies the operation. Ignores `receiver`, because there is only one.
  void Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr& receiver) override;

 private:
  engine::Task<> SendToMarket(std::shared_ptr<meta::market::AbstractMarketOperationRequest> operation);
  engine::Task<> SendToMeta(std::shared_ptr<items::AbstractItemOperation> operation);
  void Receive(const std::shared_ptr<items::AbstractItemOperation>& answer);

  meta::IMetaServiceSender& _metaServiceSender;
  meta::IMarketServiceSender& _marketServiceSender;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
};

}  // namespace net
