/*
 * Gives the base classes of operations their fixed behaviour, mostly by throwing where a step
 * makes no sense for that kind of operation. Such a throw means a wrong call by the program,
 * unlike a refusal, which is returned as a response. The concurrency check reads the marks that
 * operations add in their descriptions.
 */
#include "items/operations/processing/ItemOperationBases.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

void AbstractServerOnlyItemOperation::Describe(engine::TypeBuilder<AbstractServerOnlyItemOperation>& t) {
  t.Base<AbstractItemOperation>();
}

bool AbstractServerOnlyItemOperation::ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::NotImplemented();
}

bool AbstractServerOnlyItemOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::NotImplemented();
}

void AbstractServerStartedItemOperation::Describe(engine::TypeBuilder<AbstractServerStartedItemOperation>& t) {
  t.Base<AbstractItemOperation>();
}

bool AbstractServerStartedItemOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("This operation must be executed only from server");
}

void AbstractShopItemOperationRequest::Describe(engine::TypeBuilder<AbstractShopItemOperationRequest>& t) {
  t.Base<AbstractItemOperation>().Mark(kUsedOnPlayers);  // traders can be characters
  t.Field("ShopId", &AbstractShopItemOperationRequest::ShopId).Key(2);
  t.Field("NpcId", &AbstractShopItemOperationRequest::NpcId).Key(3);
}

void AbstractCheatOperation::Describe(engine::TypeBuilder<AbstractCheatOperation>& t) {
  t.Base<AbstractItemOperation>();
}

// Has a return type so that an override of ExecuteAuthoritative can end with a return of this
// call, although no value ever comes back.
ItemOperationPtr IExecuteAuthoritativeAsync::ExecuteAuthoritativeNotImplemented() {
  throw engine::NotImplemented("Use ExecuteAuthoritativeAsync instead");
}

// Works in one direction: it reads only the marks of operationType. If A lists B, then (A, B)
// gives true, but (B, A) does so only if B lists A too.
bool IsConcurrentFor(const engine::TypeInfo& operationType, const engine::TypeInfo& otherOperationType) {
  const auto types = operationType.MarkTypes(kConcurrentItemOperationMark);
  // Compares the addresses of the type descriptions, so a class derived from a listed one doesn't
  // match.
  return std::ranges::find(types, &otherOperationType) != types.end();
}

}  // namespace items
