#pragma once

#include <memory>

#include "items/operations/processing/ItemsOperationContext.h"

// Makes contexts for the operations of the players' market. There are no items and accounts in them: operations reach
// these only through the market provider, and everything else throws.
namespace meta::market::ItemsOperationContextFactory {

// The provider has to outlive the context.
std::shared_ptr<items::ItemsOperationContext> Create(IMarketProvider& marketProvider);

}  // namespace meta::market::ItemsOperationContextFactory
