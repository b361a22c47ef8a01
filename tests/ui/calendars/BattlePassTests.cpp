/*
 * Tests the daily requests of the event calendar service, and the battle pass screen that works
 * with it. Calendars supplies one calendar, which both fixtures place in a test account. The first
 * fixture moves the clock by hours and counts the requests that reach the meta side. The second
 * sets the calendar's state by hand, connects the screen to a service, and reads its view data
 * after presses and passes. Purchases go to a test store, whose Finish decides how they end.
 */
#include "battle/client/home/MailboxManager.h"
#include "core/time/Scheduler.h"
#include "engine/serial/TypeNames.h"
#include "items/data/RewardData.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/calendars/EventCalendarOperations.h"
#include "tests/battle/client/ClientMetaFixture.h"
#include "tests/ui/items/TestStore.h"
#include "tests/ui/quests/QuestUiFixture.h"
#include "ui/calendars/BattlePassController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"

namespace ui {

using battle::MakePurchaseResultType;
using core::UniqueId;
using engine::Duration;
using meta::EventCalendarComponent;
using meta::EventCalendarRewardType;
using State = EventCalendarComponent::Event::State;

// Design data with a single calendar. It begins an hour after the account has got it.
struct Calendars {
  Calendars() {
    templates.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                             core::JsonAbstractionSerializer::Form::DesignData));
    templates.Load(engine::WithTypeIds(R"([{"Id": "00000000-0000-0000-00ca-000000000001", "BattlePassId": 1,
        "StartDate": {"$type": @RelativeStartDate, "StartAfter": "01:00:00"}}])"));
  }
  // Gives the account the calendar at this time. The account's clock is 5 hours ahead.
  EventCalendarComponent& Give(meta::TestAccount& account, engine::UtcTime utcNow) const {
    // The notice board's module names the template of the calendar item, so the board has to be
    // built first. The component returned belongs to the item put into the board's container, and
    // callers may change it through the reference.
    items::Item& board = account.Build(meta::NoticeBoard);
    const auto& module = *board.GetComponent<meta::EventCalendarsModuleComponent>();
    const items::ItemPtr item = account.Items.Create(module.EventCalendarItemTemplateId());
    EXPECT_TRUE(board.Container()->AddItem(*item));
    auto& calendar = *item->GetComponent<EventCalendarComponent>();
    calendar.InitializeCalendar(templates.GetAllData()[0]->Id, utcNow, Duration::FromHours(5));
    return calendar;
  }

  meta::EventCalendarTemplateRepository templates;
};

// --- Changes of the day

struct UiEventCalendarServiceTest : battle::ClientMetaQuestTest {
  // Lets hours pass, and returns the number of requests to the meta side.
  size_t Wait(double hours) {
    // Clearing first makes the result count this wait alone. The clock jumps by the whole time at
    // once, so a wait across several days isn't played day by day.
    metaSide.operations.clear();
    frames.Clock().Advance(Duration::FromHours(hours));
    // Three rounds leave room for a request, its answer and a repetition within one wait. The
    // scheduler has to tick for the service to get its turn.
    for (int i = 0; i < 3; ++i) {
      metaSide.answer = isRefused ? nullptr : items::SuccessItemOperationResponse::Create(0);
      scheduler.SparseTick(0);
      Step();
    }
    return metaSide.operations.size();
  }
  void Look() {
    // The result is ignored on purpose: asking for the calendar is what lets the service repeat a
    // refused request.
    UnlockedRewardTypes types;
    service.TryGetCurrentCalendarInfo(types);
  }

  // The service below is constructed from these members, so they have to be declared before it;
  // they also outlive it.
  Calendars calendars;
  core::Scheduler scheduler;
  TestStore store;
  bool isRefused = false;
  UiEventCalendarService service{manager,
                                 meta::TestDesignData::Get().Quests,
                                 calendars.templates,
                                 accountManager,
                                 metaSide,
                                 store,
                                 meta::TestDesignData::Get().Templates,
                                 scheduler};
};

