#pragma once

#include <memory>

#include "items/operations/processing/ItemsOperationContext.h"

// Makes contexts for operations on an account between raids.
namespace meta::ItemsOperationContextFactory {

// All arguments have to outlive the context. Messages that operations send are dropped.
std::shared_ptr<items::ItemsOperationContext> Create(AccountContext& accountContext,
                                                     core::ILoadableRepositoryManager& loadableRepositoryManager,
                                                     items::ItemsOperationContext::Services services = {});

}  // namespace meta::ItemsOperationContextFactory
