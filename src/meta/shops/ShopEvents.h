#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"

namespace meta {

// The account has bought items, from a shop or from a trader in a raid.
class ItemsBoughtEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemsBoughtEventArgs)
  ItemsBoughtEventArgs(const core::UniqueId& accountId, std::vector<core::UniqueId> boughtItemIds)
      : AccountId(accountId), BoughtItemIds(std::move(boughtItemIds)) {}
  core::UniqueId AccountId;
  std::vector<core::UniqueId> BoughtItemIds;
};

// The client's shops may have changed: the client requests them again.
class RequestUpdateShopsEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestUpdateShopsEventArgs)
};

}  // namespace meta
