#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/data/LetterDescription.h"
#include "items/model/IItemsFilter.h"

namespace meta::market {

// The rules of the players' market.
struct MarketConfigurationData {
  ENGINE_RECORD(MarketConfigurationData)

  // The fee for placing a lot. Fees grow when the trader's price is far from the usual one.
  struct Commission {
    ENGINE_RECORD(Commission)
    items::ItemsFilterPtr Filter;  // the goods that it is for; null: all
    float Ti = 0;                  // the share of the usual price
    float Tr = 0;                  // the share of the trader's price
    float PowerMultiplier = 0;
    float PowerBase = 0;
    float LogBase = 0;

    // The fee in one currency, for `count` units. Client and market come to the same number.
    int32_t ComputeCommission(float basePrice, float traderPrice, int32_t count) const;
  };

  // How much a deal changes the trader's rating, for each unit of money.
  struct Rating {
    ENGINE_RECORD(Rating)
    float SuccessDealMultiplier = 0;
    float FailedDealMultiplier = 0;

    float ComputeRatingDeltaForSuccess(uint64_t traderPrice, int32_t count) const;
    float ComputeRatingDeltaForFailed(uint64_t traderPrice, int32_t count) const;
  };

  struct RatingToSlotsCount {
    ENGINE_RECORD(RatingToSlotsCount)
    std::optional<float> MinRating;  // both bounds belong to the range; absent: no bound
    std::optional<float> MaxRating;
    int32_t SlotsCount = 0;
  };

  float DefaultRating = 0;                          // of new traders
  items::ItemsFilterPtr MarketUnlockRequirement;    // for the account; null: none
  items::ItemsFilterPtr PlaceLotUnlockRequirement;  // for the account; null: none
  items::ItemsFilterPtr PlaceLotRestriction;        // what can't be sold; null: nothing
  std::vector<Commission> PlaceLotCommissions;      // the first one that accepts the goods counts
  double LotExpirationTimeout = 604800;             // seconds from the placing of a lot to its return
  double LotCancelationTimeout = 86400;             // seconds from the withdrawal of a lot to its return
  Rating RatingConfiguration;
  std::vector<RatingToSlotsCount> RatingToSlotsCountConfiguration;
  std::optional<items::LetterDescription> LetterWithLotItemForConsumer;  // for goods, money and what comes back
  // The first two may name the values of their filters.
  core::LocalizedReference MarketUnlockRequirementMessage;
  core::LocalizedReference PlaceLotUnlockRequirementMessage;
  core::LocalizedReference LotAlreadyBoughtMessage;

  // How many lots a trader can have at once. Between two ranges, the nearer one counts; outside of all, it is 1.
  int32_t GetSlotsCountByRating(float rating) const;
};

using IMarketConfigurationDataRepository = core::ISingleObjectDataRepository<MarketConfigurationData>;

class MarketConfigurationDataRepository final : public core::SingleObjectDataRepository<MarketConfigurationData> {
 public:
  std::string_view FilePath() const override { return "market_configuration.json"; }
};

}  // namespace meta::market
