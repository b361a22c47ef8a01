#pragma once

#include "meta/attributes/AttributeModificationsUtils.h"

namespace meta {

class AccountContext;

// Brings the attributes of accounts up to date on the meta side.
class AttributeHostRefresher {
 public:
  explicit AttributeHostRefresher(const AttributeModificationsUtils::Repositories& repositories)
      : _repositories(repositories) {}

  void RefreshAttributeHost(AccountContext& accountContext) const;

 private:
  const AttributeModificationsUtils::Repositories _repositories;
};

}  // namespace meta
