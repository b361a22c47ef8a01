/*
 * Checks the event calendar from its design data through daily quests, rewards and purchase to the
 * copy that a client sees. Calendar builds the design text and Design loads it into the repository
 * that the manager reads. Refresh then moves the clock and lets the manager create calendars or
 * change days. A calendar is an item in the container of the notice board, so that module has to
 * be built first. Rewards arrive as letters, and most checks read the states of the days or the
 * last letter.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ManualClock.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/calendars/EventCalendarFilters.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/calendars/EventCalendarOperations.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "metatest/TestAccountContext.h"

namespace meta {

using core::JsonAbstractionSerializer;
using core::UniqueId;
using engine::Duration;
using engine::LogLevel;
using engine::UtcTime;
using Event = EventCalendarComponent::Event;
using State = Event::State;
using Types = std::vector<EventCalendarRewardType>;

namespace {

// Has to match the id that is written twice in the text of Calendar, once for the calendar itself
// and once in the filter for its paid part.
const UniqueId kCalendar = *UniqueId::Parse("00000000-0000-0000-00ca-000000000001");
constexpr auto kFree = EventCalendarRewardType::Free;
constexpr auto kPremium = EventCalendarRewardType::Premium;

// A calendar with this number of days. Each day pays a ration, and a piece of rubbish to players with the premium part.
std::string Calendar(int days, const std::string& startDate, const std::string& quest = "0006-000000000007",
                     const std::string& freeReward = "18") {
  // The two digits complete the last group of a template id: 18 is the ration and 09 the rubbish.
  // In the same way `quest` completes the id of a quest with its last two groups, and each day
  // gets that same quest.
  const auto things = [](const std::string& itemTemplate) {
    return R"({"Rewards": [{"$type": @ItemsRewardData, "ItemRewards": [
      {"Count": 1, "ItemTemplateId": "00000000-0000-0000-0000-0000000000)" +
           itemTemplate + R"("}]}]})";
  };
  std::string events;
  for (int i = 0; i < days; ++i)
    events += (i ? "," : "") + (R"({"QuestDescription": {"DataId": "00000000-0000-0000-)" + quest) +
              R"("}, "Rewards": {"Free": )" + things(freeReward) + R"(, "Premium": )" + things("09") + "}}";
  // The start date is pasted in as a JSON object, without quotes. With no days the list of event
  // templates stays empty, which is still valid text.
  return R"([{"Id": "00000000-0000-0000-00ca-000000000001", "BattlePassId": 7, "StartDate": )" + startDate +
         R"(, "RewardUnlockRequirements": [{"RewardType": 0}, {"RewardType": 1, "RequirePurchase": true, "Filter":
             {"$type": @EventCalendarPaidFilter, "_eventCalendarTemplateId": "00000000-0000-0000-00ca-000000000001"}}],
           "EventTemplates": [)" +
         events + "]}]";
}
const std::string kAfterASecond = R"({"$type": @RelativeStartDate, "StartAfter": "00:00:01"})";

class EventCalendarTest : public testing::Test {
 protected:
  EventCalendarTest() {
    Design(Calendar(3, kAfterASecond));
    account.Build(NoticeBoard);
  }

  // May be called again in the middle of a test to change the design under a running calendar. The
  // manager was built on this repository and meets the new data at its next refresh.
  void Design(const std::string& text) {
    templates.InitializeFrom(
        JsonAbstractionSerializer(TestDesignData::Get().TypeResolver, JsonAbstractionSerializer::Form::DesignData));
    ASSERT_TRUE(templates.Load(engine::WithTypeIds(text))) << text;
  }
  void Refresh(double days = 0) {
    clock.Advance(Duration::FromDays(days));
    manager.Refresh(*context, engine::UtcNow());
  }
  // Gives the account the calendar and begins its first day.
  void Begin() {
    // Two refreshes are needed: the first gives the account a calendar that starts a second later,
    // and the second, 2.4 hours on, finds the start passed and activates the first day.
    Refresh();
    Refresh(0.1);
  }
  items::Item& Module() const { return *context->FindShelterModuleWithComponent<EventCalendarsModuleComponent>(); }
  EventCalendarComponent& TheCalendar() const { return *FindEventCalendar(Module(), kCalendar); }
  std::vector<State> States() const {
    std::vector<State> states;
    for (const Event& event : TheCalendar().Events) states.push_back(event.EventState);
    return states;
  }
  void FinishQuest(size_t day) {
    // Completes the quest by moving it between the lists, without any progress or reward of its
    // own. The day refers to the id of the started quest, not to the id of its design data, which
    // is the same for each day.
    const UniqueId questId = TheCalendar().Events[day].ActivatedQuestId;
    const auto quest = std::ranges::find(account.Quests.ActiveQuests, questId, &QuestStateCompressed::Id);
    ASSERT_NE(quest, account.Quests.ActiveQuests.end());
    account.Quests.CompletedQuests.push_back({quest->Id, quest->DataId, QuestCompletionType::Fully, {}});
    account.Quests.ActiveQuests.erase(quest);
  }
  bool TakeReward() { return manager.TakeReward(*context, TheCalendar().Owner().Id()).has_value(); }
  bool Buy() { return manager.PurchaseEventCalendar(*context, UniqueId::New(), kCalendar, {}, {}, engine::UtcNow()); }
  // The item templates in the last letter.
  std::vector<UniqueId> LastLetter() const {
    std::vector<UniqueId> things;
    // The mailbox is walked to its end, since the newest letter is the last. An empty mailbox, or
    // a last letter without items, gives an empty list.
    const items::Letter* last = nullptr;
    for (const items::Letter& letter : account.Mailbox) last = &letter;
    if (const auto* reward = last ? last->GetReward<items::ItemsReward>() : nullptr)
      for (const items::ItemWithContainerDto& thing : reward->Items) things.push_back(thing.Item.TemplateId);
    return things;
  }

  // An hour before midnight UTC, so that small time offsets decide which local day it is.
  engine::ManualClock clock{UtcTime::FromDate(2026, 12, 22, 23)};
  engine::LogCapture log;
  EventCalendarTemplateRepository templates;
  // Takes the repository declared above it, so the order of these members matters. The context
  // likewise needs the account to exist.
  EventCalendarManager manager{templates};
  TestAccount account;
  std::shared_ptr<AccountContext> context = account.MakeContext();
};

}  // namespace

TEST_F(EventCalendarTest, CatchesUpOnMissedDays) {
  const struct {
    bool finishesQuest, takesReward;
    State first;
  } cases[] = {{false, false, State::Failed}, {true, false, State::RewardMissed}, {true, true, State::RewardTook}};
  for (const auto& c : cases) {
    Begin();
    EXPECT_EQ(States(), (std::vector{State::Active, State::Initialized, State::Initialized}));
    if (c.finishesQuest) FinishQuest(0);
    // TakeReward is called only in the case that wants it, and there it has to succeed.
    EXPECT_EQ(c.takesReward && TakeReward(), c.takesReward);
    // Two days pass in one refresh. The first day closes according to what was done, the second
    // fails without ever having been active, and the third becomes active at once.
    Refresh(2);
    EXPECT_EQ(States(), (std::vector{c.first, State::Failed, State::Active}));
    ASSERT_EQ(account.Quests.ActiveQuests.size(), 1u) << "only today's quest is active";
    EXPECT_EQ(TheCalendar().GetActiveQuestIds(), std::vector{account.Quests.ActiveQuests[0].Id});
    Refresh(1);
    EXPECT_EQ(TheCalendar().CalendarState, EventCalendarState::Completed);
    EXPECT_FALSE(Buy()) << "a calendar that is over can't be bought";
    EXPECT_TRUE(account.Quests.ActiveQuests.empty());
    // The cases share one account. Without the calendar and its quests the next Begin creates a
    // new calendar, which starts relative to the clock as it then stands.
    Module().Container()->RemoveItem(TheCalendar().Owner());
    account.Quests = {};
  }
}

TEST_F(EventCalendarTest, PaysOnceAndOnlyForAFinishedQuest) {
  Begin();
  EXPECT_FALSE(TakeReward());
  EXPECT_EQ(States()[0], State::Active);
  FinishQuest(0);
  EXPECT_TRUE(TakeReward());
  EXPECT_EQ(LastLetter(), std::vector{IdOf(Ration)});
  EXPECT_FALSE(TakeReward());
  // Exactly one error, from the second attempt after the reward was taken. The refusal before the
  // quest was finished doesn't log this message.
  EXPECT_EQ(log.Count(LogLevel::Error, "No active event"), 1) << log.Text();
  EXPECT_EQ(account.Mailbox.Count(), 1u);
}

TEST_F(EventCalendarTest, PurchaseGivesRewardsOfPastDays) {
  Begin();
  FinishQuest(0);
  EXPECT_TRUE(TakeReward());
  Refresh(1);
  FinishQuest(1);
  EXPECT_TRUE(TakeReward());
  ASSERT_TRUE(Buy());
  // Two letters came from the daily rewards and the third from the purchase. It holds the premium
  // rewards of both past days together.
  EXPECT_EQ(account.Mailbox.Count(), 3u);
  EXPECT_EQ(LastLetter(), (std::vector{IdOf(Rubbish), IdOf(Rubbish)}));
  EXPECT_FALSE(Buy());
  EXPECT_EQ(log.Count(LogLevel::Error, "already purchased"), 1) << log.Text();

  Refresh(1);
  FinishQuest(2);
  EXPECT_TRUE(TakeReward());
  // From now on one letter pays both parts, and the premium one comes first, in the same order as
  // in the list of taken types.
  EXPECT_EQ(LastLetter(), (std::vector{IdOf(Rubbish), IdOf(Ration)}));
  EXPECT_EQ(TheCalendar().Events[2].TookRewardTypes, (Types{kPremium, kFree}));
  QuestManagerUtils::CreateStageProgressChecker(*context);
  EXPECT_EQ(log.Count(LogLevel::Error, "Failed to add quest"), 0) << "calendars repeat their quests";
}

TEST_F(EventCalendarTest, DaysBeginWhenThePlayersDo) {
  // The offset is the player's local time minus UTC. With an offset of 3, 23:00 UTC is already
  // 2:00 on the 23rd, so the day of the 22nd has failed at once. With -3 it is still 23:00 on the
  // 22nd three hours later, and the day is active.
  const struct {
    std::string startDate;
    double offset;
    int hours;  // hours after 22 December 23:00 UTC
    State first;
  } cases[] = {
      // The day lasts 24 hours from the moment when the account gets the calendar.
      {kAfterASecond, 3, 23, State::Active},
      {kAfterASecond, 3, 25, State::Failed},
      // The day lasts from midnight to midnight.
      {R"({"$type": @AbsoluteStartDate, "StartAtUtc": "2026-12-22T00:00:00Z"})", 0, 0, State::Active},
      {R"({"$type": @AbsoluteStartDate, "StartAtUtc": "2026-12-22T00:00:00Z"})", 0, 1, State::Failed},
      {R"({"$type": @AbsoluteStartDate, "StartAtUtc": "2026-12-22T00:00:00Z"})", 3, 0, State::Failed},
      {R"({"$type": @AbsoluteStartDate, "StartAtUtc": "2026-12-22T00:00:00Z"})", -3, 3, State::Active},
  };
  for (const auto& c : cases) {
    // Starts again at 23:00 for each case, and a new player keeps the calendars of the cases
    // apart.
    const engine::ManualClock now(UtcTime::FromDate(2026, 12, 22, 23));
    TestAccount player;
    player.Build(NoticeBoard);
    const auto playerContext = player.MakeContext();
    playerContext->LastLoginLocalDateTimeDelta = Duration::FromHours(c.offset);
    Design(Calendar(3, c.startDate));
    manager.Refresh(*playerContext, engine::UtcNow());
    // The two extra seconds get past the start delay of one second, and past midnight in the case
    // that ends exactly there. After 23 hours the relative day still has most of an hour left,
    // after 25 it is over.
    manager.Refresh(*playerContext, engine::UtcNow() + Duration::FromHours(c.hours) + Duration::FromSeconds(2));
    const items::Item& module = *playerContext->FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
    EXPECT_EQ(FindEventCalendar(module, kCalendar)->Events.at(0).EventState, c.first) << &c - cases;
  }
  // Three designs that must not give a calendar: one without days, one that is disabled and one
  // that starts an hour after the fixture's time.
  Design(Calendar(0, kAfterASecond));
  Refresh();
  Design(Calendar(3, R"({"$type": @DisabledStartDate})"));
  Refresh();
  Design(Calendar(3, R"({"$type": @AbsoluteStartDate, "StartAtUtc": "2026-12-23T00:00:00Z"})"));
  Refresh();
  EXPECT_EQ(Module().Container()->ItemsCount(), 0);
}

TEST_F(EventCalendarTest, GoesOnWhenAQuestIsThereAgain) {
  Begin();
  // No quest can be started from this id. The first day still fails when it is over, but the
  // second stays initialized instead of becoming active.
  Design(Calendar(3, kAfterASecond, "0006-999999999999"));
  Refresh(1);
  EXPECT_EQ(States(), (std::vector{State::Failed, State::Initialized, State::Initialized}));
  Design(Calendar(3, kAfterASecond));
  // The day that couldn't begin is now over and counts as failed. The calendar goes on with the
  // third day and doesn't make up for the lost one.
  Refresh(1);
  EXPECT_EQ(States(), (std::vector{State::Failed, State::Failed, State::Active}));
}

TEST_F(EventCalendarTest, DesignChangesKeepBoughtAndTakenRewards) {
  Begin();
  FinishQuest(0);
  EXPECT_TRUE(TakeReward());
  ASSERT_TRUE(Buy());
  std::string changed = Calendar(3, kAfterASecond, "0006-000000000007", "08");
  // The free reward was changed through the argument, the premium one is changed here from 09 to
  // 07. The closing quote in the search makes sure that the digits end the id, and replacing ten
  // characters leaves it in place. The loop ends because the new text no longer matches.
  for (size_t at; (at = changed.find("0000000009\"")) != std::string::npos;) changed.replace(at, 10, "0000000007");
  Design(changed);
  Refresh();
  // Reads the reward from the account's calendar, not from the design. Only the free reward of the
  // second day follows the change, as it was neither taken nor bought.
  const auto pays = [&](size_t day, EventCalendarRewardType type) {
    const auto& reward = *TheCalendar().Events[day].Rewards.Find(type)->Rewards[0];
    return engine::As<items::ItemsRewardData>(&reward)->ItemRewards[0].ItemTemplateId;
  };
  EXPECT_EQ(pays(0, kFree), IdOf(Ration)) << "the taken reward stays";
  EXPECT_EQ(pays(1, kFree), IdOf(Heirloom));
  EXPECT_EQ(pays(1, kPremium), IdOf(Rubbish)) << "the bought reward stays";
  EXPECT_EQ(TheCalendar().CalendarReward.RewardUnlockRequirements.size(), 2u);
}

TEST_F(EventCalendarTest, ClientsMirrorTheCalendar) {
  const auto server =
      ItemsOperationContextFactory::Create(*context, TestDesignData::Get(), {.EventCalendarManager = &manager});
  TestAccount clientAccount;
  // The shelter and, below, its module get the ids they have on the server. The replies name items
  // by id, so the client has to find its own counterparts under the same ones.
  clientAccount.ShelterItem = clientAccount.Items.Create(account.ShelterItem->Id(), IdOf(Shelter));
  const auto clientContext = clientAccount.MakeContext(false);
  const auto client = ItemsOperationContextFactory::Create(*clientContext, TestDesignData::Get());
  clientAccount.ShelterItem->Container()->AddItem(*clientAccount.Items.Create(Module().Id(), IdOf(NoticeBoard)));
  const items::Item& clientModule = *clientContext->FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
  // Sends the request through serialization, as a client does.
  const auto send = [&](items::AbstractItemOperation& request) {
    // The server carries out the request, and its reply goes to text and back. What the client
    // then executes shares no objects with the server, so a field that isn't serialized would be
    // missed here.
    const JsonAbstractionSerializer json(TestDesignData::Get().TypeResolver);
    return json.DeserializeObject<items::ItemOperationPtr>(
        json.SerializeObject(request.ExecuteAuthoritative(*server, nullptr)));
  };

  Begin();
  RefreshEventCalendarModuleOperationRequest refresh;
  ASSERT_TRUE(send(refresh)->ExecuteLocally(*client, nullptr)) << log.Text();
  const EventCalendarComponent& seen = *FindEventCalendar(clientModule, kCalendar);
  EXPECT_EQ(seen.CalendarState, EventCalendarState::Active);
  EXPECT_EQ(seen.InitializedAtUtc, TheCalendar().InitializedAtUtc);
  EXPECT_EQ(seen.BattlePassId, 7);

  FinishQuest(0);
  // The id comes from the client's copy and is used on the server, so this works only if the
  // mirrored calendar item keeps its id.
  TakeEventCalendarRewardOperationRequest take(seen.Owner().Id());
  ASSERT_TRUE(send(take)->ExecuteLocally(*client, nullptr)) << log.Text();
  const Event& today = FindEventCalendar(clientModule, kCalendar)->Events.at(0);
  // The reward is taken while the day is still running, hence this state. A day that is over shows
  // RewardTook instead.
  EXPECT_EQ(today.EventState, State::ActiveAndRewardTook);
  EXPECT_EQ(today.TookRewardTypes, Types{kFree});
  EXPECT_EQ(today.Rewards.Count(), 2u);
  // The quest was finished on the server only, so the reply to the reward request has to carry the
  // completed quest as well.
  EXPECT_EQ(clientAccount.Quests.CompletedQuests.size(), 1u);
  // A repeated request is answered with a refusal, which survives serialization like any other
  // reply.
  EXPECT_TRUE(items::IsRefusal(send(take).get()));
}

}  // namespace meta
