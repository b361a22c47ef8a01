/*
 * Drives the lobby's market requester by hand: its operations wait in a queue, and requests for
 * shop details wait in a scripted sender, until a test answers them. A test calls the requester,
 * keeps the pending result, answers the oldest operation and then reads the result. Show does this
 * for a page of players' lots, and OpenShop prepares a merchant whose goods are mixed into such
 * pages. Cached answers and repeated questions depend on time, which the tests move through Pass.
 * The last test checks separately how names and ratings of traders are kept.
 */
#include <deque>

#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "engine/testing/TestFrames.h"
#include "items/components/EconomicComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ItemEvents.h"
#include "meta/api/ShopApi.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/lobby/MarketLotsRequester.h"
#include "meta/market/BuyItemAndSendToMailboxOperation.h"
#include "meta/market/BuyLotOperation.h"
#include "meta/market/CancelLotOperation.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/MarketQueries.h"
#include "meta/market/PlaceLotOperation.h"
#include "meta/market/TradersManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/payments/IWallet.h"
#include "metatest/TestAccountContext.h"
#include "tests/net/ScriptedSender.h"

namespace meta::market {

using core::UniqueId;
using items::CommodityComponent;
using items::ErrorCodes;

namespace {

// The alerts need a notification manager, and this one has nothing to tell: its list is null.
struct NoNotifications final : IClientNotificationManager {
  const AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const UniqueId>) override {}
};

// The id is that of the player. KnowsThePlayersOwnLots uses it as the trader of a lot.
struct TestWallet final : IWallet {
  const UniqueId id = UniqueId::New();
  UniqueId Id() const override { return id; }
  std::string GetCurrenciesAsString() const override { return ""; }
  // Any price counts as affordable, so no test has to give the player money.
  bool CanDecreaseCurrencies(const items::PriceDto&) const override { return true; }
};

// Keeps the client's operations until the test answers them.
struct ScriptedProcessor final : items::IItemsOperationProcessor {
  // The oldest call is at the front. Clearing the queue destroys the callbacks without calling
  // them, which is how a test plays a dropped operation.
  std::deque<std::pair<items::ItemOperationPtr, ResultCallback>> Calls;

