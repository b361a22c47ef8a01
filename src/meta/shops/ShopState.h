#pragma once

#include <span>

#include "engine/base/Time.h"
#include "items/model/IItemsFilter.h"
#include "meta/account/AccountContext.h"
#include "meta/shops/ShopTemplateData.h"

namespace meta {

// Updates the shops of an account, all for the same time.
class ShopUpdate {
 public:
  explicit ShopUpdate(AccountContext& accountContext);

  // Updates the shop's status by its requirement and its hours. When the status changes, the shop gets new money and
  // usually new commodities. Returns the time of the next change; the maximum: never.
  engine::UtcTime TryUpdateShop(const ShopTemplateData& shopTemplate, AccountShop& shop) const;
  static bool IsUnlocked(const items::ItemsFilterPtr& requirement, std::span<items::Item* const> accountItems);

  AccountContext& accountContext;
  const IShopTemplateDataRepository& shopTemplates;
  const AccountContext::UnlockItems accountItems;
  const engine::UtcTime now;
};

}  // namespace meta
