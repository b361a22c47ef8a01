/*
 * Plays both sides of the lobby's shops: the client's manager sends requests to a scripted sender,
 * and the tests answer them with what the meta side's functions return for a test account. Time
 * moves through Pass, which steps the frames, ticks the manager and delivers events. A test
 * usually acts, passes some time so that a request goes out, answers it, and then looks at the
 * manager's shops, details or alerts. The order matters, because an answer needs a request that is
 * already waiting.
 */
#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/api/ShopApi.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/ShopEvents.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "meta/state/ShopComponent.h"
#include "metatest/TestAccountContext.h"
#include "tests/net/ScriptedSender.h"

namespace meta {

namespace {

struct NoNotifications final : IClientNotificationManager {
  // With no stored notifications, the alerts are those that a test activates itself.
  const AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
};

// The client's shops, and the meta side's account with the shops of TestAccount.
class LobbyShopTest : public testing::Test {
 protected:
  LobbyShopTest() {
    // At level 50 the account has both shops; ForgetsAlertsWithTheShop lowers the level to lose
    // the second.
    account.Account.InitializeFrom({.Level = 50, .NextLevelExperienceGoal = 100}, {}, account.ItemsProvider, nullptr);
    people.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                          core::JsonAbstractionSerializer::Form::DesignData));
    // The manager leaves out shops whose NpcBioId isn't in this list.
    people.Load(R"([{"Id": "00000000-0000-0000-000a-000000000001"}])");
  }
  std::vector<ShopDto> Shops() { return ShoppingManagerUtils::GetShops(*context, {}); }
  // The shops are worked out at the moment of the call, so a test first moves the time or changes
  // the level, and then answers.
  void AnswerShops() {
    GetShopsResponse response;
    response.Shops = Shops();
    sender.Answer<GetShopsRequest>(response);
    Pass(0.1f);
  }
  void AnswerDetails() {
    GetShopDetailsResponse response;
    // Answers for the first shop whatever was asked, and needs that shop to have details.
    response.Pricelist = *ShoppingManagerUtils::GetShopDetails(Shops()[0].Id, *context);
    sender.Answer<GetShopDetailsRequest>(response);
    Pass(0.1f);
  }
  void Pass(float seconds) {
    frames.Step(seconds);
    // An answer or event can set off further work in the manager, so short rounds follow the long
    // step. Together they add 3 ms.
    for (int i = 0; i < 3; ++i) {
      manager.Tick();
      events.ProcessEvents(0);
      frames.Step(0.001f);
    }
  }

  engine::TestFrames frames;
  TestAccount account;
  std::shared_ptr<AccountContext> context = account.MakeContext();
  items::MetaItemsManager clientItems{TestDesignData::Get().Templates};
  core::EventManager events;
  net::ScriptedSender<IMetaServiceSender> sender;
  NoNotifications notifications;
  AlertNotificationManager alerts{events, notifications};
  NpcBioDataRepository people;
  // Declared last because it is built from the members above, and so it is destroyed before them.
  LobbyShopManager manager{sender, people, alerts, events};
};

}  // namespace

TEST_F(LobbyShopTest, ShowsTheGoodsOfShops) {
  std::vector<ShopDto> shops = Shops();
  shops.emplace_back(shops[0]).Id = core::UniqueId::New();
  shops.back().NpcBioId = core::UniqueId::New();  // no character has this id
  manager.InitializeFrom(clientItems, shops);
  const core::UniqueId shop = manager.GetFirstShopId();
  // Three shops went in, and the one with the unknown character was dropped.
  EXPECT_EQ(manager.GetShopIds().size(), 2u);
  EXPECT_EQ(manager.GetPreviousShopId(shop), shop);
  EXPECT_TRUE(manager.IsLastShop(manager.GetNextShopId(shop)));

  const auto first = manager.GetShopDetails(shop), second = manager.GetShopDetails(shop);
  Pass(0.1f);
  ASSERT_EQ(sender.Count(), 1u) << "both calls share a request";
  AnswerDetails();
  ASSERT_TRUE(first.Result());
  EXPECT_EQ(first.Result(), second.Result());
  const items::Item& article = *first.Result()->Container()->GetItemAtIndex(0);
  EXPECT_EQ(article.TemplateId(), IdOf(Ration));
  EXPECT_EQ(article.GetComponent<items::CommodityComponent>()->Count, 5);

  // The details are kept until an event asks for an update.
  EXPECT_TRUE(manager.GetShopDetails(shop).IsFinished());
  events.Publish(RequestUpdateShopsEventArgs());
  Pass(0.1f);
  AnswerShops();
  const auto again = manager.GetShopDetails(shop);
  Pass(0.1f);
  AnswerDetails();
  // New details replace the old goods instead of adding to them, so there is still one article.
  EXPECT_EQ(again.Result()->Container()->ItemsCount(), 1);
}

