/*
 * Declares the operation that opens a trader, and the message that carries its result from the
 * authority to the client.
 */
#pragma once

#include <optional>
#include <vector>

#include "items/operations/moving/SearchContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "meta/state/ShopDto.h"

namespace meta {

// A player opens a trader on the map. The trader is a container; its commodities are generated for each player at the
// first visit.
class OpenShopContinuousOperation final : public items::SearchContinuousOperation {
 public:
  ENGINE_TYPE(OpenShopContinuousOperation)
  OpenShopContinuousOperation();
  explicit OpenShopContinuousOperation(const core::UniqueId& itemId) : OpenShopContinuousOperation() {
    ItemId = itemId;
  }

  // Goods and trader belong together: ApplyFinishConfirmation changes nothing if one of them has
  // no value.
  class FinishConfirmation final : public items::AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    std::optional<std::vector<CommodityDto>> Commodities;
    // The trader itself. Its id must match the client's trader, or the confirmation is refused.
    std::optional<items::ItemDto> ItemToInspect;
  };

 protected:
  std::optional<float> GetActionDuration(items::ItemsOperationContext& context,
                                         const core::ConnectionIdPtr& sender) override;
  bool ExecuteOneTime(items::ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                      bool isAuthority) override;
  items::ItemOperationPtr CreateFinishConfirmation(items::ItemsOperationContext& context,
                                                   const core::ConnectionIdPtr& sender) override;
  bool ApplyFinishConfirmation(items::ItemsOperationContext& context,
                               const items::AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  // Throws if there is no item to inspect yet.
  items::Item& GetTrader() const;

  // Set by ExecuteOneTime on the authority and moved out by CreateFinishConfirmation. No value
  // means nothing to apply, while an empty list clears the client's trader.
  std::optional<std::vector<CommodityDto>> _commodities;
};

}  // namespace meta
