#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"

namespace engine {
class Logger;
}
namespace items {
class ItemsOperationContext;
}

namespace meta::market {

class TakeItemsFromAccountItemOperationResponse;

// The changes of the account's items that a deal brings.
struct AccountChanges {
  std::vector<core::UniqueId> ChangedContainerIds;
  std::vector<core::UniqueId> DeletedItemIds;
  std::vector<items::ItemWithContainerDto> ChangedItems;  // stacks that are smaller now
  std::vector<items::ItemAsResource> SpentCurrencies;

  void TakeFrom(TakeItemsFromAccountItemOperationResponse& taken);
  // Applies the changes to the client's items. False, with an error in the log, when the items aren't those of the
  // server. The client asks for its mailbox: there may be a letter about the deal.
  bool Apply(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner,
             const engine::Logger& logger) const;
};

}  // namespace meta::market
