/*
 * Turns stored lots into the records that clients get. ToDto joins a lot with its trader's row
 * and, given a configuration, asks ComputeWillBeDeletedAtUtc for the time of return. The Describe
 * methods register the records' members by name with the type builder. Nothing here changes the
 * rows or keeps state.
 */
#include "meta/market/MarketDtos.h"

#include "engine/types/TypeBuilder.h"

namespace meta::market {

void MarketLotDto::Describe(engine::TypeBuilder<MarketLotDto>& t) {
  t.Field("Id", &MarketLotDto::Id);
  t.Field("Count", &MarketLotDto::Count);
  t.Field("TraderAccountId", &MarketLotDto::TraderAccountId);
  t.Field("ItemTemplateId", &MarketLotDto::ItemTemplateId);
  t.Field("State", &MarketLotDto::State);
  t.Field("TraderRating", &MarketLotDto::TraderRating);
  t.Field("TraderNickname", &MarketLotDto::TraderNickname);
  t.Field("LotItemJson", &MarketLotDto::LotItemJson);
  t.Field("PricePerItemJson", &MarketLotDto::PricePerItemJson);
  t.Field("WillBeDeletedAtUtc", &MarketLotDto::WillBeDeletedAtUtc);
}

void MarketConfigurationForClientDto::Describe(engine::TypeBuilder<MarketConfigurationForClientDto>& t) {
  t.Field("MarketUnlockRequirement", &MarketConfigurationForClientDto::MarketUnlockRequirement);
  t.Field("PlaceLotUnlockRequirement", &MarketConfigurationForClientDto::PlaceLotUnlockRequirement);
  t.Field("PlaceLotRestriction", &MarketConfigurationForClientDto::PlaceLotRestriction);
  t.Field("PlaceLotUnlockRequirementMessage", &MarketConfigurationForClientDto::PlaceLotUnlockRequirementMessage);
  t.Field("MarketUnlockRequirementMessage", &MarketConfigurationForClientDto::MarketUnlockRequirementMessage);
  t.Field("LotAlreadyBoughtMessage", &MarketConfigurationForClientDto::LotAlreadyBoughtMessage);
  t.Field("PlaceLotCommissions", &MarketConfigurationForClientDto::PlaceLotCommissions);
  // Spelled with two l, unlike LotCancelationTimeout in MarketConfigurationData, so the names
  // don't match between the two records.
  t.Field("LotCancellationTimeout", &MarketConfigurationForClientDto::LotCancellationTimeout);
}

void LotAlreadyBoughtEventArgs::Describe(engine::TypeBuilder<LotAlreadyBoughtEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

namespace MarketDataExtensions {

MarketLotDto ToDto(const MarketLotTable& lot, const MarketTraderTable& trader,
                   const MarketConfigurationData* marketConfiguration) {
  MarketLotDto dto;
  dto.Id = lot.Id;
  dto.Count = lot.Count;
  // Id and rating come from the trader's row as it is given; that it belongs to this lot is up to
  // the caller.
  dto.TraderAccountId = trader.Id;
  dto.ItemTemplateId = lot.ItemTemplateId;
  dto.State = lot.State;
  dto.TraderRating = trader.Rating;
  dto.LotItemJson = lot.LotItemJson;
  dto.PricePerItemJson = lot.PricePerItemJson;
  if (marketConfiguration) dto.WillBeDeletedAtUtc = ComputeWillBeDeletedAtUtc(lot, *marketConfiguration);
  return dto;
}

engine::UtcTime ComputeWillBeDeletedAtUtc(const MarketLotTable& lot,
                                          const MarketConfigurationData& marketConfiguration) {
  // The state alone isn't enough: without CanceledAtUtc there is no time to count from, and the
  // expiration applies. With the default timeouts, a lot placed at second 0 goes back at second
  // 604800, but one withdrawn at second 100000 goes back at 186400.
  if (lot.State == MarketLotState::CancelRequested && lot.CanceledAtUtc)
    return *lot.CanceledAtUtc + marketConfiguration.LotCancelationTimeout;
  return lot.CreatedAtUtc + marketConfiguration.LotExpirationTimeout;
}

}  // namespace MarketDataExtensions
}  // namespace meta::market
