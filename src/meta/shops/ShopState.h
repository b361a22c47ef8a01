#pragma once

#include "engine/base/Time.h"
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

  AccountContext& accountContext;
  const IShopTemplateDataRepository& shopTemplates;
  const AccountContext::UnlockItems accountItems;
  const engine::UtcTime now;
};

}  // namespace meta