TEST_F(LobbyShopTest, ShopsFollowTheirHours) {
  manager.InitializeFrom(clientItems, Shops());
  const core::UniqueId shop = manager.GetFirstShopId();
  // A little over a minute, after which the client asks whether the shops have changed.
  Pass(61);
  CheckShopsStateApi::Response changed;
  changed.ShopChanged = true;
  sender.Answer<CheckShopsStateApi::Request>(changed);
  Pass(0.1f);
  AnswerShops();
  Pass(3600);
  EXPECT_EQ(manager.TryGetShopDetailsWithoutUpdate(shop)->Shop.Status, ShopStatus::Opened)
      << "the meta side hasn't closed the shop yet";
  AnswerShops();
  EXPECT_EQ(manager.TryGetShopDetailsWithoutUpdate(shop)->Shop.Status, ShopStatus::Closed);
  // This check was sent during the hour. Left waiting, it would spoil the count of zero below.
  sender.Answer<CheckShopsStateApi::Request>();
  const auto details = manager.GetShopDetails(shop);
  Pass(0.1f);
  EXPECT_EQ(sender.Count(), 0u) << "a closed shop has no goods to ask for";
  EXPECT_FALSE(details.Result()->GetComponent<ShopComponent>()->Pricelist);
}

TEST_F(LobbyShopTest, ClosesWhileThePlayerIsBuying) {
  TestAccount player;
  const auto playerContext = player.MakeContext(false);
  const auto operations = ItemsOperationContextFactory::Create(*playerContext, TestDesignData::Get());
  items::NonAuthoritativeItemsOperationProcessor processor(*operations);
  items::Item& money = *player.Items.Create(IdOf(Coins));
  money.GetComponent<items::StackableComponent>()->Quantity = 90;
  ASSERT_TRUE(player.StashItem->Container()->AddItem(money));
  manager.InitializeFrom(player.Items, Shops(), &processor);
  const auto shop = manager.GetShopDetails(manager.GetFirstShopId());
  Pass(0.1f);
  AnswerDetails();

  // Starts here so that it watches the purchase and the closing, not the setup.
  const engine::LogCapture log;
  const auto buy = std::make_shared<BuyItemOperationRequest>();
  buy->ShopId = shop.Result()->Id();
  buy->BuyingItems = {{shop.Result()->Container()->GetItemAtIndex(0)->Id(), 4}};
  bool isRefused = false;
  // The purchase goes through locally and then waits for the meta side, which doesn't answer it in
  // this test. When the shop closes, the waiting purchase has to be refused.
  ASSERT_TRUE(processor.Execute(buy, [&](const auto& result) { isRefused = !result.Success; }));
  Pass(3600);
  AnswerShops();
  EXPECT_TRUE(isRefused);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
}

TEST_F(LobbyShopTest, AsksAgainAfterAMinuteWhenItFails) {
  manager.InitializeFrom(clientItems, Shops());
  // Long enough for the shop to reach its closing time, so a shop list and a check are both
  // waiting for answers.
  Pass(4000);
  sender.Fail<GetShopsRequest>(ErrorInfo::Code::NetworkError);
  Pass(0.1f);
  sender.Answer<CheckShopsStateApi::Request>();
  Pass(50);
  EXPECT_EQ(sender.Count(), 0u);
  EXPECT_EQ(manager.GetShopIds().size(), 2u);
  // 50 and 11 seconds make more than a minute since the failure, so the list is asked for again.
  // Until then the old shops stay.
  Pass(11);
  AnswerShops();
  EXPECT_EQ(manager.TryGetShopDetailsWithoutUpdate(manager.GetFirstShopId())->Shop.Status, ShopStatus::Closed);
}

TEST_F(LobbyShopTest, ForgetsAlertsWithTheShop) {
  std::vector<ShopDto> shops = Shops();
  manager.InitializeFrom(clientItems, shops);
  alerts.ActivateAlert(std::make_shared<UnlockShopNotification>(shops[1].Id));
  // This alert has no shop, so neither the search for a shop with an alert nor the clean-up may
  // trip over it.
  alerts.ActivateAlert(std::make_shared<core::ScriptingGameEventNotification>());
  Pass(0.1f);
  EXPECT_EQ(manager.TryGetFirstShopWithNotification(), shops[1].Id);
  EXPECT_TRUE(manager.HasAlertForNextShop(shops[0].Id));
  EXPECT_FALSE(manager.HasAlertForPreviousShop(shops[1].Id));

  // Level 1 is too low for the second shop, so the next list comes without it and its alert has to
  // go as well.
  account.Account.InitializeFrom({.Level = 1, .NextLevelExperienceGoal = 100}, {}, account.ItemsProvider, nullptr);
  events.Publish(RequestUpdateShopsEventArgs());
  Pass(0.1f);
  AnswerShops();
  EXPECT_FALSE(manager.ContainsShop(shops[1].Id));
  EXPECT_FALSE(alerts.HasAlert<UnlockShopNotification>());
  EXPECT_TRUE(alerts.HasAlert<core::ScriptingGameEventNotification>()) << "an alert that isn't about shops stays";
}

}  // namespace meta
