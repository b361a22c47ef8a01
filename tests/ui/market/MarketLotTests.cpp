/*
 * Tests how an offer is turned into the view data of one row. Show clears the row and fills it
 * from a lot, and the tests show several lots in the same row to find values left over from the
 * former one. A lot is the player's own if its seller has the account's id, which the constructor
 * gives to the mapper first.
 */
#include "MarketFixture.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/items/views/interactions/BuyCommodityController.h"
#include "ui/items/views/interactions/ItemBuyButtonController.h"
#include "ui/market/MarketLotMapper.h"

namespace ui {

using meta::market::MarketLotState;

// Tests a row of the list from which players buy. A row is reused for other offers.
class MarketLotTest : public MarketScreenTest {
 protected:
  MarketLotTest() {
    canBuy.OnNext(true);
    mapper.InitializeOwnAccountId(account.Account.GetId());
  }
  const LotViewData& Show(const items::ItemPtr& lot) {
    // Without this step the row would keep values and connections of the former offer.
    mapper.Clear(row);
    mapper.InitializeFrom(lot, row);
    return row;
  }

  Property<bool> canBuy;
  MarketLotMapper mapper{std::make_shared<PlayerEntryMapper>(traders), std::make_shared<ItemPriceController>(),
                         std::make_shared<OwnLotMapper>(uiManager, battle::MessageBoxConfiguration(), market, [] {}),
                         std::make_shared<ItemBuyButtonController>(events, nullptr, ItemsUiTest::wallet, canBuy)};
  LotViewData row;
};

TEST_F(MarketLotTest, ShowsSellerAndQuantity) {
  const core::UniqueId seller = core::UniqueId::New();
  traders.UpdateTrader(seller, 4.56f, "Ada");
  Show(MakeLot(11, seller, 12, 20));
  // The rating is rounded to one decimal place, so 4.56 becomes "4.6".
  EXPECT_EQ(row.Seller.Name.Value() + " " + row.Seller.Rating.Value(), "Ada 4.6");
  EXPECT_EQ(row.Count.Value(), "12");
  EXPECT_TRUE(row.Item.BuyButtonVisible.Value());

  // This seller is unknown to the traders, so the row shows that it is loading. The count of -1
  // stands for an unlimited offer.
  Show(MakeLot(12, core::UniqueId::New(), -1, 20));
  EXPECT_TRUE(row.Seller.Loading.Value());
  EXPECT_EQ(row.Seller.Name.Value(), "") << "the former offer's seller is removed";
  EXPECT_EQ(row.Count.Value(), "∞");
}

TEST_F(MarketLotTest, OwnOffersCanOnlyBeWithdrawn) {
  int withdrawn = 0;
  const auto withdrawals = row.OwnLot.CancelLotCommand.Subscribe([&](const Unit&) { ++withdrawn; });
  // An offer that can still be withdrawn has the cancel button. Once the withdrawal has begun, the
  // timer takes its place.
  for (const auto& [state, isCanceled] : {std::pair{MarketLotState::ReadyToBuy, false},
                                          {MarketLotState::Pending, false},
                                          {MarketLotState::CancelRequested, true},
                                          {MarketLotState::ReturningInProcess, true}}) {
    const items::ItemPtr lot = MakeLot(11, account.Account.GetId(), 1, 20);
    lot->GetComponent<meta::market::MarketLotComponent>()->Status = state;
    Show(lot);
    EXPECT_FALSE(row.Item.BuyButtonVisible.Value());
    EXPECT_EQ(row.Item.CancelButtonVisible.Value(), !isCanceled);
    EXPECT_EQ(row.Item.CancelTimerVisible.Value(), isCanceled);
  }
  // MakeLot lets an offer end after 90 seconds, and the last one was made just now.
  EXPECT_EQ(row.Item.CancelTimerTimeLeft.Value(), 90);
  // The row has shown four own offers by now. A single call must count once, so the connections of
  // the earlier three have to be gone.
  row.Item.Cancel.OnNext();
  EXPECT_EQ(withdrawn, 1);

  Show(MakeLot(12, core::UniqueId::New(), 1, 20));
  EXPECT_FALSE(row.OwnLot.IsOwnLot.Value());
  EXPECT_TRUE(row.Item.BuyButtonVisible.Value());
}

}  // namespace ui