  // Reports the operation as accepted but doesn't run it. Changes that a real run would make to
  // items have to be made by the test.
  bool Execute(const items::ItemOperationPtr& operation, ResultCallback callback,
               const core::ConnectionIdPtr&) override {
    Calls.emplace_back(operation, std::move(callback));
    return true;
  }
  bool IsBattleSession() const override { return false; }
  void Update(float) override {}
  bool CanExecute(items::AbstractItemOperation&, const core::ConnectionIdPtr&) override { return true; }
  void ReceiveOperation(const items::ItemOperationPtr&, const core::ConnectionIdPtr&) override {}
  bool HasContinuousOperationInProgress(int32_t, int32_t) const override { return false; }
  void Cancel(int32_t, const core::ConnectionIdPtr&) override {}
  void Abort(const core::ConnectionIdPtr&) override {}
  const engine::TypeInfo* GetOperationType(int32_t) const override { return nullptr; }
};

items::PriceDto Price(int32_t coins) {
  return {{{IdOf(Coins), coins}}};
}

class MarketLotsRequesterTest : public testing::Test {
 protected:
  // Loads the one person that OpenShop uses as the merchant of its shops. It must be there before
  // the first shop is opened.
  MarketLotsRequesterTest() {
    people.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                          core::JsonAbstractionSerializer::Form::DesignData));
    people.Load(R"([{"Id": "00000000-0000-0000-000a-000000000001"}])");
  }

  // --- The market

  // Answers the oldest operation, which has to be of type `TRequest`, and returns it.
  template <class TRequest>
  std::shared_ptr<TRequest> Answer(const items::ItemOperationPtr& response) {
    // Throwing ends the test at once. Going on would mean reading a call that isn't there, or
    // returning null to callers that use the request straight away.
    if (processor.Calls.empty()) throw std::runtime_error("Nothing was asked");
    // Moves the call out of the queue and pops it before the callback runs, because the callback
    // may lead to new operations in the same queue.
    const auto [operation, callback] = std::move(processor.Calls.front());
    processor.Calls.pop_front();
    // Success means here that an answer has arrived. Whether the market agreed is told by the
    // response itself, so refusals are also sent with true.
    callback({.Success = true, .Response = response});
    // Lets the requester work on the answer, so that callers can read their pending result as soon
    // as this method returns.
    Pass();
    auto request = engine::As<TRequest>(operation);
    if (!request) throw std::runtime_error("Asked was " + std::string(operation->GetType().Name()));
    return request;
  }
  // The default trader is evaluated at each call, so two lots without a given trader come from
  // different accounts. The ration serves just to fill the JSON and isn't registered among the
  // client's items.
  MarketLotDto Lot(int32_t count, int32_t price, const UniqueId& trader = UniqueId::New()) {
    const items::ItemPtr item = clientItems.CreateWithoutRegistration(IdOf(Ration));
    return {.Id = UniqueId::New(),
            .Count = count,
            .TraderAccountId = trader,
            .TraderRating = 4,
            .TraderNickname = "Olga",
            .LotItemJson = serializer.SerializeObject(items::ItemFactory::CreateDtoWithContainerFrom(*item)),
            .PricePerItemJson = serializer.SerializeObject(Price(price))};
  }
  // Requests a page of rations and answers with these lots.
  IMarketRequests::LotsPage Show(std::vector<MarketLotDto> lots, int32_t page = 0, int32_t pagesCount = 1) {
    // Answer throws if this call has sent nothing. Show therefore also proves that the page didn't
    // come from the cache; to test a cached page, call GetLotsToBuy directly.
    const auto shown = requester.GetLotsToBuy(IdOf(Ration), page);
    const auto response = std::make_shared<GetLotsToBuyItemOperationResponse>();
    response->Lots = std::move(lots);
    response->PagesCount = pagesCount;
    Answer<GetLotsToBuyItemOperationRequest>(response);
    return shown.Result();
  }
  static std::vector<int32_t> PricesOf(const IMarketRequests::Items& lots) {
    std::vector<int32_t> prices;
    for (const items::ItemPtr& lot : lots)
      prices.push_back(lot->GetComponent<CommodityComponent>()->Price.Items[0].Count);
    return prices;
  }

  // --- The merchants

  // Opens a shop with rations at these prices and counts: 0 is sold out, a negative count is unlimited.
  UniqueId OpenShop(const std::vector<std::pair<int32_t, int32_t>>& pricesAndCounts,
                    ShopStatus status = ShopStatus::Opened) {
    ShopDto shop;
    shop.Id = UniqueId::New();
    shop.TemplateId = IdOf(ShopCounter);
    shop.NpcBioId = people.GetAllData()[0]->Id;
    shop.Status = status;
    // Keeps the shop in its status however far a test moves the time.
    shop.NextStatusWillBeAtUtc = engine::UtcTime::Max();
    // The manager gets the whole list again, so shops that the test opened before stay known.
    shops.push_back(shop);
    shopManager.InitializeFrom(clientItems, shops);

    // Asks for the goods, and the request is answered below. For a closed shop the method leaves
    // first, so the given prices never reach the manager.
    const auto details = shopManager.GetShopDetails(shop.Id);
    if (status == ShopStatus::Closed) return shop.Id;
    GetShopDetailsResponse response;
    for (const auto& [price, count] : pricesAndCounts) {
      CommodityDto& commodity = response.Pricelist.Commodities.emplace_back();
      commodity.ItemDto.Id = UniqueId::New();
      commodity.ItemDto.TemplateId = IdOf(Ration);
      commodity.ItemDto.ParentId = shop.Id;
      // The commodity is already in the list, so size - 1 is its own index: the first gets cell 0,
      // the second cell 1, and no two share a place.
      commodity.ItemDto.Position = items::Cell{0, static_cast<int32_t>(response.Pricelist.Commodities.size()) - 1};
      commodity.Price = Price(price);
      commodity.Count = count;
    }
    sender.Answer<GetShopDetailsRequest>(response);
    Pass();
    return shop.Id;
  }

  // Moves the time by one big step and then runs six rounds of events and short frames. A single
  // round wouldn't be enough when an event wakes code that publishes another event or sends the
  // next request. Even Pass() moves the time by 6 milliseconds.
  void Pass(double seconds = 0) {
    frames.Step(seconds);
    for (int i = 0; i < 6; ++i) {
      events.ProcessEvents(0);
      frames.Step(0.001);
    }
  }

  // Members are built from top to bottom, and many take references to earlier ones. A member must
  // stay below everything it is built from; the requester, which uses the most, comes last.
  engine::TestFrames frames;
  const core::JsonAbstractionSerializer serializer{TestDesignData::Get().TypeResolver};
  items::MetaItemsManager clientItems{TestDesignData::Get().Templates};
  core::EventManager events;
  net::ScriptedSender<IMetaServiceSender> sender;
  NoNotifications notifications;
  AlertNotificationManager alerts{events, notifications};
  NpcBioDataRepository people;
  std::vector<ShopDto> shops;
  LobbyShopManager shopManager{sender, people, alerts, events};
  TestWallet wallet;
  TradersManager traders{clientItems, TestDesignData::Get().Parameters.GetData(), wallet};
  MarketCategoryToItemTemplatesMapper mapper{TestDesignData::Get().Templates, TestDesignData::Get().Parameters};
  ScriptedProcessor processor;
  MarketLotsRequester requester{
      processor, TestDesignData::Get().TypeResolver, clientItems, traders, shopManager, events, mapper};
};

}  // namespace

