#pragma once

#include <optional>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/utils/RevertStack.h"
#include "core/values/DataRecords.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {
class IAccount;
class Item;
}  // namespace items

namespace meta {

class ShopComponent;

// Sells items of the account to a shop, for the prices that are set on the items. The client removes the items and
// lowers the shop's money at once; the player's money comes with the response.
class SellItemOperationRequest final : public items::AbstractShopItemOperationRequest {
 public:
  ENGINE_TYPE(SellItemOperationRequest)
  std::vector<core::CountedUniqueId> SellingItems;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  // An item that was taken from the account, with the data to return it.
  struct RevertInformation {
    std::shared_ptr<items::Item> Item;
    bool IsRemoved = false;  // false: only a part of the stack
    items::ParentCache ParentCache;
    int32_t Count = 0;
    items::PriceDto Price;  // for all units
  };
  // The currencies that the account gets.
  struct Payment {
    std::vector<items::Item*> AddedItems;
    std::vector<items::Item*> ChangedItems;
    items::PriceDto EarnedCurrencies;
  };

  // False at the first item that can't be sold. Only logged if `isAuthority` is true.
  bool SellAll(items::ItemsOperationContext& context, items::IAccount& account, bool isAuthority, Payment& payment);
  bool CanSell(const core::CountedUniqueId& selling, const items::ItemsOperationContext& context,
               const items::IAccount& account, bool isAuthority);
  bool Sell(const core::CountedUniqueId& selling, items::ItemsOperationContext& context, items::IAccount& account,
            bool isAuthority, Payment& payment);
  bool TryIncreaseCurrencies(const items::PriceDto& price, items::ItemsOperationContext& context,
                             items::IAccount& account, Payment& payment);
  bool Revert(items::ItemsOperationContext& context);
  void AddChangedContainer(const core::UniqueId& id);
  void PublishContainerChanges(items::ItemsOperationContext& context);

  std::vector<RevertInformation> _revertInformationList;
  core::RevertStack _revertCurrencyChanges;
  std::vector<core::UniqueId> _changedContainerIds;
};

class SellItemOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SellItemOperationResponse)
  core::UniqueId NpcId;
  std::vector<items::ItemDto> AddedItems;    // new stacks of currencies
  std::vector<items::ItemDto> ChangedItems;  // stacks of currencies that have grown
  items::PriceDto EarnedCurrencies;

  std::string ToString() const override;
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The player has sold an item that was bought in the platform's store.
class InAppItemSoldEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InAppItemSoldEventArgs)
  InAppItemSoldEventArgs(const core::UniqueId& templateId, const core::UniqueId& trackingId)
      : TemplateId(templateId), TrackingId(trackingId) {}
  core::UniqueId TemplateId;
  core::UniqueId TrackingId;
};

}  // namespace meta
