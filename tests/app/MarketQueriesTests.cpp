/*
 * Asks the offline market the questions that its screens ask: pages of lots, the player's own
 * slots, counts by category and the trading rules. Offer writes lots straight into the market's
 * storage, so these tests need no goods, money or fees. Execute sends a query as the account that
 * logged in last and casts the answer to the expected type. The order of logins therefore decides
 * whose view a test sees.
 */
#include "OfflineMetaServerFixture.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "meta/api/MarketApi.h"
#include "meta/market/MarketQueries.h"

namespace app {

namespace {

using core::UniqueId;
using namespace meta::market;

const UniqueId kCartridges = *UniqueId::Parse("17e00000-0000-4000-8000-000000000003");

class MarketQueriesTest : public OfflineMetaServerTest {
 protected:
  void SetUp() override { Start(); }

  // Gives null if the answer is missing or of another type, so tests check the pointer before they
  // read it.
  template <class TResponse>
  std::shared_ptr<TResponse> Execute(std::shared_ptr<AbstractMarketOperationRequest> operation) {
    meta::MarketOperationApi::Request request;
    request.Operation = std::move(operation);
    return std::dynamic_pointer_cast<TResponse>(AskMarket(request).Result);
  }
  auto AskForPage(int32_t page) {
    return Execute<GetLotsToBuyItemOperationResponse>(
        GetLotsToBuyItemOperationRequest::CreateForItemTemplate(kCartridges, page));
  }
  // Must mark the lot as ready to buy and create the trader before the lot is stored. Each lot
  // holds a single unit.
  void Offer(const UniqueId& traderId, uint64_t price) {
    const auto lot =
        std::make_shared<MarketLotTable>(MarketLotTable::Create(kCartridges, 1, traderId, price, "{}", "{}"));
    lot->State = MarketLotState::ReadyToBuy;
    MetaServer().Market().Traders().CreateOrGetWithLots(traderId);
    ASSERT_TRUE(MetaServer().Market().Lots().CreateLot(lot));
  }
  // Lets 11 seconds of host time pass between creating lots and asking for totals.
  void WaitForCounts() {
    for (int i = 0; i < 11; ++i) host.Step(1);
  }
};

}  // namespace

TEST_F(MarketQueriesTest, PlayersSeeTheLotsOfOthersWithTheirNames) {
  const UniqueId seller = LogIn();
  Offer(seller, 5);
  // Renamed while the seller is still logged in, and after the offer: the page must show the
  // present name, not the one from the time of the offer.
  meta::SetAccountNicknameRequest rename;
  rename.Nickname = "Wanda";
  Ask(rename);
  const UniqueId other = LogIn("another device");
  Offer(other, 3);

  const auto page = AskForPage(0);
  ASSERT_TRUE(page && page->Lots.size() == 2) << log.Text();
  // Cheapest first: the lot for 3 comes before the older one for 5. The question is asked by
  // `other`, who logged in last.
  EXPECT_EQ(page->Lots[0].TraderAccountId, other);
  EXPECT_TRUE(page->Lots[0].WillBeDeletedAtUtc);
  EXPECT_EQ(page->Lots[1].TraderNickname, "Wanda");
  EXPECT_FALSE(page->Lots[1].WillBeDeletedAtUtc);  // only the trader sees this time

  // Slots hold only the asker's own lots, so one of the two comes back.
  const auto slots = Execute<GetSlotsItemOperationResponse>(std::make_shared<GetSlotsItemOperationRequest>());
  ASSERT_TRUE(slots && slots->Lots.size() == 1);
  EXPECT_EQ(slots->Lots[0].Id, page->Lots[0].Id);
  EXPECT_GT(slots->SlotsCount, 1);
}

TEST_F(MarketQueriesTest, OnlyTheFirstPageTellsHowManyThereAre) {
  const UniqueId seller = LogIn();
  // One lot more than a page of 50 holds, with prices 0 to 50, so that the second page has exactly
  // one.
  for (uint64_t price = 0; price < 51; ++price) Offer(seller, price);
  WaitForCounts();
  // A negative page is answered like page 0, with the number of pages. Page 1 has PagesCount 0,
  // which means "not told" and not "none".
  const auto first = AskForPage(-3), second = AskForPage(1);
  ASSERT_TRUE(first && second) << log.Text();
  EXPECT_EQ(first->PagesCount, 2);
  EXPECT_EQ(first->Lots.size(), 50u);
  EXPECT_EQ(second->PagesCount, 0);
  EXPECT_EQ(second->Lots.size(), 1u);

  const UniqueId& root =
      entry->RootScope().Get<items::IUnclassifiedGameParametersDataRepository>().GetData().MarketCategories;
  const auto inside = Execute<GetLotsCountInsideCategoryItemOperationResponse>(
      GetLotsCountInsideCategoryItemOperationRequest::CreateForCategory(root));
  // All lots share one template, so the root category has a single entry, and it counts all 51 and
  // not just a page.
  ASSERT_TRUE(inside && inside->IdToCount.Count() == 1) << log.Text();
  EXPECT_EQ(inside->IdToCount.begin()->second, 51);
}

TEST_F(MarketQueriesTest, TellsTheRulesThatScreensNeed) {
  LogIn();
  const auto answer = Execute<GetMarketConfigurationItemOperationResponse>(
      std::make_shared<GetMarketConfigurationItemOperationRequest>());
  ASSERT_TRUE(answer && answer->Configuration) << log.Text();
  EXPECT_TRUE(answer->Configuration->PlaceLotUnlockRequirement && answer->Configuration->PlaceLotRestriction);
  EXPECT_EQ(answer->Configuration->PlaceLotCommissions.size(), 1u);
  EXPECT_EQ(answer->Configuration->LotCancellationTimeout, 60);
}

}  // namespace app
