/*
 * Registers the market's lot states, lots and traders with the engine's type system under fixed
 * names, and builds new lots. A lot starts in Create, which fills in a fresh record and hands it
 * back by value; storing it and moving it to later states is up to the caller. Lots and traders
 * are tied by id: a lot's TraderId holds the account id that is also the trader's Id.
 */
#include "meta/account/MarketTables.h"

#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"

namespace meta::market {

void Describe(engine::TypeBuilder<MarketLotState>& t) {
  t.Value("ReadyToBuy", MarketLotState::ReadyToBuy)
      .Value("Buying", MarketLotState::Buying)
      .Value("Pending", MarketLotState::Pending)
      .Value("CancelRequested", MarketLotState::CancelRequested)
      .Value("ReturningInProcess", MarketLotState::ReturningInProcess);
}

void MarketLotTable::Describe(engine::TypeBuilder<MarketLotTable>& t) {
  t.Field("Id", &MarketLotTable::Id);
  t.Field("ItemTemplateId", &MarketLotTable::ItemTemplateId);
  t.Field("CreatedAtUtc", &MarketLotTable::CreatedAtUtc);
  t.Field("CanceledAtUtc", &MarketLotTable::CanceledAtUtc);
  t.Field("State", &MarketLotTable::State);
  t.Field("NormalizedPrice", &MarketLotTable::NormalizedPrice);
  t.Field("TraderId", &MarketLotTable::TraderId);
  t.Field("Count", &MarketLotTable::Count);
  t.Field("LotItemJson", &MarketLotTable::LotItemJson);
  t.Field("PricePerItemJson", &MarketLotTable::PricePerItemJson);
}

MarketLotTable MarketLotTable::Create(const core::UniqueId& itemTemplateId, int32_t count,
                                      const core::UniqueId& traderId, uint64_t normalizedPrice,
                                      std::string pricePerItemJson, std::string lotItemJson) {
  // CanceledAtUtc isn't set here, so a new lot has no cancel time.
  MarketLotTable lot;
  lot.Id = core::UniqueId::New();
  lot.ItemTemplateId = itemTemplateId;
  lot.CreatedAtUtc = core::DateTimeUtils::UtcNow();
  // Replaces the member's default of ReadyToBuy. IsOffered() is false for Pending, so others can't
  // buy the lot until its state changes.
  lot.State = MarketLotState::Pending;
  lot.NormalizedPrice = normalizedPrice;
  lot.TraderId = traderId;
  lot.Count = count;
  lot.LotItemJson = std::move(lotItemJson);
  lot.PricePerItemJson = std::move(pricePerItemJson);
  return lot;
}

// Lots is left out on purpose of the record's description: it is filled by queries and isn't part
// of the stored trader.
void MarketTraderTable::Describe(engine::TypeBuilder<MarketTraderTable>& t) {
  t.Field("Id", &MarketTraderTable::Id);
  t.Field("Rating", &MarketTraderTable::Rating);
  t.Field("Nickname", &MarketTraderTable::Nickname);
}

}  // namespace meta::market
