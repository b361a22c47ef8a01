/*
 * Asks the player's repair scheduler for the price of a full repair, and returns it as text
 * together with whether the account can pay it.
 */
#include "ui/screens/FullRepairOffer.h"

#include "battle/client/localization/CurrencyTexts.h"
#include "items/damage/RepairScheduler.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace ui {

std::optional<FullRepairOffer> GetFullRepairOffer(const items::ItemsOperationContext::IDataProvider& dataProvider) {
  const core::ConnectionIdPtr player = dataProvider.GetLocalConnectionIdHackReplaceWithAccountContext();
  const items::RepairScheduler* scheduler = dataProvider.GetPlayerRepairScheduler(player);
  std::optional<items::PriceDto> price;
  if (scheduler) price = scheduler->EstimateRepairStrategy({items::RepairStrategyType::FullRepair});
  // Empty if the player has no scheduler as well as if the scheduler gives no estimate.
  if (!price) return {};
  const meta::AccountContext* accountContext = dataProvider.GetAccountContext(player);
  // Without an account context there is no balance to check, and the offer counts as payable.
  return FullRepairOffer{.Price = battle::CurrencyTypeUtils::GetAsString(*price),
                         .CanPay = !accountContext || accountContext->Account().CanDecreaseCurrencies(*price)};
}

}  // namespace ui
