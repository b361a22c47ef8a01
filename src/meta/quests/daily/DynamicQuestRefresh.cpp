/*
 * Lets a player pay to swap an active dynamic quest for another one. The server looks up the price
 * by its index, checks that it can be paid and the quest swapped, takes the payment, swaps the
 * quest and only then marks the price as paid in a daily counter. Its response carries the new
 * quest, the changed items and the whole counter value, which the client applies to its own state.
 * A separate request hands out the price settings.
 */
#include "meta/quests/daily/DynamicQuestRefresh.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/model/Requirement.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestManagerUtils.h"

namespace meta {

using items::CounterType;
using items::ErrorCodes;
using items::ItemOperationPtr;

// --- Prices

namespace DynamicQuestsSettingsExtensions {

// The counter is a set of bits, one for each price index: a value of 5 has bits 0 and 2 set, so
// the first and third prices are paid. Index 32 shares the bit of index 0. The index must not be
// negative, as it is used as a shift count.
static bool IsPaidToday(const AccountContext& accountContext, int32_t priceIndex) {
  const auto paidToday =
      static_cast<uint32_t>(accountContext.Account().GetCounters().GetValue(CounterType::DailyQuestsRefresh));
  return (paidToday >> (priceIndex % 32)) & 1;
}

// Uses only the first entry whose filter the account meets. A price that can be paid wins over an
// earlier one whose service is unavailable: with price 0 paid today, 1 unavailable and 2 payable,
// the result is index 2. If 2 is refused for another reason, index 1 comes back with CanPay false.
std::optional<RefreshPrice> GetPrice(const RefreshSettings& refreshSettings, AccountContext& accountContext,
                                     IPaymentService& paymentService) {
  const AccountContext::UnlockItems account = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  const auto settings = std::ranges::find_if(refreshSettings, [&](const DynamicQuestRefreshSettings& entry) {
    return items::IsMet(entry.Filter, account.Items);
  });
  if (settings == refreshSettings.end()) return std::nullopt;
  std::optional<RefreshPrice> unavailable;
  for (int32_t i = 0; i < static_cast<int32_t>(settings->Prices.size()); ++i) {
    const std::shared_ptr<const IPrice>& price = settings->Prices[static_cast<size_t>(i)];
    if (IsPaidToday(accountContext, i)) continue;
    const ErrorCodes error = paymentService.CanPay(*price);
    if (error == ErrorCodes::None) return RefreshPrice{price, i, true};
    if (error == ErrorCodes::ServiceUnavailable && !unavailable) unavailable = {price, i, false};
  }
  return unavailable;
}

// Ignores both the counter of paid prices and the balance, so callers have to check these
// themselves.
std::shared_ptr<const IPrice> GetPriceAtIndex(const RefreshSettings& refreshSettings, AccountContext& accountContext,
                                              int32_t index) {
  const AccountContext::UnlockItems account = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  for (const DynamicQuestRefreshSettings& settings : refreshSettings) {
    if (!items::IsMet(settings.Filter, account.Items)) continue;
    if (settings.Prices.empty()) return nullptr;
    if (index >= 0 && index < static_cast<int32_t>(settings.Prices.size()))
      return settings.Prices[static_cast<size_t>(index)];
  }
  return nullptr;
}

}  // namespace DynamicQuestsSettingsExtensions

// --- The settings, for the client

ItemOperationPtr GetDynamicQuestsSettingsRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr& sender) {
  const AccountContext* accountContext = context.GetAccountContext(sender);
  if (!accountContext) return Failed();
  auto response = std::make_shared<GetDynamicQuestsSettingsResponse>();
  response->OperationId = OperationId;
  response->DynamicQuestRefreshSettings =
      accountContext->GetRepositories().DynamicQuestsSettings.GetData().RefreshSettings;
  return response;
}

// --- The refresh

std::shared_ptr<const IPrice> RefreshDynamicQuestOperationRequest::GetPrice(AccountContext& accountContext) const {
  return DynamicQuestsSettingsExtensions::GetPriceAtIndex(
      accountContext.GetRepositories().DynamicQuestsSettings.GetData().RefreshSettings, accountContext, PriceIndex);
}

bool RefreshDynamicQuestOperationRequest::CanExecute(items::ItemsOperationContext& context,
                                                     const core::ConnectionIdPtr& owner) {
  if (QuestId.IsEmpty()) return false;
  // After the client's payment the account may no longer afford the price, so the check isn't
  // repeated there.
  if (_isPaid) return true;
  AccountContext* accountContext = context.GetAccountContext(owner);
  const std::shared_ptr<const IPrice> price = accountContext ? GetPrice(*accountContext) : nullptr;
  return price && context.PaymentService() && context.PaymentService()->CanPay(*price) == ErrorCodes::None;
}

