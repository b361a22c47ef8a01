#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "meta/quests/QuestOperations.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"

// A player can pay for another dynamic quest before the time is over. Each price can be paid once a day: a counter of
// the account has a bit for each price.
namespace meta {

class AccountContext;
class IPaymentService;

namespace DynamicQuestsSettingsExtensions {

using RefreshSettings = std::vector<DynamicQuestRefreshSettings>;

struct RefreshPrice {
  std::shared_ptr<const IPrice> Price;
  int32_t Index = 0;
  bool CanPay = false;  // false also if the payment service isn't ready
};

// The price of the next refresh: the first one that wasn't paid today and can be paid. Nothing when there is none.
std::optional<RefreshPrice> GetPrice(const RefreshSettings& refreshSettings, AccountContext& accountContext,
                                     IPaymentService& paymentService);
// Null for an unknown index.
std::shared_ptr<const IPrice> GetPriceAtIndex(const RefreshSettings& refreshSettings, AccountContext& accountContext,
                                              int32_t index);

}  // namespace DynamicQuestsSettingsExtensions

class GetDynamicQuestsSettingsRequest final : public QuestOperationRequest {
 public:
  ENGINE_TYPE(GetDynamicQuestsSettingsRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class GetDynamicQuestsSettingsResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(GetDynamicQuestsSettingsResponse)
  std::vector<meta::DynamicQuestRefreshSettings> DynamicQuestRefreshSettings;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

class RefreshDynamicQuestOperationRequest final : public QuestOperationRequest,
                                                  public items::IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(RefreshDynamicQuestOperationRequest)
  RefreshDynamicQuestOperationRequest() = default;
  // For the client, after the payment there.
  RefreshDynamicQuestOperationRequest(const core::UniqueId& questId, int32_t priceIndex)
      : QuestId(questId), PriceIndex(priceIndex), _isPaid(true) {}

  core::UniqueId QuestId;  // the active quest
  int32_t PriceIndex = 0;

  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override {
    return CanExecute(context, owner);
  }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;

 private:
  std::shared_ptr<const IPrice> GetPrice(AccountContext& accountContext) const;

  bool _isPaid = false;
};

class RefreshDynamicQuestOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(RefreshDynamicQuestOperationResponse)
  core::UniqueId OldQuestId;
  QuestStateCompressed NewQuest;
  // The currencies that were paid.
  std::vector<core::UniqueId> RemovedItemIds;
  std::vector<items::ItemDto> ChangedItems;
  int32_t NewDailyQuestsRefreshCounterValue = 0;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