TEST_F(MarketLotsRequesterTest, ShowsMerchantsFirst) {
  OpenShop({{30, 5}, {9, -1}, {1, 0}});
  OpenShop({{12, 5}});
  OpenShop({{2, 5}}, ShopStatus::Closed);
  const auto lots = std::vector{Lot(5, 7), Lot(1, 8)};
  // Goods of both shops are sorted together by price, and players' lots follow even though they
  // are cheaper. The ration for 1 is sold out and the one for 2 lies in a closed shop, so neither
  // appears.
  EXPECT_EQ(PricesOf(Show(lots).Lots), (std::vector{9, 12, 30, 7, 8}));
  // Merchants belong to the first page alone; the second has just the lots from the answer.
  EXPECT_EQ(PricesOf(Show(lots, 1).Lots), (std::vector{7, 8}));

  // Merchants also come first in a category.
  requester.GetMarketSettings();
  // Has to be answered before the next question, since Answer takes the oldest operation.
  Answer<GetMarketConfigurationItemOperationRequest>(std::make_shared<GetMarketConfigurationItemOperationResponse>());
  const auto shown = requester.GetLotsToBuy(IdOf(MarketSupplies), 0);
  const auto request = Answer<GetLotsToBuyItemOperationRequest>(std::make_shared<GetLotsToBuyItemOperationResponse>());
  EXPECT_EQ(request->CategoryId, IdOf(MarketSupplies));
  EXPECT_EQ(PricesOf(shown.Result().Lots), (std::vector{9, 12, 30}));

  // Then the player asks for the first thing alone.
  EXPECT_EQ(PricesOf(Show(lots).Lots), (std::vector{9, 12, 30, 7, 8}));
}

TEST_F(MarketLotsRequesterTest, AsksForAPageOnceIn30Seconds) {
  const MarketLotDto lot = Lot(5, 7);
  Show({lot}, 0, 3);
  Pass(10);
  // Nothing is answered here: after 10 seconds the page and its number of pages still come from
  // the cache.
  EXPECT_EQ(requester.GetLotsToBuy(IdOf(Ration), 0).Result().PagesCount, 3);
  // With the 10 seconds from above, 40 have passed since the first answer.
  Pass(30);
  EXPECT_EQ(Show({lot}, 1, 0).PagesCount, 3) << "only the answer for the first page has the number of pages";
  // A first page that reports 0 pages still counts as one.
  EXPECT_EQ(Show({}, 0, 0).PagesCount, 1);

  // The lot has the state of the last answer.
  MarketLotDto cheaper = lot;
  // The copy keeps the id of the lot, so the requester meets a lot it has seen before, now for 6
  // instead of 7 and with 2 units instead of 5.
  cheaper.PricePerItemJson = serializer.SerializeObject(Price(6));
  cheaper.Count = 2;
  // The empty answer just above doesn't hold this request back, or Show would throw.
  const auto page = Show({cheaper});
  EXPECT_EQ(PricesOf(page.Lots), std::vector{6});
  EXPECT_EQ(page.Lots[0]->GetComponent<CommodityComponent>()->Count, 2);
}