// The sender is taken by value because a coroutine can outlive the caller's argument; the context
// is a reference and has to stay alive until the task is done.
engine::Task<ItemOperationPtr> RefreshDynamicQuestOperationRequest::ExecuteAuthoritativeAsync(
    items::ItemsOperationContext& context, core::ConnectionIdPtr sender) {
  static const engine::Logger kLog = engine::Logger::Get("RefreshDynamicQuestOperationRequest");
  // Makes CanExecute check the price in full here. Its success also proves that the account
  // context, the payment service and the price exist, which the code below dereferences without
  // asking.
  _isPaid = false;
  if (!CanExecute(context, sender)) {
    kLog.Error("Can execute check failed (QuestId={QuestId})", QuestId);
    co_return Failed();
  }
  AccountContext& accountContext = *context.GetAccountContext(sender);
  // Checked before the payment, so that the player doesn't pay for a refresh that fails.
  if (DynamicQuestsSettingsExtensions::IsPaidToday(accountContext, PriceIndex) ||
      !QuestManagerUtils::CanRefreshDynamicQuest(QuestId, accountContext)) {
    kLog.Error("Can't refresh dynamic quest (QuestId={QuestId})", QuestId);
    co_return Failed();
  }

  const std::shared_ptr<const IPrice> price = GetPrice(accountContext);
  engine::Task<PaymentResult> paying = PayAsync(*context.PaymentService(), QuestId, price);
  const PaymentResult payment = co_await paying;
  if (payment.Error != ErrorCodes::None) {
    kLog.Error("Can't pay for dynamic quest refresh (QuestId={QuestId}, Price={Price})", QuestId,
               price->GetType().Name());
    co_return Failed();
  }
  std::optional<QuestStateCompressed> newQuest = QuestManagerUtils::RefreshDynamicQuest(QuestId, accountContext);
  if (!newQuest) {
    kLog.Error("Can't refresh dynamic quest (QuestId={QuestId})", QuestId);
    co_return Failed();
  }
  // Reached only after a payment and a swap that both succeeded, so a failed payment doesn't use
  // up the price for the day. The bit is added to the ones already there: a value of 1 and index 2
  // give 1 | 4 = 5.
  items::AccountCounters& counters = accountContext.Account().Counters();
  const uint32_t paidToday =
      static_cast<uint32_t>(counters.GetValue(CounterType::DailyQuestsRefresh)) | uint32_t{1} << (PriceIndex % 32);
  counters.SetValue(CounterType::DailyQuestsRefresh, paidToday);
  auto response = std::make_shared<RefreshDynamicQuestOperationResponse>();
  response->OperationId = OperationId;
  response->OldQuestId = QuestId;
  response->NewQuest = std::move(*newQuest);
  response->RemovedItemIds = payment.DeletedItems;
  for (const auto& [itemId, item] : payment.ChangedItems)
    response->ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
  // Index 31 sets the sign bit, so the value can be negative; IsPaidToday casts it back to
  // unsigned before testing bits.
  response->NewDailyQuestsRefreshCounterValue = static_cast<int32_t>(paidToday);
  co_return response;
}

// Applies the answer in three steps, quest, counter and items. The result tells only whether the
// items could be changed; by then the quest and the counter are updated already.
bool RefreshDynamicQuestOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                          const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("RefreshDynamicQuestOperationResponse");
  AccountContext* accountContext = context.GetAccountContext(owner);
  if (!accountContext) {
    kLog.Error("Can't get account context");
    return false;
  }
  std::vector<QuestStateCompressed>& quests = accountContext->GetAccountQuests().ActiveQuests;
  const auto old = std::ranges::find(quests, OldQuestId, &QuestStateCompressed::Id);
  // The new quest takes the old one's place in the list. If the old one is missing, the new one is
  // appended and the remaining steps still run.
  if (old != quests.end()) {
    *old = NewQuest;
  } else {
    quests.push_back(NewQuest);
    kLog.Warn("Can't find old quest to replace on the client (OldQuestId={OldQuestId};NewQuestId={NewQuest})",
              OldQuestId, NewQuest.Id);
  }
  // Sets the server's whole value instead of adding a bit, so a client whose counter differs
  // catches up.
  accountContext->Account().Counters().SetValue(CounterType::DailyQuestsRefresh, NewDailyQuestsRefreshCounterValue);
  if (items::ItemsContainerUtils::ModifyItemsInStorage(RemovedItemIds, ChangedItems, context.ItemsManager(),
                                                       accountContext->Account(), &context.EventPublisher(), kLog))
    return true;
  kLog.Warn("Can't apply items change");
  return false;
}

// --- Descriptions

void GetDynamicQuestsSettingsRequest::Describe(engine::TypeBuilder<GetDynamicQuestsSettingsRequest>& t) {
  t.TypeId("GetDynamicQuestsSettingsRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
}

void GetDynamicQuestsSettingsResponse::Describe(engine::TypeBuilder<GetDynamicQuestsSettingsResponse>& t) {
  t.TypeId("GetDynamicQuestsSettingsResponse").Base<AbstractItemOperationResponse>();
  t.Field("DynamicQuestRefreshSettings", &GetDynamicQuestsSettingsResponse::DynamicQuestRefreshSettings);
}

void RefreshDynamicQuestOperationRequest::Describe(engine::TypeBuilder<RefreshDynamicQuestOperationRequest>& t) {
  t.TypeId("RefreshDynamicQuestOperationRequest")
      .Base<AbstractItemOperation>()
      .Implements<items::IExecuteAuthoritativeAsync>()
      .Mark(core::kSentByClients);
  // Only the quest and the index are described; _isPaid is left out, as it matters to the client
  // alone.
  t.Field("QuestId", &RefreshDynamicQuestOperationRequest::QuestId);
  t.Field("PriceIndex", &RefreshDynamicQuestOperationRequest::PriceIndex);
}

void RefreshDynamicQuestOperationResponse::Describe(engine::TypeBuilder<RefreshDynamicQuestOperationResponse>& t) {
  t.TypeId("RefreshDynamicQuestOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("OldQuestId", &RefreshDynamicQuestOperationResponse::OldQuestId);
  t.Field("NewQuest", &RefreshDynamicQuestOperationResponse::NewQuest);
  t.Field("RemovedItemIds", &RefreshDynamicQuestOperationResponse::RemovedItemIds);
  t.Field("ChangedItems", &RefreshDynamicQuestOperationResponse::ChangedItems);
  t.Field("NewDailyQuestsRefreshCounterValue",
          &RefreshDynamicQuestOperationResponse::NewDailyQuestsRefreshCounterValue);
}

}  // namespace meta
