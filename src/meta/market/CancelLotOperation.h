#pragma once

#include <cstdint>
#include <string>

#include "meta/market/MarketOperations.h"

namespace meta::market {

// Withdraws one's own lot. It stays on sale until the goods go back by letter.
class CancelLotItemOperationRequest final : public AbstractMarketOperationRequest {
 public:
  ENGINE_TYPE(CancelLotItemOperationRequest)
  core::UniqueId LotId;

  std::string ToString() const override;
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class CancelLotItemOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(CancelLotItemOperationResponse)
  enum class Statuses : int32_t { Success = 0, AlreadyBought = 1 };  // AlreadyBought: there is no such lot any more

  Statuses Status = Statuses::Success;

  // Publishes LotAlreadyBoughtEventArgs if the lot is gone.
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};
void Describe(engine::TypeBuilder<CancelLotItemOperationResponse::Statuses>& t);

}  // namespace meta::market
