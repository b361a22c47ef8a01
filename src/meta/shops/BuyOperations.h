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

// Buys from a shop. The client shows at once what the shop has left and earned; the items come with the answer.
class AbstractBuyItemOperationRequest : public items::AbstractShopItemOperationRequest {
 public:
  std::vector<core::CountedUniqueId> BuyingItems;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;

 protected:
  // These are null when it is refused.
  virtual std::unique_ptr<ItemsBuyer> TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                          const core::ConnectionIdPtr& sender,
                                                          const engine::Logger* logger) const = 0;
  std::unique_ptr<ItemsBuyer> TryExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& sender,
                                         const engine::Logger* logger, bool ignoreEvents);

 private:
  std::shared_ptr<ItemsBuyer> _localResult;  // on the client, until the answer comes
};

class AbstractBuyItemOperationResponse : public items::AbstractItemOperationResponse {
 public:
  core::UniqueId NpcId;
  std::vector<core::UniqueId> DeletedItemIds;  // stacks of money that were used up...
  std::vector<items::ItemDto> ChangedItems;    // ...and those of which something is left
  items::PriceDto SpentCurrencies;
  std::vector<items::ItemDto> BoughtItems;  // as they lie now
  std::vector<items::ItemsContainerDto> BoughtItemContainers;

  std::string ToString() const override;

 protected:
  void FillFrom(const AbstractBuyItemOperationRequest& request, ItemsBuyer& buyer,
                items::ItemsOperationContext& context);
  // Does the same to the client's items. False, with an Error in the log, at the first that can't be done.
  bool Apply(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner, const engine::Logger& logger,
             const items::EquipmentDto* equipmentDto);
};

// In the shelter, into the inventory.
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

// From a trader in a raid, into the equipment. What has no room there falls to the ground.
class BuyItemInSessionOperationRequest final : public AbstractBuyItemOperationRequest {
 public:
  ENGINE_TYPE(BuyItemInSessionOperationRequest)
  core::UniqueId TargetContainer;  // is sent, but means nothing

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
  std::optional<items::EquipmentDto> EquipmentDto;  // when something went into a slot
  bool HasDroppedItems = false;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  friend class BuyItemInSessionOperationRequest;
};

}  // namespace meta
