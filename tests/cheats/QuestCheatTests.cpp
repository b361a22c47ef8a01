/*
 * Checks the cheats that complete quests and move event calendars. The fixture brings an account
 * to a state with three active quests of different kinds, whose ids the tests compare afterwards.
 * Execute runs a cheat on the meta side and passes the answer through JSON, so the tests see what
 * a client would receive. ExecuteLocally then applies such an answer, either to the same account
 * or to a separate client account. The calendar manager, the account and the contexts share the
 * manual clock's time.
 */
#include <gtest/gtest.h>

#include "cheats/QuestCheatOperations.h"
#include "cheats/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ManualClock.h"
#include "engine/types/TypeRegistry.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "metatest/TestAccountContext.h"

namespace cheats {

using core::JsonAbstractionSerializer;
using core::UniqueId;
using engine::Duration;
using meta::TestDesignData;

namespace {

// The same id as in the JSON below, since Calendar looks the calendar up by it.
const UniqueId kCalendar = *UniqueId::Parse("00000000-0000-0000-00ca-000000000001");
// The calendar starts one second after it is set up and has two events with the same quest.
// WithTypeIds replaces the @ name with the type's id before the text is loaded.
constexpr std::string_view kCalendars = R"([{"Id": "00000000-0000-0000-00ca-000000000001",
  "StartDate": {"$type": @RelativeStartDate, "StartAfter": "00:00:01"}, "EventTemplates": [
    {"QuestDescription": {"DataId": "00000000-0000-0000-0006-000000000007"}},
    {"QuestDescription": {"DataId": "00000000-0000-0000-0006-000000000007"}}]}])";

