/*
 * Connects the wire layer to the item operation processor. Subscribe registers one shared handler
 * for the item operation types in the type registry, and that handler casts what arrives and
 * passes it on. Unsubscribe, which the destructor also calls, takes back just those registrations.
 */
#include "items/operations/processing/ItemsOperationReceiver.h"

#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "engine/types/TypeRegistry.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace items {

namespace {

const engine::Logger kHandlerLog = engine::Logger::Get("ItemOperationHandler");

}  // namespace

void ItemsOperationReceiver::Subscribe() {
  _typesWithRegisteredHandlers = engine::TypeRegistry::Shared().DerivedFrom(AbstractItemOperation::StaticType());
  for (const engine::TypeInfo* type : _typesWithRegisteredHandlers)
    _operationProcessor.RegisterOperationHandler(*type, _operationHandler);
}

// Goes by the list that Subscribe stored, not by a new query of the registry, and clears it, so a
// second call does nothing.
void ItemsOperationReceiver::Unsubscribe() {
  for (const engine::TypeInfo* type : _typesWithRegisteredHandlers)
    _operationProcessor.UnregisterOperationHandler(*type, _operationHandler);
  _typesWithRegisteredHandlers.clear();
}

void ItemsOperationReceiver::ItemOperationHandler::Handle(const core::OperationPtr& operation,
                                                          const core::ConnectionIdPtr& sender) {
  if (const auto itemOperation = engine::As<AbstractItemOperation>(operation)) {
    _itemsOperationProcessor.ReceiveOperation(itemOperation, sender);
  } else {
    kHandlerLog.Error("Can't handle operation typeof {Type}. Please check subscription list",
                      operation ? operation->GetType().Name() : "null");
  }
}

}  // namespace items
