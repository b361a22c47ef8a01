#pragma once

#include "meta/attributes/AttributeModificationsUtils.h"

namespace meta {

class AccountContext;

// Updates the attributes of accounts on the meta server.
class AttributeHostRefresher {
 public:
  explicit AttributeHostRefresher(const AttributeModificationsUtils::Repositories& repositories)
      : _repositories(repositories) {}

  void RefreshAttributeHost(AccountContext& accountContext) const;

 private:
  const AttributeModificationsUtils::Repositories _repositories;
};

}  // namespace meta