// The account has the quest of a calendar's first day, a dynamic quest and an ordinary one.
class QuestCheatTest : public testing::Test {
 protected:
  QuestCheatTest() {
    RegisterTypes(engine::TypeRegistry::Shared());
    templates.InitializeFrom(
        JsonAbstractionSerializer(TestDesignData::Get().TypeResolver, JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(templates.Load(engine::WithTypeIds(std::string(kCalendars))));
    // The calendars are kept in a component of this module, so it must stand before the first
    // refresh.
    account.Build(meta::NoticeBoard);
    // The first refresh sets the calendar up with its start a second ahead. The clock then moves
    // on by 10 s, so the second refresh finds the start in the past and hands out the first
    // event's quest.
    for (int i = 0; i < 2; ++i) {
      manager.Refresh(*accountContext, engine::UtcNow());
      clock.Advance(Duration::FromSeconds(10));
    }
    EXPECT_EQ(account.Quests.ActiveQuests.size(), 1u);
    calendarQuest = account.Quests.ActiveQuests[0].Id;
    account.Account.UpdateExperience({.Level = 40, .NextLevelExperienceGoal = 100});
    // The refresh appends the dynamic quest, so it is read from the back before the ordinary one
    // is added. The list is then calendar, dynamic, ordinary, and the tests rely on that order.
    dynamicQuest = meta::QuestManagerUtils::GetAccountQuestsAndRefresh(*accountContext).ActiveQuests.back().Id;
    account.Quests.ActiveQuests.push_back(
        meta::QuestFactory::CreateQuestCompressedInInitialState(*TestDesignData::Get().Quests.GetAllData()[0]));
    ordinaryQuest = account.Quests.ActiveQuests.back().Id;
  }

  // Returns the meta side's answer after serialization, null for a refusal.
  template <class Response>
  std::shared_ptr<Response> Execute(items::AbstractCheatOperation& operation) {
    const JsonAbstractionSerializer json(TestDesignData::Get().TypeResolver);
    // Fields that don't survive serialization are missing from the result, as they would be for a
    // client. A refusal comes back as another type, which the cast turns into null.
    const std::string text = json.SerializeObject(operation.ExecuteAuthoritative(*context, nullptr));
    return std::dynamic_pointer_cast<Response>(json.DeserializeObject<items::ItemOperationPtr>(text));
  }
  std::vector<UniqueId> ActiveQuests() const {
    std::vector<UniqueId> ids;
    for (const auto& quest : account.Quests.ActiveQuests) ids.push_back(quest.Id);
    return ids;
  }
  // Looks the calendar up anew at each call, so the tests see its current state. The module and
  // the calendar must exist, as neither result is checked.
  const meta::EventCalendarComponent& Calendar() const {
    return *meta::FindEventCalendar(
        *accountContext->FindShelterModuleWithComponent<meta::EventCalendarsModuleComponent>(), kCalendar);
  }

  engine::ManualClock clock;
  engine::LogCapture log;
  meta::EventCalendarTemplateRepository templates;
  meta::EventCalendarManager manager{templates};
  meta::TestAccount account;
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext();
  // The context gets the fixture's manager, which knows the calendar loaded above.
  std::shared_ptr<items::ItemsOperationContext> context = meta::ItemsOperationContextFactory::Create(
      *accountContext, TestDesignData::Get(), {.EventCalendarManager = &manager});
  UniqueId calendarQuest, ordinaryQuest, dynamicQuest;
};

}  // namespace

TEST_F(QuestCheatTest, EachCheatCompletesItsKindOfQuests) {
  CompleteActiveQuestsCheatOperationRequest ordinary;
  ASSERT_TRUE(Execute<CompleteActiveQuestsCheatOperationResponse>(ordinary)) << log.Text();
  // The cheat for ordinary quests must leave the other two kinds active.
  EXPECT_EQ(ActiveQuests(), (std::vector{calendarQuest, dynamicQuest}));
  ASSERT_EQ(account.Quests.ReadyToGiveRewardQuests.size(), 1u);
  EXPECT_EQ(account.Quests.ReadyToGiveRewardQuests[0].QuestId, ordinaryQuest);

  CompleteDynamicQuestsCheatOperationRequest dynamic;
  // Asks for the replacement within the same operation, so the list has two quests again right
  // after it.
  dynamic.GetNewDynamicQuestInstantly = true;
  ASSERT_TRUE(Execute<CompleteActiveQuestsCheatOperationResponse>(dynamic));
  ASSERT_EQ(ActiveQuests().size(), 2u);
  EXPECT_EQ(ActiveQuests()[0], calendarQuest);
  EXPECT_NE(ActiveQuests()[1], dynamicQuest) << "a new dynamic quest replaces the completed quest";

  CompleteActiveEventCheatOperationRequest event;
  // The second round finds no event quest left. It still succeeds with an empty list and leaves
  // the new dynamic quest alone.
  for (const size_t completed : {1, 0}) {
    const auto response = Execute<CompleteActiveEventCheatOperationResponse>(event);
    ASSERT_TRUE(response);
    EXPECT_EQ(response->CompletedQuests.size(), completed);
    EXPECT_EQ(ActiveQuests().size(), 1u);
  }
}

TEST_F(QuestCheatTest, RewardsComeAtOnceAndAlertsGo) {
  CompleteActiveQuestsAndGetRewardsCheatOperationRequest request;
  const auto response = Execute<CompleteActiveQuestsAndGetRewardsCheatOperationResponse>(request);
  ASSERT_TRUE(response) << log.Text();
  // The rewards are given within the same operation, so the quest doesn't wait among the ready
  // ones but goes on to the completed ones, and a letter arrives.
  EXPECT_TRUE(account.Quests.ReadyToGiveRewardQuests.empty());
  EXPECT_EQ(account.Quests.CompletedQuests.size(), 1u);
  EXPECT_EQ(account.Mailbox.Count(), 1u);

  std::vector<meta::QuestNotificationType> cleared;
  account.Events.Subscribe<meta::ClearNotificationEventArgs>(
      [&](const meta::ClearNotificationEventArgs& eventArgs) {
        const auto* quest = engine::As<meta::QuestNotification>(eventArgs.NotificationData.get());
        ASSERT_TRUE(quest);
        EXPECT_EQ(quest->QuestId, ordinaryQuest);
        EXPECT_EQ(quest->QuestDataId, TestDesignData::Get().Quests.GetAllData()[0]->Id);
        cleared.push_back(quest->Type);
      },
      this);
  // The alerts are cleared when the response is applied locally, so the subscription has to be in
  // place before this call.
  EXPECT_TRUE(response->ExecuteLocally(*context, nullptr));
  // The handler has run only after the events are processed, so the list is checked after this.
  account.Events.ProcessEvents();
  using enum meta::QuestNotificationType;
  // One quest clears two alerts, and they come in this order.
  EXPECT_EQ(cleared, (std::vector{NewQuest, CanGiveItem}));
}

TEST_F(QuestCheatTest, CalendarsMoveByADay) {
  using State = meta::EventCalendarComponent::Event::State;
  StepForwardActiveCalendarCheatOperationRequest request;
  request.StepForwardDelta = Duration::FromDays(1);
  const auto response = Execute<StepForwardActiveCalendarCheatOperationResponse>(request);
  ASSERT_TRUE(response) << log.Text();
  // The first event's quest was still open when its day ended, so the event counts as failed and
  // not as completed.
  EXPECT_EQ(Calendar().Events[0].EventState, State::Failed);
  EXPECT_EQ(Calendar().Events[1].EventState, State::Active);

  meta::TestAccount client;
  // The client's shelter gets the id it has on the meta side but no modules yet.
  client.ShelterItem = client.Items.Create(account.ShelterItem->Id(), IdOf(meta::Shelter));
  const auto clientAccount = client.MakeContext(false);
  const auto clientContext = meta::ItemsOperationContextFactory::Create(*clientAccount, TestDesignData::Get());
  EXPECT_FALSE(response->ExecuteLocally(*clientContext, nullptr)) << "a client without the calendar's module refuses";
  // The module needs the id from the response, by which the client finds the one to update.
  items::Item& module = *client.Items.Create(response->FreshEventCalendarModule.Item.Id, IdOf(meta::NoticeBoard));
  client.ShelterItem->Container()->AddItem(module);
  ASSERT_TRUE(response->ExecuteLocally(*clientContext, nullptr)) << log.Text();
  EXPECT_EQ(meta::FindEventCalendar(module, kCalendar)->Events[1].EventState, State::Active);

  // The second step goes past the last of the two events and completes the calendar.
  ASSERT_TRUE(Execute<StepForwardActiveCalendarCheatOperationResponse>(request));
  EXPECT_EQ(Calendar().CalendarState, meta::EventCalendarState::Completed);
  const Duration delta = Calendar().InitializedLocalDateTimeDelta;
  // The request is still answered without a refusal, so only the unchanged delta shows that
  // nothing was moved.
  ASSERT_TRUE(Execute<StepForwardActiveCalendarCheatOperationResponse>(request));
  EXPECT_EQ(Calendar().InitializedLocalDateTimeDelta, delta) << "a calendar that is over can't be moved";
}

}  // namespace cheats
