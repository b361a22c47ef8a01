/*
 * Tests the client's quest manager while the test plays its partners. Requests wait in a scripted
 * sender until a test answers them or lets them fail. Item operations go to a MetaSide that
 * replies at once, either by carrying them out on the shared account or with a response that the
 * test prepared. Step then runs frames and events, so that answers reach the manager and its
 * events reach the test. The checks look at the manager's quest lists, the reported states and
 * what was sent.
 */
#include <gtest/gtest.h>

#include "../items/operations/IdleProcessor.h"
#include "../net/ScriptedSender.h"
#include "QuietAnalytics.h"
#include "battle/Register.h"
#include "battle/services/IUiManager.h"
#include "battle/shelter/ClientMetaQuestManager.h"
#include "core/events/EventManager.h"
#include "core/events/NetworkProblems.h"
#include "core/time/DateTimeUtils.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/components/BaseComponent.h"
#include "items/components/StackableComponent.h"
#include "items/operations/IItemsOperationProcessor.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/AccountApi.h"
#include "meta/notifications/AlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/QuestNotification.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"

namespace battle {

using core::UniqueId;
using meta::QuestState;

namespace {

// Has the meta side carry out everything at once, but for what the test answers itself.
struct MetaSide final : items::IdleProcessor {
  explicit MetaSide(std::shared_ptr<items::ItemsOperationContext> context) : context(std::move(context)) {}

  bool Execute(const items::ItemOperationPtr& operation, ResultCallback resultCallback,
               const core::ConnectionIdPtr&) override {
    operations.push_back(operation);
    // The exchange clears the answer, so a prepared response serves one operation and the next is
    // carried out for real again.
    const items::ItemOperationPtr response =
        answer ? std::exchange(answer, nullptr) : operation->ExecuteAuthoritative(*context, nullptr);
    if (resultCallback) resultCallback({!items::IsRefusal(response.get()), response});
    return true;
  }
  bool CanExecute(items::AbstractItemOperation&, const core::ConnectionIdPtr&) override { return true; }

  std::shared_ptr<items::ItemsOperationContext> context;
  items::ItemOperationPtr answer;
  std::vector<items::ItemOperationPtr> operations;
};

// Calls back during Pay with the error that the test has set. CanPay doesn't look at it, so a
// failure shows up in the payment and not in the question before it.
struct Cashier final : meta::IPaymentService {
  void Pay(const UniqueId& id, const meta::IPrice&, std::function<void(meta::PaymentResult)> callback) override {
    callback({.Id = id, .Error = error});
  }
  items::ErrorCodes CanPay(const meta::IPrice&) override { return items::ErrorCodes::None; }
  items::ErrorCodes error = items::ErrorCodes::None;
};

// Counts the boxes and keeps the last confirmation, which runs when a test calls it, as if the
// player had pressed the button.
struct Screen final : IUiManager {
  void ShowMessageBox(const MessageBoxConfiguration&, std::function<void()> confirm, bool,
                      std::function<void()>) override {
    ++boxes;
    lastConfirm = std::move(confirm);
  }
  int boxes = 0;
  std::function<void()> lastConfirm;
};

struct NoNotifications final : meta::IClientNotificationManager {
  const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const UniqueId>) override {}
};

// Answers no to each question, so neither modules nor rewards from the mailbox play a part in the
// quests.
struct Shelter final : items::IShelterModuleChecker, meta::IMailboxChecker {
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule&) const override { return false; }
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule&, items::ShelterModuleStatus) const override {
    return false;
  }
  bool IsRewardTakenOrRemoved(const UniqueId&) const override { return false; }
};

