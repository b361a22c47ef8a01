#pragma once

#include "core/wire/IOperationSender.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/ServiceSenders.h"

namespace items {
class AbstractItemOperation;
class IItemsOperationProcessor;
}  // namespace items
namespace meta {
class AbstractMarketOperationRequest;
}

namespace net {

// Between raids the meta side is the authority for items: carries the operations of a client's processor to it, those
// of the player market to the market, and the answers back. Every operation gets one: a refusal when nobody answers.
class MetaServerItemOperationSender final : public core::IOperationSender, public engine::TaskOwner {
 public:
  MetaServerItemOperationSender(meta::IMetaServiceSender& metaServiceSender,
                                meta::IMarketServiceSender& marketServiceSender)
      : _metaServiceSender(metaServiceSender), _marketServiceSender(marketServiceSender) {}
  ~MetaServerItemOperationSender() { EndTasks(); }

  // Before the first operation: who gets the answers.
  void InitializeFrom(items::IItemsOperationProcessor& itemsOperationProcessor) {
    _itemsOperationProcessor = &itemsOperationProcessor;
  }

  // Takes a copy. There is only one receiver.
  void Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr& receiver) override;

 private:
  engine::Task<> SendToMarket(std::shared_ptr<meta::AbstractMarketOperationRequest> operation);
  engine::Task<> SendToMeta(std::shared_ptr<items::AbstractItemOperation> operation);
  void Receive(const std::shared_ptr<items::AbstractItemOperation>& answer);

  meta::IMetaServiceSender& _metaServiceSender;
  meta::IMarketServiceSender& _marketServiceSender;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
};

}  // namespace net
