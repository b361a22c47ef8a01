/*
 * Builds a context together with the helpers it refers to, in one shared allocation. The caller
 * sees only the context, but its pointer keeps the whole bundle alive.
 */
#include "meta/operations/ItemsOperationContextFactory.h"

#include <utility>

#include "core/wire/IOperationSender.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"

namespace meta::ItemsOperationContextFactory {

std::shared_ptr<items::ItemsOperationContext> Create(AccountContext& accountContext,
                                                     core::ILoadableRepositoryManager& loadableRepositoryManager,
                                                     items::ItemsOperationContext::Services services) {
  // Context must stay last: it is constructed from the two members above it, and being destroyed
  // first, it never outlives them.
  struct Parts {
    ItemsOperationContextDataProvider DataProvider;
    core::NullOperationSender OperationSender;
    items::ItemsOperationContext Context;

    Parts(AccountContext& account, core::ILoadableRepositoryManager& repositories,
          items::ItemsOperationContext::Services others)
        : DataProvider(account, repositories),
          Context(DataProvider, account.ItemsManager(), OperationSender, account.GetEventPublisher(),
                  std::move(others)) {}
  };
  const auto parts = std::make_shared<Parts>(accountContext, loadableRepositoryManager, std::move(services));
  // The aliasing constructor of shared_ptr: it points to Context but shares ownership of all the
  // parts.
  return {parts, &parts->Context};
}

}  // namespace meta::ItemsOperationContextFactory