// The client of an account that the meta side shares with it: see the test account's quests.
class ClientMetaQuestTest : public testing::Test, public meta::TestAccount {
 protected:
  ClientMetaQuestTest() {
    Account.InitializeFrom({.Level = 2, .NextLevelExperienceGoal = 100}, {}, ItemsProvider, nullptr);
    accountManager.SetAccountContext(context);
    // The account is filled before the manager reads it, and the manager has its quests before it
    // listens to events.
    manager.InitializeFrom(Account, shelter, shelter, meta::QuestManagerUtils::GetAccountQuestsAndRefresh(*context));
    manager.SubscribeToEvents(*context);
    events.Subscribe<meta::QuestProgressChangedEventArgs>([this](const auto& e) { states.push_back(e.State); }, this);
    Step();
  }

  void Step() {
    // A handler may publish further events or wake waiting work, so one round may not be enough.
    // Four rounds take only 0.04 seconds, little against the full seconds that the timer test
    // counts.
    for (int i = 0; i < 4; ++i) {
      frames.Step(0.01);
      events.ProcessEvents(0);
    }
  }
  static UniqueId Data(size_t index) { return meta::TestDesignData::Get().Quests.GetAllData()[index]->Id; }
  UniqueId Put(meta::TestTemplate itemTemplate, int32_t quantity = 1) {
    const items::ItemPtr item = Items.Create(IdOf(itemTemplate));
    // Things that don't stack ignore the quantity.
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
    EXPECT_TRUE(StashItem->Container()->AddItem(*item));
    return item->Id();
  }
  // Accepts the quest on both sides.
  UniqueId Accept(const UniqueId& dataId, bool readyToGiveReward = false) {
    // The order matters: the manager's request has to wait in the sender before it can be
    // answered. In between the quest is accepted in the account itself, and that record makes up
    // the response, so both sides know the same id.
    const auto accepting = manager.AcceptQuest(dataId);
    meta::AcceptQuestResponse response;
    response.AcceptedQuestDto = meta::QuestManagerUtils::AcceptQuest(dataId, *context)->AcceptedQuest;
    response.ReadyToGiveReward = readyToGiveReward;
    sender.Answer<meta::AcceptQuestRequest>(response);
    Step();
    EXPECT_TRUE(accepting.IsFinished());
    return response.AcceptedQuestDto->Id;
  }
  bool HasAlert() const { return alerts.HasAlert<meta::QuestNotification>(meta::QuestNotificationType::CanGiveItem); }

  engine::TestFrames frames;
  engine::LogCapture log;
  core::EventManager events;
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  Screen screen;
  Shelter shelter;
  Cashier cashier;
  const MessageBoxConfiguration followGuideline;
  net::AccountManager accountManager{meta::TestDesignData::Get().Equipments, sender, auth, events, [] {}};
  QuietAnalytics analytics{accountManager};
  std::shared_ptr<meta::AccountContext> context = MakeContext();
  MetaSide metaSide{meta::ItemsOperationContextFactory::Create(*context, meta::TestDesignData::Get())};
  // Declared after what it refers to, so it is built last of them and destroyed before them.
  ClientMetaQuestManager manager{{.QuestDataRepository = meta::TestDesignData::Get().Quests,
                                  .EventManager = events,
                                  .AlertNotificationManager = alerts,
                                  .UiManager = screen,
                                  .FollowingGuidelineRequired = followGuideline,
                                  .MetaServiceSender = sender,
                                  .AuthServiceSender = auth,
                                  .ItemsOperationProcessor = metaSide,
                                  .AccountManager = accountManager,
                                  .AnalyticManager = analytics.Manager,
                                  .PaymentService = cashier}};
  std::vector<QuestState> states;
};

}  // namespace