TEST_F(MarketLotsRequesterTest, ShowsTheLastPageThatWasAskedFor) {
  // Both pages are requested before either gets an answer.
  const auto first = requester.GetLotsToBuy(IdOf(Ration), 0), second = requester.GetLotsToBuy(IdOf(Ration), 1);
  // Answers go to the oldest operation first: the lot for 7 to page 0, the lot for 8 to page 1.
  for (const int32_t price : {7, 8}) {
    const auto response = std::make_shared<GetLotsToBuyItemOperationResponse>();
    response->Lots = {Lot(1, price)};
    Answer<GetLotsToBuyItemOperationRequest>(response);
  }
  // The first caller also gets the lot for 8, because its page was overtaken by the later
  // question.
  EXPECT_EQ(PricesOf(first.Result().Lots), std::vector{8});
  EXPECT_EQ(PricesOf(second.Result().Lots), std::vector{8});
}

TEST_F(MarketLotsRequesterTest, EndsWithoutAnAnswer) {
  const auto refused = requester.GetLotsToBuy(IdOf(Ration), 0);
  // The response is of another type than the one asked for, and the requester turns it into an
  // error instead of waiting on.
  Answer<GetLotsToBuyItemOperationRequest>(MarketUnavailableResponse::Create(0));
  EXPECT_EQ(refused.Result().Error, ErrorCodes::ServiceUnavailable);

  // Operations that are dropped because another was refused. Questions are asked once more.
  const auto slots = requester.GetSlots(false);
  // The question is lost with its callback. After Pass a second one is in the queue, and its
  // answer completes the result that was requested before the loss.
  processor.Calls.clear();
  Pass();
  const auto response = std::make_shared<GetSlotsItemOperationResponse>();
  response->SlotsCount = 2;
  Answer<GetSlotsItemOperationRequest>(response);
  EXPECT_EQ(slots.Result().SlotsCount, 2);
  // A cancellation is an action and not a question: when it is dropped, it ends as a failure.
  const auto cancelled = requester.CancelLot(UniqueId::New());
  processor.Calls.clear();
  Pass();
  EXPECT_FALSE(cancelled.Result().Success);
}

TEST_F(MarketLotsRequesterTest, BuysFromPlayers) {
  using Statuses = BuyLotItemOperationResponse::Statuses;
  const MarketLotDto lot = Lot(5, 7);
  const items::ItemPtr item = Show({lot}).Lots[0];
  // Buys through the requester, checks that the wanted count was sent, and answers with the given
  // status.
  const auto buy = [&](int32_t count, Statuses status) {
    const auto bought = requester.BuyLot(lot.Id, count);
    const auto response = std::make_shared<BuyLotItemOperationResponse>();
    response->Status = status;
    EXPECT_EQ(Answer<BuyLotItemOperationRequest>(response)->Count, count);
    return bought.Result();
  };
  EXPECT_TRUE(buy(2, Statuses::Success).Success);
  // The requester lowers the count in both components of the item shown earlier: 5 - 2 = 3.
  EXPECT_EQ(item->GetComponent<MarketLotComponent>()->Count, 3);
  EXPECT_EQ(item->GetComponent<CommodityComponent>()->Count, 3);
  // A failed purchase must leave the 3 units alone, since the next line buys all of them.
  EXPECT_FALSE(buy(1, Statuses::UnknownError).Success);
  EXPECT_TRUE(buy(3, Statuses::Success).Success);
  EXPECT_EQ(item->GetComponent<MarketLotComponent>()->Count, 0);
  // No answer is given: the requester finds the lot used up and reports the error without asking
  // the market.
  EXPECT_EQ(requester.BuyLot(lot.Id, 1).Result().ErrorInfo, ErrorCodes::CantFindLotInMarketCache);

  // The answer lists the lot again with its 5 units, so it can be bought once more.
  Show({lot});
  // Somebody else was faster. The player sees the same error as for a lot that isn't in the cache.
  const auto late = buy(1, Statuses::AlreadyBought);
  EXPECT_FALSE(late.Success);
  EXPECT_EQ(late.ErrorInfo, ErrorCodes::CantFindLotInMarketCache);
  Show({});  // the page is requested again before 30 seconds have passed
}