TEST_F(UiEventCalendarServiceTest, AsksForEachNewDay) {
  calendars.Give(*this, engine::UtcNow());
  EXPECT_EQ(Wait(0), 0u);
  Look();
  EXPECT_EQ(Wait(0.9), 0u);
  EXPECT_EQ(Wait(0.2), 1u) << "the calendar has begun";
  // Days count from the calendar's start at hour 1. This wait ends at hour 24.9, just before the
  // second day, and the next one at 25.1, just inside it.
  EXPECT_EQ(Wait(23.8), 0u);
  EXPECT_EQ(Wait(0.2), 1u);
  isRefused = true;
  EXPECT_EQ(Wait(24), 1u);
  // A refused request isn't repeated merely because time passes; it takes a Look. A lost answer,
  // tested at the end, is different: there the second request follows within the same wait.
  EXPECT_EQ(Wait(1), 0u);
  Look();
  EXPECT_EQ(Wait(0), 1u) << "the refused request is repeated";
  isRefused = false;
  Look();
  EXPECT_EQ(Wait(0), 1u);
  metaSide.dropsNext = true;
  EXPECT_EQ(Wait(24), 2u) << "a request without an answer is repeated";
}

// --- The screen

struct BattlePassTest : QuestUiTest {
  // The calendar is made active directly, without waiting an hour for its start. Its data and the
  // scope must be complete before the screen is injected and initialized, as the tests read the
  // first selection without a further pass.
  BattlePassTest() {
    accountManager.InitializeFrom(account.Account, &account.Items);
    accountManager.SetAccountContext(accountContext);
    mailbox.Initialize({});
    calendar.CalendarState = meta::EventCalendarState::Active;
    calendar.BattlePassId = 1;
    calendar.CalendarReward = {meta::IdOf(meta::Gift),
                               {{.RewardType = EventCalendarRewardType::Free},
                                {.RequirePurchase = true, .RewardType = EventCalendarRewardType::Premium}}};
    calendar.Events.resize(7);
    for (auto& event : calendar.Events) {
      event.Rewards.Set(EventCalendarRewardType::Free, Reward(meta::Ration));
      event.Rewards.Set(EventCalendarRewardType::Premium, Reward(meta::Rubbish));
    }
    // The fifth of seven events is today's. Its index 4 gives the relative position 4 / 7 that the
    // first test expects.
    calendar.Events[4].EventState = State::Active;

    engine::ScopeBuilder b(questServices.get());
    b.Instance(mailbox);
    b.Instance(service);
    // The shared controllers' default registration doesn't include this controller, so the fixture
    // adds an instance itself.
    b.Instance(*engine::Instantiate(app.LoadTemplate("UI/Items/ItemActionList"), &uiManager.BaseCanvas().Object())
                    ->FindBelow<ItemActionListController>());
    shelter = b.Build();
    InjectScreen(*shelter, screen.Object());
    screen.InitializeFrom({.DataProvider = dataProvider,
                           .AccountContext = *accountContext,
                           .Equipment = account.Loadout,
                           .Inventory = *account.StashItem->Container(),
                           .ItemsCache = itemsCache});
    screen.SetVisible(true);
  }
  // Runs while the members still exist, so the screen lets go before the data provider, the cache
  // and the service given to it are destroyed.
  ~BattlePassTest() override { screen.Shutdown(); }

  static meta::EventRewardTemplate Reward(meta::TestTemplate itemTemplate) {
    const auto things = std::make_shared<items::ItemsRewardData>();
    things->ItemRewards = {{.Count = 3, .ItemTemplateId = meta::IdOf(itemTemplate)}};
    return {{things}};
  }
  UniqueId SelectedTemplate() const { return screen.ViewData().SelectedReward.Item.Value()->TemplateId(); }
  bool CanBuy() const { return screen.ViewData().CanBuyPremium.Value(); }