TEST_F(ClientMetaQuestTest, LeadsThroughAQuest) {
  ASSERT_EQ(manager.GetQuestInfo().AvailableQuests.size(), 1u);
  const std::vector<UniqueId> offer = {Put(meta::Rubbish), Put(meta::Rubbish), Put(meta::Backpack), Put(meta::Rubbish)};
  const UniqueId quest = Accept(Data(0));
  EXPECT_TRUE(manager.GetQuestInfo().AvailableQuests.empty());
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(states, std::vector{QuestState::InProgress});
  EXPECT_TRUE(manager.IsStageCompleted(Data(0), 0));
  EXPECT_FALSE(manager.IsStageCompleted(Data(0), 1));
  EXPECT_TRUE(HasAlert());

  // What isn't asked for ends the offer.
  auto sent = manager.SendItemsToQuest(quest, 0, 0, offer);
  Step();
  EXPECT_TRUE(sent.Result());
  // The two pieces of rubbish before the backpack count. The backpack stops the offer, so the
  // fourth item isn't taken and can be offered again below.
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests[0]->GetObjective(0, 0)->Progress(), 2);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Sending item doesn't match filter type"), 1);

  sent = manager.SendItemsToQuest(quest, 0, 0, {offer[3], Put(meta::Rubbish), Put(meta::Rubbish)});
  Step();
  EXPECT_TRUE(sent.Result());
  EXPECT_FALSE(HasAlert());
  EXPECT_TRUE(manager.IsReadyToGiveReward(Data(0)));
  sender.Answer<meta::GetQuestInfoRequest>(meta::GetQuestInfoResponse());  // asked for the new lists
  Step();
  // The empty answer replaced the client's lists, so the quest is no longer among those ready. Its
  // reward can still be taken below.
  EXPECT_FALSE(manager.IsReadyToGiveReward(Data(0)));

  const auto taken = manager.TakeQuestRewards(quest);
  Step();
  EXPECT_TRUE(taken.Result());
  EXPECT_TRUE(manager.IsCompleted(Data(0)));
}

TEST_F(ClientMetaQuestTest, OffersNoMoreThanIsMissing) {
  meta::AccountQuests quests;
  meta::QuestStateCompressed& state = quests.ActiveQuests.emplace_back(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*meta::TestDesignData::Get().Quests.FindData(Data(3))));
  // With 2 of 10 reached, 8 are missing: the first stack gives 5, the second 3, and the third
  // isn't needed.
  state.Stages[0].Objectives[0].SetAdditional(meta::QuestObjective::kTargetProgressKey, int64_t{10});
  state.Stages[0].Objectives[0].Progress = 2;
  manager.InitializeFrom(Account, shelter, shelter, quests);
  const UniqueId first = Put(meta::Heirloom, 5), second = Put(meta::Heirloom, 5), third = Put(meta::Heirloom, 5);
  const auto response = std::make_shared<meta::SendItemsToQuestOperationResponse>();
  // The meta side takes 7 of the 8 offered. The manager has to go by this answer, so the progress
  // becomes 2 + 7 = 9 and not 10.
  response->TakenItemIds = {{first, 5}, {second, 2}};
  metaSide.answer = response;
  manager.SendItemsToQuest(state.Id, 0, 0, {first, second, third});
  // Operations are recorded during the call, so the request can be looked at before the step.
  const auto* request = engine::As<meta::SendItemsToQuestOperationRequest>(metaSide.operations.back().get());
  ASSERT_TRUE(request);
  EXPECT_EQ(request->ItemIds, (std::vector<core::CountedUniqueId>{{first, 5}, {second, 3}}));
  Step();
  EXPECT_EQ(manager.GetAccountQuests().ActiveQuests[0].Stages[0].Objectives[0].Progress, 9);
}

TEST_F(ClientMetaQuestTest, AsksForNewQuestsOnceTheirTimeHasCome) {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  manager.GetAccountQuests().ClosestForcedRenewTime = now;
  for (const int seconds : {0, 1, 2}) {
    events.Publish(meta::QuestTimeChangedEventArgs(now + engine::Duration::FromSeconds(seconds)));
    Step();
    // At the very time of renewal nothing is sent. One second later a request goes out, and as
    // nobody answers it, the third event doesn't add another: the counts are 0, 1 and 1.
    EXPECT_EQ(sender.Count(), seconds > 0);
  }
  int ticks = 0;
  events.Subscribe<meta::QuestTimeChangedEventArgs>([&](const auto&) { ++ticks; }, this);
  // The steps add up to 0.1, 1.1, 1.6 and 2.2 seconds, so a full second has passed twice. The Step
  // afterwards hands out the events without ticking the manager.
  for (const double seconds : {0.1, 1.0, 0.5, 0.6}) {
    frames.Step(seconds);
    manager.Tick();
  }
  Step();
  EXPECT_EQ(ticks, 2);
}