TEST_F(MarketLotsRequesterTest, BuysFromMerchants) {
  const UniqueId shop = OpenShop({{9, -1}, {12, 2}});
  // Sorted by price: the first is unlimited, the second has 2 units.
  const IMarketRequests::Items lots = Show({}).Lots;
  // A merchant's lot is bought with a different operation, which names the shop and goes to the
  // mailbox. An unlimited count stays at -1; of the 2 units for 12, none is left.
  const auto buy = [&](const items::ItemPtr& lot, int32_t left) {
    const auto bought = requester.BuyLot(lot->Id(), 2);
    lot->GetComponent<CommodityComponent>()->Count = left;  // the buy operation changes the count at once
    const auto request =
        Answer<BuyItemAndSendToMailboxOperationRequest>(std::make_shared<BuyItemAndSendToMailboxOperationResponse>());
    EXPECT_EQ(request->ShopId, shop);
    EXPECT_TRUE(bought.Result().Success);
  };
  buy(lots[0], -1);
  buy(lots[1], 0);
  // Read from the cache without a new request, yet the counts are checked anew, so the lot that
  // has dropped to 0 is left out.
  EXPECT_EQ(PricesOf(requester.GetLotsToBuy(IdOf(Ration), 0).Result().Lots), std::vector{9})
      << "the second lot is sold out";
  EXPECT_TRUE(clientItems.Has(lots[1]->Id())) << "the shop keeps a lot that is sold out";

  // The shop has replaced its goods since the lots were listed.
  clientItems.Find(shop)->Container()->RemoveAllItems();
  // The list still holds the item, but the requester looks for it in the shop, finds nothing and
  // sends no operation.
  EXPECT_EQ(requester.BuyLot(lots[0]->Id(), 1).Result().ErrorInfo, ErrorCodes::CantFindLotInMarketCache);
  EXPECT_TRUE(processor.Calls.empty());
}

TEST_F(MarketLotsRequesterTest, KnowsThePlayersOwnLots) {
  const MarketLotDto lot = Lot(5, 7, wallet.id);
  // Like Show, this throws if the slots come from the cache, so each call proves that they were
  // requested again.
  const auto show = [&] {
    const auto slots = requester.GetSlots(false);
    const auto response = std::make_shared<GetSlotsItemOperationResponse>();
    response->SlotsCount = 2;
    response->Lots = {lot};
    Answer<GetSlotsItemOperationRequest>(response);
    return slots.Result();
  };
  const items::ItemPtr item = show().Lots[0];
  // Served from the cache, as nobody answers an operation here.
  EXPECT_EQ(requester.GetSlots(false).Result().SlotsCount, 2);
  // A change in the list of letters makes the known slots stale.
  events.Publish(items::LetterItemsListChangedEventArgs());
  Pass();
  show();

  // The late cancellation has to come first: it leaves the lot ready to buy, so it can be
  // cancelled again. After the successful one the state is CancelRequested.
  for (const bool isLate : {true, false}) {
    const auto cancelled = requester.CancelLot(lot.Id);
    const auto response = std::make_shared<CancelLotItemOperationResponse>();
    if (isLate) response->Status = CancelLotItemOperationResponse::Statuses::AlreadyBought;
    Answer<CancelLotItemOperationRequest>(response);
    EXPECT_EQ(cancelled.Result().Success, !isLate);
    EXPECT_EQ(item->GetComponent<MarketLotComponent>()->Status,
              isLate ? MarketLotState::ReadyToBuy : MarketLotState::CancelRequested);
  }
  // Cancelling has made the slots stale as well, so they are requested again.
  show();

  // Both answers arrive, but the status decides: Restricted has to end as a failure.
  for (const auto status :
       {PlaceLotItemOperationResponse::Statuses::Restricted, PlaceLotItemOperationResponse::Statuses::Success}) {
    const auto placed = requester.CreateLot({UniqueId::New()}, {5}, Price(7));
    const auto response = std::make_shared<PlaceLotItemOperationResponse>();
    response->Status = status;
    Answer<PlaceLotItemOperationRequest>(response);
    EXPECT_EQ(placed.Result().Success, status == PlaceLotItemOperationResponse::Statuses::Success);
  }
}

