/*
 * Registers the fields of the item operation contracts, both for the ordinary request and for the
 * one with an admin token.
 */
#include "meta/api/ItemOperationApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ExecuteItemOperationRequest::Describe(engine::TypeBuilder<ExecuteItemOperationRequest>& t) {
  t.Field("ItemOperation", &ExecuteItemOperationRequest::ItemOperation);
}

void ExecuteItemOperationResponse::Describe(engine::TypeBuilder<ExecuteItemOperationResponse>& t) {
  t.Base<BaseHttpResponse>();
  // Null when there is no response operation, so it needs a check of its own beside ErrorInfo.
  t.Field("ItemOperation", &ExecuteItemOperationResponse::ItemOperation);
}

// AccountId is a field here because the request can concern any account;
// ExecuteItemOperationRequest names none.
void ExecuteItemOperationAsAdminRequest::Describe(engine::TypeBuilder<ExecuteItemOperationAsAdminRequest>& t) {
  t.Field("AdminToken", &ExecuteItemOperationAsAdminRequest::AdminToken);
  t.Field("AccountId", &ExecuteItemOperationAsAdminRequest::AccountId);
  t.Field("ItemOperation", &ExecuteItemOperationAsAdminRequest::ItemOperation);
}

void ExecuteItemOperationAsAdminResponse::Describe(engine::TypeBuilder<ExecuteItemOperationAsAdminResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ItemOperation", &ExecuteItemOperationAsAdminResponse::ItemOperation);
}

}  // namespace meta