TEST_F(ClientMetaQuestTest, SomeQuestsAreFinishedAtOnce) {
  Accept(Data(0), true);
  // Acceptance is reported before readiness although both come from one response, and the quest
  // then leaves the active list.
  EXPECT_EQ(states, (std::vector{QuestState::InProgress, QuestState::ReadyToGiveReward}));
  EXPECT_TRUE(manager.GetQuestInfo().ActiveQuests.empty());
  EXPECT_TRUE(manager.IsReadyToGiveReward(Data(0)));
}

TEST_F(ClientMetaQuestTest, AnotherDynamicQuestHasToBePaid) {
  ASSERT_TRUE(manager.GetRefreshPrice());
  const size_t before = metaSide.operations.size();
  // The failed payment has to end the refresh before an operation is sent, so the number of
  // operations stays the same.
  cashier.error = items::ErrorCodes::NotEnoughZazoruInPlayer;
  auto refreshed = manager.RefreshDynamicQuest(UniqueId::New(), 0);
  Step();
  EXPECT_FALSE(refreshed.Result());
  EXPECT_EQ(metaSide.operations.size(), before);

  cashier.error = items::ErrorCodes::None;
  const UniqueId quest = Accept(Data(0));
  const auto response = std::make_shared<meta::RefreshDynamicQuestOperationResponse>();
  response->OldQuestId = quest;
  // The new quest comes from other design data than the old one and has to take its place: one
  // quest stays active.
  response->NewQuest =
      meta::QuestFactory::CreateQuestCompressedInInitialState(*meta::TestDesignData::Get().Quests.FindData(Data(3)));
  metaSide.answer = response;
  refreshed = manager.RefreshDynamicQuest(quest, 0);
  Step();
  EXPECT_TRUE(refreshed.Result());
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests[0]->Id, response->NewQuest.Id);
}

TEST_F(ClientMetaQuestTest, NewBeginningsAndFailedLinksNeedANewLogin) {
  int logins = 0;
  int problems = 0;
  events.Subscribe<meta::RequestReloginEventArgs>([&](const auto&) { ++logins; }, this);
  events.Subscribe<core::CommonNetworkProblemEventArgs>([&](const auto&) { ++problems; }, this);
  auth.isLoggedIn = true;
  meta::RequestPartialWipeEventArgs wipe;
  // Without a message the wipe logs the player out and asks for a login at once. With one, set
  // further down, the login waits until the box is confirmed.
  manager.HandleRequestPartialWipeEventArgs(wipe);
  Step();
  EXPECT_EQ(logins, 1);
  EXPECT_FALSE(auth.isLoggedIn);
  wipe.MessageBeforeWipe = {"Quests", 1};
  manager.HandleRequestPartialWipeEventArgs(wipe);
  Step();
  EXPECT_EQ(logins, 1);
  ASSERT_EQ(screen.boxes, 1);
  screen.lastConfirm();
  Step();
  EXPECT_EQ(logins, 2);

  using Link = meta::FirstLinkToExternalLoginProviderRequest;
  // The code that isn't reported as a problem comes first: problems counts up over both rounds, so
  // it has to be 0 after the first and 1 after the second.
  for (const auto code : {meta::ErrorInfo::Code::ErrorAlreadyProcessed, meta::ErrorInfo::Code::NetworkError}) {
    events.Publish(meta::FirstLinkToExternalLoginProviderOnClientEventArgs());
    Step();
    sender.Fail<Link>(code);
    Step();
    EXPECT_EQ(problems, code == meta::ErrorInfo::Code::NetworkError);
  }
}

}  // namespace battle
