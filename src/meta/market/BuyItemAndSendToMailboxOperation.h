#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/mailbox/Mailbox.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace engine {
class Logger;
}
namespace meta {
class ItemsBuyer;
}

namespace meta::market {

// Buys goods of a merchant on the market: they come by letter. The shop's stock and money change at once on the client.
class BuyItemAndSendToMailboxOperationRequest final : public items::AbstractShopItemOperationRequest {
 public:
  ENGINE_TYPE(BuyItemAndSendToMailboxOperationRequest)
  std::vector<core::CountedUniqueId> BuyingItems;
  core::UniqueId LotId;  // the offer on the market, by which the client finds the letter

  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  std::shared_ptr<ItemsBuyer> _localResult;  // on the client, until the response comes
};

class BuyItemAndSendToMailboxOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BuyItemAndSendToMailboxOperationResponse)
  core::UniqueId NpcId;
  std::vector<core::UniqueId> DeletedItemIds;  // stacks of currencies that were used up
  std::vector<items::ItemDto> ChangedItems;    // stacks of currencies that are smaller now
  items::PriceDto SpentCurrencies;
  std::optional<items::MailboxDto> MailboxDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta::market
