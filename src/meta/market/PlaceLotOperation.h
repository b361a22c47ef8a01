#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/data/PriceDto.h"
#include "meta/market/AccountChanges.h"
#include "meta/market/MarketDtos.h"
#include "meta/market/MarketOperations.h"

namespace meta::market {

// Puts things of the account on sale, all as one lot. The market takes them, and a fee.
class PlaceLotItemOperationRequest final : public AbstractMarketOperationRequest {
 public:
  ENGINE_TYPE(PlaceLotItemOperationRequest)
  std::vector<core::UniqueId> ItemIds;
  std::vector<int32_t> ItemCounts;  // the units of each item
  items::PriceDto PricePerItem;     // for one unit

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class PlaceLotItemOperationResponse final : public items::AbstractItemOperationResponse, public AccountChanges {
 public:
  ENGINE_TYPE(PlaceLotItemOperationResponse)
  enum class Statuses : int32_t { Success = 0, IncorrectRequest = 1, UnknownError = 2, Restricted = 3 };

  std::optional<MarketLotDto> CreatedLot;  // only on success
  Statuses Status = Statuses::Success;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};
void Describe(engine::TypeBuilder<PlaceLotItemOperationResponse::Statuses>& t);

}  // namespace meta::market
