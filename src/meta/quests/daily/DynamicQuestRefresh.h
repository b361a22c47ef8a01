#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "meta/quests/QuestOperations.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"

// A player can have a dynamic quest replaced before its time is over. Each price can be paid once a day: the account
// has a counter with a bit for each.
namespace meta {

class AccountContext;
class IPaymentService;

namespace DynamicQuestsSettingsExtensions {

using RefreshSettings = std::vector<DynamicQuestRefreshSettings>;

struct RefreshPrice {
  std::shared_ptr<const IPrice> Price;
  int32_t Index = 0;
  bool CanPay = false;  // or its service can't take it at the moment
};

// What the next refresh costs: the first price of the day that can be paid. Nothing when there is none to offer.
std::optional<RefreshPrice> GetPrice(const RefreshSettings& refreshSettings, AccountContext& accountContext,
                                     IPaymentService& paymentService);
// Null when there is none.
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
  // On the client, where the price has been paid as far as it can be there.
  RefreshDynamicQuestOperationRequest(const core::UniqueId& questId, int32_t priceIndex)
      : QuestId(questId), PriceIndex(priceIndex), _isPaid(true) {}

  core::UniqueId QuestId;  // the running quest's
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
  // The money that it has cost.
  std::vector<core::UniqueId> RemovedItemIds;
  std::vector<items::ItemDto> ChangedItems;
  int32_t NewDailyQuestsRefreshCounterValue = 0;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