TEST_F(MarketLotsRequesterTest, CountsAvailableLots) {
  requester.GetMarketSettings();
  Answer<GetMarketConfigurationItemOperationRequest>(std::make_shared<GetMarketConfigurationItemOperationResponse>());
  // Of these two goods just the unlimited one is available, so the merchants add 1 to each count
  // below.
  OpenShop({{9, -1}, {12, 0}});
  // The market reports 2 lots of players, and the requester adds the merchant's one: 2 + 1 = 3.
  const auto count = [&](const UniqueId& id) {
    const auto counted = requester.GetLotsCount(id);
    const auto response = std::make_shared<GetLotsCountItemOperationResponse>();
    response->Count = 2;
    Answer<GetLotsCountItemOperationRequest>(response);
    return counted.Result().Value;
  };
  EXPECT_EQ(count(IdOf(Ration)), 3);
  EXPECT_EQ(count(IdOf(MarketSupplies)), 3);
  Pass(10);
  EXPECT_EQ(requester.GetLotsCount(IdOf(Ration)).Result().Value, 3) << "a count is kept for 30 seconds";

  // The count of rations is known, that of heirlooms isn't.
  const items::ItemPtr category = clientItems.CreateWithoutRegistration(IdOf(MarketSupplies));
  // The category also lists itself among its entries, so the result has to hold a total for it.
  for (const TestTemplate entry : {MarketSupplies, Heirloom, Ration})
    category->Container()->AddItem(*clientItems.CreateWithoutRegistration(IdOf(entry)));
  const auto inside = requester.GetLotsCountInsideCategory(category);
  const auto response = std::make_shared<GetLotsCountInsideCategoryItemOperationResponse>();
  response->IdToCount[IdOf(Heirloom)] = 4;
  Answer<GetLotsCountInsideCategoryItemOperationRequest>(response);
  // The answer doesn't mention rations, which leaves the merchant's one. The category has 4
  // heirlooms and 1 ration, 5 in all.
  const engine::OrderedMap<UniqueId, int32_t> expected{
      {IdOf(Heirloom), 4}, {IdOf(Ration), 1}, {IdOf(MarketSupplies), 5}};
  EXPECT_EQ(inside.Result().IdToCount, expected);
  // The second call gives the same counts from the cache, and the queue stays empty.
  EXPECT_EQ(requester.GetLotsCountInsideCategory(category).Result().IdToCount, expected);
  EXPECT_TRUE(processor.Calls.empty());
}

TEST(TradersManagerTest, KeepsNamesUntilThereIsANewOne) {
  items::MetaItemsManager items(TestDesignData::Get().Templates);
  TestWallet wallet;
  TradersManager traders(items, TestDesignData::Get().Parameters.GetData(), wallet);
  const UniqueId olga = UniqueId::New();
  // An unknown trader gives an empty result, not an entry with default values.
  EXPECT_FALSE(traders.TryGetTrader(olga));
  traders.UpdateTrader(olga, 4, "Olga");
  // An empty name means that no name was sent: the rating changes from 4 to 4.5 and the old name
  // stays.
  traders.UpdateTrader(olga, 4.5f, "");
  EXPECT_EQ(traders.TryGetTrader(olga)->Nickname, "Olga");
  EXPECT_EQ(traders.TryGetTrader(olga)->Rating, 4.5f);
}

}  // namespace meta::market
