#pragma once

#include <memory>

#include "items/operations/processing/ItemsOperationContext.h"

// Contexts for operations on an account between raids.
namespace meta::ItemsOperationContextFactory {

// Everything given has to outlive it. What operations send goes nowhere.
std::shared_ptr<items::ItemsOperationContext> Create(AccountContext& accountContext,
                                                     core::ILoadableRepositoryManager& loadableRepositoryManager,
                                                     items::ItemsOperationContext::Services services = {});

}  // namespace meta::ItemsOperationContextFactory
