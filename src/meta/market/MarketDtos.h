#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "meta/account/MarketTables.h"
#include "meta/market/MarketConfigurationData.h"

// What clients get to know of the players' market.
namespace meta::market {

struct MarketLotDto {
  ENGINE_RECORD(MarketLotDto)
  core::UniqueId Id;
  int32_t Count = 0;
  core::UniqueId TraderAccountId;
  core::UniqueId ItemTemplateId;
  MarketLotState State = MarketLotState::ReadyToBuy;
  float TraderRating = 0;
  std::string TraderNickname;  // empty in answers about one's own lots
  std::string LotItemJson;
  std::string PricePerItemJson;
  std::optional<engine::UtcTime> WillBeDeletedAtUtc;  // when the goods go back; only for the trader
};

// The members of MarketConfigurationData that the screens need.
struct MarketConfigurationForClientDto {
  ENGINE_RECORD(MarketConfigurationForClientDto)
  items::ItemsFilterPtr MarketUnlockRequirement;
  items::ItemsFilterPtr PlaceLotUnlockRequirement;
  items::ItemsFilterPtr PlaceLotRestriction;
  core::LocalizedReference PlaceLotUnlockRequirementMessage;
  core::LocalizedReference MarketUnlockRequirementMessage;
  core::LocalizedReference LotAlreadyBoughtMessage;
  std::vector<MarketConfigurationData::Commission> PlaceLotCommissions;
  double LotCancellationTimeout = 0;  // seconds
};

namespace MarketDataExtensions {

// The lot as its trader sees it. Without a configuration it has no time of return.
MarketLotDto ToDto(const MarketLotTable& lot, const MarketTraderTable& trader,
                   const MarketConfigurationData* marketConfiguration);
engine::UtcTime ComputeWillBeDeletedAtUtc(const MarketLotTable& lot,
                                          const MarketConfigurationData& marketConfiguration);

}  // namespace MarketDataExtensions

// The lot that the player wanted to withdraw has been sold meanwhile.
class LotAlreadyBoughtEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(LotAlreadyBoughtEventArgs)
};

}  // namespace meta::market
