#pragma once

#include <memory>
#include <optional>

#include "items/mailbox/Mailbox.h"
#include "meta/shops/BuyOperations.h"

namespace meta::market {

// Buys goods of a merchant on the market: they come by letter.
class BuyItemAndSendToMailboxOperationRequest final : public AbstractBuyItemOperationRequest {
 public:
  ENGINE_TYPE(BuyItemAndSendToMailboxOperationRequest)
  core::UniqueId LotId;  // the offer on the market, by which the client finds the letter

  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  std::unique_ptr<ItemsBuyer> TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                  const core::ConnectionIdPtr& sender,
                                                  const engine::Logger* logger) const override;
};

class BuyItemAndSendToMailboxOperationResponse final : public AbstractBuyItemOperationResponse {
 public:
  ENGINE_TYPE(BuyItemAndSendToMailboxOperationResponse)
  std::optional<items::MailboxDto> MailboxDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  friend class BuyItemAndSendToMailboxOperationRequest;
};

}  // namespace meta::market
