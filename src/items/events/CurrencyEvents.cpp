/*
 * Counts the currency an account holds and publishes events when currency is spent or earned. The
 * publishing helpers fill an event from their arguments and hand it to the given publisher; they
 * don't touch the account, so moving the currency itself is up to the caller.
 */
#include "items/events/CurrencyEvents.h"

#include <utility>

#include "core/events/EventBus.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccountStorage.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"

namespace items {

// Sums the quantities of matching stacks: with stacks of 30 and 20 of the requested type and 5 of
// another, the result is 50. No match gives 0.
int32_t CurrencyTypeUtils::GetCurrencyAmount(const IAccountStorage& account, CurrencyType currencyType) {
  int32_t amount = 0;
  for (const Item& item : ItemsEnumerable(account.GetInventory(), true)) {
    const auto* currency = item.GetComponent<CurrencyComponent>();
    // Items that aren't currency have no CurrencyComponent, so the null check has to come before
    // the type comparison.
    if (currency && currency->Type() == currencyType) amount += ItemUtils::GetQuantity(item);
  }
  return amount;
}

namespace EventPublisherUtils {

void PublishCurrencySpentEvents(core::IEventPublisher& eventPublisher, const core::UniqueId& accountId,
                                const core::UniqueId& npcId, PriceDto spentCurrencies,
                                std::optional<int32_t> playerId) {
  CurrencySpentEventArgs spent;
  spent.AccountId = accountId;
  spent.NpcId = npcId;
  // The price came in by value, so it can be moved on into the event without another copy.
  spent.SpentCurrencies = std::move(spentCurrencies);
  spent.PlayerId = playerId;
  eventPublisher.Publish(std::move(spent));
}

// Wraps the single currency in a PriceDto and forwards to the overload above, so both forms
// publish the same event.
void PublishCurrencySpentEvents(core::IEventPublisher& eventPublisher, const core::UniqueId& accountId,
                                const core::UniqueId& npcId, const ItemAsResource& spentCurrency,
                                std::optional<int32_t> playerId) {
  PublishCurrencySpentEvents(eventPublisher, accountId, npcId, PriceDto{{spentCurrency}}, playerId);
}

void PublishCurrencyEarnedEvents(core::IEventPublisher& eventPublisher, const core::UniqueId& accountId,
                                 const core::UniqueId& npcId, PriceDto earnedCurrencies) {
  CurrencyEarnedEventArgs earned;
  earned.AccountId = accountId;
  earned.NpcId = npcId;
  earned.EarnedCurrencies = std::move(earnedCurrencies);
  eventPublisher.Publish(std::move(earned));
}

}  // namespace EventPublisherUtils

void CurrencyEarnedEventArgs::Describe(engine::TypeBuilder<CurrencyEarnedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void CurrencySpentEventArgs::Describe(engine::TypeBuilder<CurrencySpentEventArgs>& t) {
  t.Base<core::GameEventArgs>().Implements<core::IPlayerIdProvider>();
}

}  // namespace items
