/*
 * Lets a player buy Count units of the lot LotId. The request changes nothing while it runs
 * locally; the deal is made in ExecuteAuthoritativeAsync, and the response then brings back a
 * Status together with the AccountChanges it inherits, for its own ExecuteLocally to work with.
 */
#pragma once

#include <cstdint>
#include <string>

#include "meta/market/AccountChanges.h"
#include "meta/market/MarketOperations.h"

namespace meta::market {

// Buys units of another player's lot. They come by letter.
class BuyLotItemOperationRequest final : public AbstractMarketOperationRequest {
 public:
  ENGINE_TYPE(BuyLotItemOperationRequest)
  core::UniqueId LotId;
  int32_t Count = 0;

  std::string ToString() const override;
  // Returning true accepts the request without touching local items, so the revert below has
  // nothing to put back either.
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class BuyLotItemOperationResponse final : public items::AbstractItemOperationResponse, public AccountChanges {
 public:
  ENGINE_TYPE(BuyLotItemOperationResponse)
  // AlreadyBought: the lot is gone, or has fewer units.
  enum class Statuses : int32_t { Success = 0, AlreadyBought = 1, IncorrectRequest = 2, UnknownError = 3 };

  // Starts as Success, so a failing path has to set it explicitly.
  Statuses Status = Statuses::Success;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};
void Describe(engine::TypeBuilder<BuyLotItemOperationResponse::Statuses>& t);

}  // namespace meta::market
