/*
 * Computes the numbers behind the market's rules: the fee for placing goods, the change of a
 * trader's rating after a deal and the number of lots that a rating allows. These methods only
 * read their arguments and the configuration, so calls can come in any order. The Describe methods
 * register the members by name with the type builder.
 */
#include "meta/market/MarketConfigurationData.h"

#include <limits>

#include "engine/base/DetMath.h"
#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"

namespace meta::market {

// --- Fees

static double LogToBase(float x, float base) {
  // The logarithm of 1 is 0, and a division by it would give an infinity or NaN; this makes it NaN
  // in each case.
  if (base == 1) return std::numeric_limits<double>::quiet_NaN();
  return engine::det::Log(double{x}) / engine::det::Log(double{base});
}

int32_t MarketConfigurationData::Commission::ComputeCommission(float basePrice, float traderPrice,
                                                               int32_t count) const {
  // The factor for the higher of the two prices grows faster. For a currency that only one of the prices has, the
  // factors become infinite.
  double basePower = LogToBase(basePrice / traderPrice, LogBase);
  // The two logs have the same size and opposite signs. For a usual price of 100, a trader's price
  // of 400 and LogBase 2 they are -2 and 2. Only the one for the higher price is raised to
  // PowerMultiplier, so a multiplier of 2 makes it 4.
  double traderPower = LogToBase(traderPrice / basePrice, LogBase);
  if (basePrice > traderPrice) {
    basePower = engine::det::Pow(basePower, double{PowerMultiplier});
  } else {
    traderPower = engine::det::Pow(traderPower, double{PowerMultiplier});
  }
  // With PowerBase 2 and both shares 0.5, the prices above give 0.25 * 50 + 16 * 200 = 3212.5 for
  // one unit. At equal prices both logs are 0, so with a positive PowerMultiplier the fee is just
  // the sum of the two shares.
  const double fee = engine::det::Pow(double{PowerBase}, basePower) * double{Ti * basePrice} * count +
                     engine::det::Pow(double{PowerBase}, traderPower) * double{Tr * traderPrice} * count;
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  // Infinite fees end here, too. NaN fails this comparison and becomes 0 below, before the
  // conversion to an integer.
  if (fee > kMax) return kMax;
  return fee != fee ? 0 : engine::TruncToInt32(fee);
}

// --- Ratings

float MarketConfigurationData::Rating::ComputeRatingDeltaForSuccess(uint64_t traderPrice, int32_t count) const {
  // The price passes through float, which holds every whole number only up to 2^24: 16777217
  // counts as 16777216.
  return SuccessDealMultiplier * static_cast<float>(static_cast<double>(traderPrice)) * static_cast<float>(count);
}

float MarketConfigurationData::Rating::ComputeRatingDeltaForFailed(uint64_t traderPrice, int32_t count) const {
  return FailedDealMultiplier * static_cast<float>(static_cast<double>(traderPrice)) * static_cast<float>(count);
}

int32_t MarketConfigurationData::GetSlotsCountByRating(float rating) const {
  const RatingToSlotsCount* lower = nullptr;
  const RatingToSlotsCount* upper = nullptr;
  for (const RatingToSlotsCount& range : RatingToSlotsCountConfiguration) {
    const bool isAbove = range.MinRating && *range.MinRating > rating;
    const bool isBelow = range.MaxRating && *range.MaxRating < rating;
    // The first range that holds the rating wins, so the order matters where ranges overlap.
    if (!isAbove && !isBelow) return range.SlotsCount;
    // Keeps the nearest range on each side of the rating; on equal bounds the earlier one stays.
    if (isAbove && (!upper || *range.MinRating < *upper->MinRating)) upper = &range;
    if (isBelow && (!lower || *range.MaxRating > *lower->MaxRating)) lower = &range;
  }
  // Also the answer for an empty list.
  if (!lower || !upper) return 1;
  const double middle = double{*lower->MaxRating + *upper->MinRating} * 0.5;
  // With ranges 0 to 10 and 20 to 30 the middle is 15: a rating of 16 gets the upper count, 14 and
  // 15 itself the lower one.
  return rating > middle ? upper->SlotsCount : lower->SlotsCount;
}

// --- Descriptions

void MarketConfigurationData::Commission::Describe(engine::TypeBuilder<Commission>& t) {
  t.Field("Filter", &Commission::Filter);
  t.Field("Ti", &Commission::Ti);
  t.Field("Tr", &Commission::Tr);
  t.Field("PowerMultiplier", &Commission::PowerMultiplier);
  t.Field("PowerBase", &Commission::PowerBase);
  t.Field("LogBase", &Commission::LogBase);
}

void MarketConfigurationData::Rating::Describe(engine::TypeBuilder<Rating>& t) {
  t.Field("SuccessDealMultiplier", &Rating::SuccessDealMultiplier);
  t.Field("FailedDealMultiplier", &Rating::FailedDealMultiplier);
}

void MarketConfigurationData::RatingToSlotsCount::Describe(engine::TypeBuilder<RatingToSlotsCount>& t) {
  t.Field("MinRating", &RatingToSlotsCount::MinRating);
  t.Field("MaxRating", &RatingToSlotsCount::MaxRating);
  t.Field("SlotsCount", &RatingToSlotsCount::SlotsCount);
}

void MarketConfigurationData::Describe(engine::TypeBuilder<MarketConfigurationData>& t) {
  t.Field("DefaultRating", &MarketConfigurationData::DefaultRating);
  t.Field("MarketUnlockRequirement", &MarketConfigurationData::MarketUnlockRequirement);
  t.Field("PlaceLotUnlockRequirement", &MarketConfigurationData::PlaceLotUnlockRequirement);
  t.Field("PlaceLotRestriction", &MarketConfigurationData::PlaceLotRestriction);
  t.Field("PlaceLotCommissions", &MarketConfigurationData::PlaceLotCommissions);
  t.Field("LotExpirationTimeout", &MarketConfigurationData::LotExpirationTimeout);
  t.Field("LotCancelationTimeout", &MarketConfigurationData::LotCancelationTimeout);
  t.Field("RatingConfiguration", &MarketConfigurationData::RatingConfiguration);
  t.Field("RatingToSlotsCountConfiguration", &MarketConfigurationData::RatingToSlotsCountConfiguration);
  t.Field("LetterWithLotItemForConsumer", &MarketConfigurationData::LetterWithLotItemForConsumer);
  t.Field("MarketUnlockRequirementMessage", &MarketConfigurationData::MarketUnlockRequirementMessage);
  t.Field("PlaceLotUnlockRequirementMessage", &MarketConfigurationData::PlaceLotUnlockRequirementMessage);
  t.Field("LotAlreadyBoughtMessage", &MarketConfigurationData::LotAlreadyBoughtMessage);
}

}  // namespace meta::market
