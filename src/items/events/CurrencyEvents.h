/*
 * Declares the events for currency that an account earns or spends, with helpers to publish them
 * and to count what the account has. Both events carry the account, the other character and the
 * price, but the spending event can also name a player and so implements IPlayerIdProvider.
 */
#pragma once

#include <cstdint>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/components/EconomicComponents.h"

namespace core {
class IEventPublisher;
}

namespace items {

class IAccountStorage;

class CurrencyEarnedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CurrencyEarnedEventArgs)
  core::UniqueId AccountId;
  core::UniqueId NpcId;  // the character who paid
  PriceDto EarnedCurrencies;
};

class CurrencySpentEventArgs : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(CurrencySpentEventArgs)
  core::UniqueId AccountId;
  core::UniqueId NpcId;  // the character who was paid
  PriceDto SpentCurrencies;
  // Stays empty when the publisher names no player.
  std::optional<int32_t> PlayerId;

  // The interface needs a plain number, so an event without a player reports -1; code that reads
  // it must not take -1 for a real id.
  int32_t GetPlayerId() const override { return PlayerId.value_or(-1); }
};

namespace CurrencyTypeUtils {

// The amount of that currency in the account's inventory, at any depth.
int32_t GetCurrencyAmount(const IAccountStorage& account, CurrencyType currencyType);

}  // namespace CurrencyTypeUtils

namespace EventPublisherUtils {

// Leaving out `playerId` publishes an event whose GetPlayerId gives -1.
void PublishCurrencySpentEvents(core::IEventPublisher& eventPublisher, const core::UniqueId& accountId,
                                const core::UniqueId& npcId, PriceDto spentCurrencies,
                                std::optional<int32_t> playerId = {});
void PublishCurrencySpentEvents(core::IEventPublisher& eventPublisher, const core::UniqueId& accountId,
                                const core::UniqueId& npcId, const ItemAsResource& spentCurrency,
                                std::optional<int32_t> playerId = {});
// Takes no player id, as the earned event has no field for one.
void PublishCurrencyEarnedEvents(core::IEventPublisher& eventPublisher, const core::UniqueId& accountId,
                                 const core::UniqueId& npcId, PriceDto earnedCurrencies);

}  // namespace EventPublisherUtils
}  // namespace items
