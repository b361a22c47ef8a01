#pragma once

#include <string>
#include <string_view>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "meta/api/HttpContracts.h"

// Requests for changes of items between raids, which the meta server carries out.
namespace meta {

namespace Routes::Auth {
inline constexpr std::string_view kExecuteItemOperationAsAdmin = "auth/execute-item-as-admin";
}  // namespace Routes::Auth

namespace Routes::Meta {
inline constexpr std::string_view kExecuteItemOperation = "item-operation/execute-item-operation";
}  // namespace Routes::Meta

struct ExecuteItemOperationRequest
    : AbstractHttpRequest<struct ExecuteItemOperationResponse, Routes::Meta::kExecuteItemOperation> {
  ENGINE_TYPE(ExecuteItemOperationRequest)
  items::ItemOperationPtr ItemOperation;
};
struct ExecuteItemOperationResponse : AbstractHttpResponse<ExecuteItemOperationRequest> {
  ENGINE_TYPE(ExecuteItemOperationResponse)
  items::ItemOperationPtr ItemOperation;  // the response operation, or null
};

// Changes the items of any account. Needs the admin token. This program never sends the request.
struct ExecuteItemOperationAsAdminRequest
    : AbstractHttpRequest<struct ExecuteItemOperationAsAdminResponse, Routes::Auth::kExecuteItemOperationAsAdmin> {
  ENGINE_TYPE(ExecuteItemOperationAsAdminRequest)
  std::string AdminToken;
  core::UniqueId AccountId;
  items::ItemOperationPtr ItemOperation;
};
struct ExecuteItemOperationAsAdminResponse : AbstractHttpResponse<ExecuteItemOperationAsAdminRequest> {
  ENGINE_TYPE(ExecuteItemOperationAsAdminResponse)
  items::ItemOperationPtr ItemOperation;
};

}  // namespace meta