  Calendars calendars;
  // The initializer puts the calendar into the account before the account context and the service
  // below are created.
  EventCalendarComponent& calendar = calendars.Give(account, engine::UtcNow());
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext(false);
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  ItemsProviderCache itemsCache{account.ItemsProvider, false, account.Items};
  battle::MailboxManager mailbox{sender, events, accountManager};
  battle::Cashier cashier;
  battle::ClientMetaQuestManager questManager{
      {.QuestDataRepository = quests,
       .EventManager = events,
       .AlertNotificationManager = alerts,
       .UiManager = uiManager,
       .FollowingGuidelineRequired = battle::LocalizationConstantsAsset::Instance()->FollowingGuidelineRequired,
       .MetaServiceSender = sender,
       .AuthServiceSender = auth,
       .ItemsManager = account.Items,
       .ItemsOperationProcessor = processor,
       .AccountManager = accountManager,
       .AnalyticManager = analytics.Manager,
       .PaymentService = cashier}};
  core::Scheduler scheduler;
  TestStore store;
  UiEventCalendarService service{questManager, quests, calendars.templates, accountManager,
                                 processor,    store,  design.Templates,    scheduler};
  // Declared after mailbox and service, so the scope that refers to them is destroyed first.
  std::unique_ptr<engine::Scope> shelter;
  BattlePassController& screen =
      *engine::Instantiate(app.LoadTemplate("UI/Screens/BattlePassView"), &uiManager.BaseCanvas().Object())
           ->FindBelow<BattlePassController>();
};

TEST_F(BattlePassTest, ChoosesTheBestRewardOfToday) {
  EXPECT_FLOAT_EQ(screen.ViewData().CurrentEventRelativePosition.Value(), 4.0f / 7);
  EXPECT_EQ(SelectedTemplate(), meta::IdOf(meta::Ration));
  // The flag is set without a purchase, so the event and the pass give the screen the occasion to
  // choose again. The premium reward then wins over the free one.
  calendar.Purchased = true;
  events.Publish(meta::QuestInfoChangedEventArgs(std::make_shared<meta::QuestInfo>()));
  Pass();
  EXPECT_EQ(SelectedTemplate(), meta::IdOf(meta::Rubbish));

  Press("Claim");
  EXPECT_EQ(ShownMessage(), "error-nothing-to-claim");
}

TEST_F(BattlePassTest, BuysThePremiumPartOnce) {
  EXPECT_FALSE(CanBuy());
  // Until the store has loaded, the premium part can't be bought, even though the calendar is
  // active.
  store.Load();
  Pass();
  ASSERT_TRUE(CanBuy());
  EXPECT_TRUE(Press("BuyPremium"));
  Pass();
  EXPECT_FALSE(Press("BuyPremium")) << "a purchase is already running";
  EXPECT_EQ(store.purchases.size(), 1u);

  // NoError alone doesn't mean bought: without an id the purchase counts as cancelled, so the
  // button comes back and no message appears. With an id, as below, the premium part is bought.
  store.Finish(MakePurchaseResultType::NoError);  // the player has cancelled the purchase
  Pass();
  EXPECT_TRUE(CanBuy());
  EXPECT_EQ(ShownMessage(), "");
  EXPECT_TRUE(Press("BuyPremium"));
  store.Finish(MakePurchaseResultType::NoError, UniqueId::New());
  meta::GetAccountInfoResponse info;
  info.AccountDto.ExperienceDto = {.Level = 2, .ExperiencePoints = 50, .NextLevelExperienceGoal = 100};
  // The account request has to be sent before it can be answered, hence a pass on either side of
  // the answer. The 50 points then show that the account took over the experience from the
  // response.
  Pass();
  sender.Answer<meta::GetAccountInfoRequest>(info);  // has the experience of missed days
  Pass(0.5);
  EXPECT_FALSE(CanBuy());
  EXPECT_EQ(account.Account.GetExperience().ExperiencePoints, 50);
}

}  // namespace ui
