#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"

// Changes of items between raids: the meta side is the authority.
namespace meta {

struct ExecuteItemOperationRequest
    : AbstractHttpRequest<struct ExecuteItemOperationResponse, Routes::Meta::kExecuteItemOperation> {
  ENGINE_TYPE(ExecuteItemOperationRequest)
  items::ItemOperationPtr ItemOperation;
};
struct ExecuteItemOperationResponse : AbstractHttpResponse<ExecuteItemOperationRequest> {
  ENGINE_TYPE(ExecuteItemOperationResponse)
  items::ItemOperationPtr ItemOperation;  // the response operation; null when there is none
};

// On any account, for those who hold the admin token. Nothing in this program sends it.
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
