#pragma once

#include <vector>

#include "core/wire/IOperationHandler.h"

namespace core {
class OperationProcessor;
}
namespace engine {
class TypeInfo;
}

namespace items {

class IItemsOperationProcessor;

// Passes item operations from a battle connection to their processor, on client and server. Both arguments have to
// outlive the receiver.
class ItemsOperationReceiver {
 public:
  ItemsOperationReceiver(core::OperationProcessor& operationProcessor,
                         IItemsOperationProcessor& itemsOperationProcessor)
      : _operationProcessor(operationProcessor), _operationHandler(itemsOperationProcessor) {}
  ItemsOperationReceiver(const ItemsOperationReceiver&) = delete;
  ItemsOperationReceiver& operator=(const ItemsOperationReceiver&) = delete;
  ~ItemsOperationReceiver() { Unsubscribe(); }

  // Subscribes to every registered class of item operations.
  void Subscribe();
  void Unsubscribe();

 private:
  class ItemOperationHandler final : public core::IOperationHandler {
   public:
    explicit ItemOperationHandler(IItemsOperationProcessor& itemsOperationProcessor)
        : _itemsOperationProcessor(itemsOperationProcessor) {}
    void Handle(const core::OperationPtr& operation, const core::ConnectionIdPtr& sender) override;

   private:
    IItemsOperationProcessor& _itemsOperationProcessor;
  };

  core::OperationProcessor& _operationProcessor;
  ItemOperationHandler _operationHandler;
  std::vector<const engine::TypeInfo*> _typesWithRegisteredHandlers;
};

}  // namespace items
