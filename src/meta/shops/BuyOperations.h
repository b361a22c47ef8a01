#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace engine {
class Logger;
}

namespace meta {

class ItemsBuyer;

// Buys items from a shop. The client updates the shop's stock and money at once; the items come with the response.
class AbstractBuyItemOperationRequest : public items::AbstractShopItemOperationRequest {
 public:
  std::vector<core::CountedUniqueId> BuyingItems;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;

 protected:
  // These return null when the purchase is refused.
  virtual std::unique_ptr<ItemsBuyer> TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                          const core::ConnectionIdPtr& sender,
                                                          const engine::Logger* logger) const = 0;
  // Has the buyer (may be null) buy.
  std::unique_ptr<ItemsBuyer> TryExecute(std::unique_ptr<ItemsBuyer> buyer, const engine::Logger* logger,
                                         bool ignoreEvents);

 private:
  std::shared_ptr<ItemsBuyer> _localResult;  // on the client, until the response comes
};

class AbstractBuyItemOperationResponse : public items::AbstractItemOperationResponse {
 public:
  core::UniqueId NpcId;
  std::vector<core::UniqueId> DeletedItemIds;  // stacks of currencies that were used up
  std::vector<items::ItemDto> ChangedItems;    // stacks of currencies that are smaller now
  items::PriceDto SpentCurrencies;
  std::vector<items::ItemDto> BoughtItems;  // in their new place
  std::vector<items::ItemsContainerDto> BoughtItemContainers;

  std::string ToString() const override;

 protected:
  void FillFrom(const AbstractBuyItemOperationRequest& request, ItemsBuyer& buyer,
                items::ItemsOperationContext& context);
  // Applies the changes to the client's items. Stops at the first failure: false, with an error in the log.
  bool Apply(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner, const engine::Logger& logger,
             const items::EquipmentDto* equipmentDto);
};

// In the shelter: the items go into the inventory.
class BuyItemOperationRequest final : public AbstractBuyItemOperationRequest {
 public:
  ENGINE_TYPE(BuyItemOperationRequest)
  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  std::unique_ptr<ItemsBuyer> TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                  const core::ConnectionIdPtr& sender,
                                                  const engine::Logger* logger) const override;
};

class BuyItemOperationResponse final : public AbstractBuyItemOperationResponse {
 public:
  ENGINE_TYPE(BuyItemOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  friend class BuyItemOperationRequest;
};

// From a trader in a raid: the items go into the equipment, or to the ground if there is no room.
class BuyItemInSessionOperationRequest final : public AbstractBuyItemOperationRequest {
 public:
  ENGINE_TYPE(BuyItemInSessionOperationRequest)
  core::UniqueId TargetContainer;  // sent, but not used

  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  std::unique_ptr<ItemsBuyer> TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                  const core::ConnectionIdPtr& sender,
                                                  const engine::Logger* logger) const override;
};

class BuyItemInSessionOperationResponse final : public AbstractBuyItemOperationResponse {
 public:
  ENGINE_TYPE(BuyItemInSessionOperationResponse)
  std::optional<items::EquipmentDto> EquipmentDto;  // only if the slots have changed
  bool HasDroppedItems = false;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  friend class BuyItemInSessionOperationRequest;
};

}  // namespace meta
