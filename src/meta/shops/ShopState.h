#pragma once

#include <span>

#include "engine/base/Time.h"
#include "items/filters/IItemsFilter.h"
#include "meta/account/AccountContext.h"
#include "meta/shops/ShopTemplateData.h"

namespace meta {

// Brings an account's shops up to date, all for one moment.
class ShopUpdate {
 public:
  explicit ShopUpdate(AccountContext& accountContext);

  // Whether it is unlocked and open, by its hours. A new phase brings new money, and as a rule a new offer. Gives the
  // time of the next one, the maximum for never.
  engine::UtcTime TryUpdateShop(const ShopTemplateData& shopTemplate, AccountShop& shop) const;
  static bool IsUnlocked(const items::ItemsFilterPtr& requirement, std::span<items::Item* const> accountItems);

  AccountContext& accountContext;
  const IShopTemplateDataRepository& shopTemplates;
  const AccountContext::UnlockItems accountItems;
  const engine::UtcTime now;
};

}  // namespace meta
