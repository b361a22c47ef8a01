#pragma once

#include <functional>
#include <memory>
#include <utility>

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

  // Call it before the first operation. The processor gets the responses. `reloadInventory` is called when the market
  // doesn't answer: it may have taken goods or money all the same.
  void InitializeFrom(items::IItemsOperationProcessor& itemsOperationProcessor, std::function<void()> reloadInventory) {
    _itemsOperationProcessor = &itemsOperationProcessor;
    _reloadInventory = std::move(reloadInventory);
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
  std::function<void()> _reloadInventory;
};

}  // namespace net
