/*
 * Checks the market's calculations and item rules directly, without requests or answers. Fees,
 * split amounts and slots are compared with worked numbers, many of them at a limit where a wrong
 * order of steps or a 32-bit overflow would show. The tests about lots create real items in a test
 * account, because the rules depend on contents, quantities and ids.
 */
#include <cstdint>
#include <limits>

#include <gtest/gtest.h>

#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "meta/market/MarketProviderUtils.h"
#include "metatest/TestAccountContext.h"

namespace meta::market {

namespace {

// The largest amount that fits into one row of resources. A fee that would be larger, or can't be
// computed, is set to it.
constexpr int32_t kMost = std::numeric_limits<int32_t>::max();

const MarketConfigurationData::Commission kCommission{
    .Filter = nullptr, .Ti = 0.05f, .Tr = 0.05f, .PowerMultiplier = 1.25f, .PowerBase = 4, .LogBase = 10};

using Rows = std::vector<items::ItemAsResource>;

}  // namespace

TEST(MarketRules, FeesGrowWithTheDistanceFromTheUsualPrice) {
  // With equal prices the fee is 5 percent of each: (5 + 5) * 2 = 20. For 100 and 200 that alone
  // would give (5 + 10) * 3 = 45, and the distance raises it to 50, in both directions. One price
  // of zero gives the highest fee, two give none. The last case would be far above the range of
  // int32_t and is capped.
  const struct {
    float basePrice, traderPrice;
    int32_t count, fee;
  } cases[] = {{100, 100, 2, 20},  {100, 200, 3, 50}, {200, 100, 3, 50},       {100, 0, 1, kMost},
               {0, 100, 1, kMost}, {0, 0, 5, 0},      {1e9f, 1e9f, 100, kMost}};
  for (const auto& [basePrice, traderPrice, count, fee] : cases)
    EXPECT_EQ(kCommission.ComputeCommission(basePrice, traderPrice, count), fee) << basePrice << ", " << traderPrice;
}

TEST(MarketRules, FeesAreForEachCurrencyOfBothPrices) {
  TestAccount account;
  const items::ItemPtr ration = account.Items.Create(IdOf(Ration));  // costs 10 coins
  const items::ShopSettingsData shopSettings;
  // The coins come in two entries, which must be added before the fee is computed: 6 + 4 equals
  // the usual 10, so the fee is (0.5 + 0.5) * 20 = 20. The chip isn't in the usual price, so its
  // base is 0 and its fee the highest.
  const auto calculate = [&](const items::Item& item, std::vector<MarketConfigurationData::Commission> commissions) {
    return MarketProviderUtils::CalculateLotTax(item, 20, {{{IdOf(Coins), 6}, {IdOf(Coins), 4}, {IdOf(Chip), 1}}},
                                                commissions, account.Items, shopSettings);
  };
  EXPECT_EQ(calculate(*ration, {kCommission}), (BigAmounts{{IdOf(Coins), 20}, {IdOf(Chip), kMost}}));
  // Without a matching commission there is no fee at all, which callers must tell apart from a fee
  // of 0.
  EXPECT_EQ(calculate(*ration, {}), std::nullopt);
  EXPECT_EQ(calculate(*account.Items.Create(IdOf(Rubbish)), {kCommission}), std::nullopt);
}

TEST(MarketRules, SplitsBigAmounts) {
  const core::UniqueId coins = IdOf(Coins), chips = IdOf(Chip);
  // 4294967295 is twice the largest int32_t plus 1, hence three rows. An amount of 0 gives no row.
  EXPECT_EQ(MarketProviderUtils::TaxToResources({{coins, 4294967295}, {chips, 0}}),
            (Rows{{coins, kMost}, {coins, kMost}, {coins, 1}}));
  // The product has to be computed in a wider type than int32_t before it is split.
  EXPECT_EQ(MarketProviderUtils::MultiplyBig({{{coins, kMost}, {chips, 3}}}, 2),
            (Rows{{coins, kMost}, {coins, kMost}, {chips, 6}}));
}

TEST(MarketRules, TheNearestRangeOfRatingsGivesTheSlots) {
  using Range = MarketConfigurationData::RatingToSlotsCount;
  // A missing bound leaves the range open on that side.
  const Range low{std::nullopt, 10.0f, 2}, high{20.0f, std::nullopt, 5}, closed{0.0f, 10.0f, 2};
  // A rating of 15 is 5 away from both ranges and gets the 2 slots of the lower one; 15.5 is
  // nearer to 20 and gets 5. Outside a range that is closed on both sides there is 1 slot, as when
  // no ranges are configured.
  const struct {
    std::vector<Range> ranges;
    float rating;
    int32_t slots;
  } cases[] = {{{low, high}, 10, 2},
               {{low, high}, 15, 2},
               {{low, high}, 15.5f, 5},
               {{high, low}, 25, 5},
               {{closed}, 11, 1},
               {{closed}, -1, 1},
               {{}, 0, 1}};
  for (const auto& [ranges, rating, slots] : cases) {
    MarketConfigurationData configuration;
    configuration.RatingToSlotsCountConfiguration = ranges;
    EXPECT_EQ(configuration.GetSlotsCountByRating(rating), slots) << rating;
  }
}

// All units of a lot are copies of a single item, so the contents of a bag would come with each of them.
TEST(MarketRules, OnlyEqualItemsShareALot) {
  TestAccount account;
  const auto canShare = [](const items::ItemPtr& first, const items::ItemPtr& second) {
    return MarketProviderUtils::CanSellInOneLot(*first, *second);
  };
  const items::ItemPtr empty = account.Items.Create(IdOf(Backpack)), full = account.Items.Create(IdOf(Backpack));
  // The two differ in their ids, which therefore don't matter.
  EXPECT_TRUE(canShare(empty, full));
  ASSERT_TRUE(full->Container()->AddItem(*account.Items.Create(IdOf(Ration))));
  // Asked in both directions, since the contents may be in either item.
  EXPECT_FALSE(canShare(empty, full));
  EXPECT_FALSE(canShare(full, empty));
  EXPECT_FALSE(canShare(empty, account.Items.Create(IdOf(Ration))));
  EXPECT_FALSE(canShare(account.Items.Create(IdOf(Rifle)), account.Items.Create(IdOf(Rifle))))
      << "each rifle has its own wear";
}

TEST(MarketRules, ALotHasOneUnitOfItsOwnWithoutCartridges) {
  TestAccount account;
  const items::ItemPtr rations = account.Items.Create(IdOf(Ration));
  rations->GetComponent<items::StackableComponent>()->Quantity = 7;
  ASSERT_TRUE(account.StashItem->Container()->AddItem(*rations));
  const items::ItemPtr rifle = account.Items.Create(IdOf(Rifle)), magazine = account.Items.Create(IdOf(Magazine));
  const items::ItemPtr cartridges = account.Items.Create(IdOf(Cartridges));
  cartridges->GetComponent<items::StackableComponent>()->Quantity = 5;
  ASSERT_TRUE(magazine->GetComponent<items::MagazineComponent>()->Load(*cartridges));
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine));

  // Uses the account's own manager, where the old ids are taken.
  const auto createForLot = [&](const items::Item& item) {
    return MarketProviderUtils::CreateItemForLot(account.Items, items::ItemFactory::CreateDtoWithContainerFrom(item));
  };
  const items::ItemPtr ration = createForLot(*rations);
  ASSERT_TRUE(ration);
  EXPECT_NE(ration->Id(), rations->Id());
  // The rations lie in the stash and number 7, but the copy is a single unit without a parent.
  EXPECT_FALSE(ration->HasParent());
  EXPECT_EQ(ration->GetComponent<items::StackableComponent>()->Quantity, 1);
  const items::ItemPtr rifleForLot = createForLot(*rifle);
  ASSERT_TRUE(rifleForLot && rifleForLot->Container()->ItemsCount() == 1);
  const items::Item& magazineForLot = *rifleForLot->Container()->GetItems(false).begin();
  EXPECT_NE(magazineForLot.Id(), magazine->Id());
  // The magazine comes along, its cartridges don't. The original must keep its 5, as the copy is
  // made from a dto.
  EXPECT_TRUE(magazineForLot.GetComponent<items::MagazineComponent>()->IsEmpty());
  EXPECT_EQ(magazine->GetComponent<items::MagazineComponent>()->CartridgesLeft(), 5);
}

}  // namespace meta::market
