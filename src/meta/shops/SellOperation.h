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

// Sells the account's items to a shop, for the prices that stand on them. The client shows at once that they are gone
// and what the shop has left; the money comes with the answer.
class SellItemOperationRequest final : public items::AbstractShopItemOperationRequest {
 public:
  ENGINE_TYPE(SellItemOperationRequest)
  std::vector<core::CountedUniqueId> SellingItems;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  // What was taken from the account.
  struct RevertInformation {
    std::shared_ptr<items::Item> Item;
    bool IsRemoved = false;  // or only a part of the stack
    items::ParentCache ParentCache;
    int32_t Count = 0;
    items::PriceDto Price;  // of all
  };
  // The money that the account gets.
  struct Payment {
    std::vector<items::Item*> AddedItems;
    std::vector<items::Item*> ChangedItems;
    items::PriceDto EarnedCurrencies;
  };

  // False at the first that can't be sold. Only an authority logs why.
  bool SellAll(items::ItemsOperationContext& context, items::IAccount& account, bool isAuthority, Payment& payment);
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
  std::vector<items::ItemDto> AddedItems;    // new stacks of money...
  std::vector<items::ItemDto> ChangedItems;  // ...and those that have grown
  items::PriceDto EarnedCurrencies;

  std::string ToString() const override;
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// A purchase of the store was sold to a shop.
class InAppItemSoldEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InAppItemSoldEventArgs)
  InAppItemSoldEventArgs(const core::UniqueId& templateId, const core::UniqueId& trackingId)
      : TemplateId(templateId), TrackingId(trackingId) {}
  core::UniqueId TemplateId;
  core::UniqueId TrackingId;
};

}  // namespace meta
