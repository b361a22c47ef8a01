/*
 * Checks how the client's quest manager keeps its quests in step with the meta side: accepting,
 * handing over items, rewards, renewal, paid replacement and account wipes. A test usually acts on
 * the manager or publishes an event, calls Step, answers the waiting request or lets MetaSide
 * answer the operation, and calls Step again before it looks at the result. Some tests change the
 * design data that all tests share. They must put it back at the end, so they use EXPECT rather
 * than ASSERT in between, as a failed ASSERT would leave the test before that.
 */
#include "ClientMetaFixture.h"
#include "core/events/NetworkProblems.h"
#include "core/time/DateTimeUtils.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/AccountApi.h"
#include "meta/events/TrustedEvents.h"
#include "meta/quests/QuestModifiers.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/shelter/ShelterEvents.h"

namespace battle {

using core::UniqueId;
using meta::QuestState;

TEST_F(ClientMetaQuestTest, LeadsThroughAQuest) {
  ASSERT_EQ(manager.GetQuestInfo().AvailableQuests.size(), 1u);
  const std::vector<UniqueId> offer = {Put(meta::Rubbish), Put(meta::Rubbish), Put(meta::Backpack), Put(meta::Rubbish)};
  const UniqueId quest = Accept(Data(0));
  EXPECT_TRUE(manager.GetQuestInfo().AvailableQuests.empty());
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(states, std::vector{QuestState::InProgress});
  // Number 0 passes before any item has been handed over, so this check doesn't wait for the
  // objectives of the stage with that number.
  EXPECT_TRUE(manager.IsStageCompleted(Data(0), 0));
  EXPECT_FALSE(manager.IsStageCompleted(Data(0), 1));
  EXPECT_TRUE(HasAlert());

  // An item that the quest doesn't ask for ends the offer.
  auto sent = manager.SendItemsToQuest(quest, 0, 0, offer);
  Step();
  // A hand-over that ends early still succeeds: the two pieces of rubbish before the backpack
  // count, and offer[3] behind it stays with the player.
  EXPECT_TRUE(sent.Result());
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests[0]->GetObjective(0, 0)->Progress(), 2);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Sending item doesn't match filter type"), 1);

  // The leftover piece and two new ones raise the progress from 2 to 5, which completes the
  // objective and ends the alert.
  sent = manager.SendItemsToQuest(quest, 0, 0, {offer[3], Put(meta::Rubbish), Put(meta::Rubbish)});
  Step();
  EXPECT_TRUE(sent.Result());
  EXPECT_FALSE(HasAlert());
  EXPECT_TRUE(manager.IsReadyToGiveReward(Data(0)));
  sender.Answer<meta::GetQuestInfoRequest>(meta::GetQuestInfoResponse());  // the manager asks for the new quests
  Step();
  EXPECT_FALSE(manager.IsReadyToGiveReward(Data(0)));

  // The rewards can be taken by the quest's id although the client has just stopped listing the
  // quest as ready.
  const auto taken = manager.TakeQuestRewards(quest);
  Step();
  EXPECT_TRUE(taken.Result());
  EXPECT_TRUE(manager.IsCompleted(Data(0)));
}

TEST_F(ClientMetaQuestTest, BothSidesKnowARunningQuestByOneId) {
  // Makes the manager handle the end of some other quest, to show what that does to the quests
  // beside it. The timed quest goes straight into the manager's own list, and an event one second
  // ahead of now ends it. Since running refers to that list, the count sees the removal.
  const auto moveAnotherQuest = [&] {
    const meta::QuestDataRepository& data = meta::TestDesignData::Get().Quests;
    const meta::QuestPtr timed = meta::QuestFactory::CreateQuestFrom(
        meta::QuestFactory::CreateQuestCompressedInInitialState(*data.FindData(Data(5))), data);
    timed->GetObjective(0, 0)->Initialize();
    std::vector<meta::QuestStateCompressed>& running = manager.GetAccountQuests().ActiveQuests;
    running.push_back(meta::QuestFactory::CreateStateFrom(*timed));
    events.Publish(meta::QuestTimeChangedEventArgs(core::DateTimeUtils::UtcNow() + 1.0));
    Step();
    EXPECT_EQ(std::ranges::count(running, timed->Id, &meta::QuestStateCompressed::Id), 0) << "the quest's time is over";
  };
  // The end of the other quest must neither offer the accepted quest again nor change its id, and
  // it needs no request.
  const UniqueId quest = Accept(Data(0));
  moveAnotherQuest();
  EXPECT_TRUE(manager.GetQuestInfo().AvailableQuests.empty());
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests[0]->Id, quest);
  EXPECT_EQ(sender.Count(), 0u);

  // The next quest accepts itself on each side, with an id of its own.
  for (meta::AccountQuests* quests : {&manager.GetAccountQuests(), &served.Quests}) {
    quests->ActiveQuests.clear();
    quests->CompletedQuests = {{quest, Data(0)}};
  }
  moveAnotherQuest();
  // The client already runs the next quest under an id that it made itself. The answer below has
  // to replace that quest: one quest remains, now with the id from the meta side.
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  meta::GetQuestInfoResponse response;
  response.AccountQuests = meta::QuestManagerUtils::GetAccountQuestsAndRefresh(*server);
  sender.Answer<meta::GetQuestInfoRequest>(response);
  Step();
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests[0]->Id, served.Quests.ActiveQuests.at(0).Id);
  EXPECT_EQ(sender.Count(), 0u);
}

TEST_F(ClientMetaQuestTest, QuestHandOverSendsOnlyTheMissingCount) {
  meta::AccountQuests quests;
  meta::QuestStateCompressed& state = quests.ActiveQuests.emplace_back(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*meta::TestDesignData::Get().Quests.FindData(Data(3))));
  // With a target of 10 and a progress of 2, 8 items are missing. The stacks of 5 are used in
  // order, so the request names 5 of the first and 3 of the second and leaves out the third.
  state.Stages[0].Objectives[0].SetAdditional(meta::QuestObjective::kTargetProgressKey, int64_t{10});
  state.Stages[0].Objectives[0].Progress = 2;
  manager.InitializeFrom(Account, shelter, shelter, quests);
  const UniqueId first = Put(meta::Heirloom, 5), second = Put(meta::Heirloom, 5), third = Put(meta::Heirloom, 5);
  const auto response = std::make_shared<meta::SendItemsToQuestOperationResponse>();
  // The meta side takes one item less than requested. The progress follows this answer and becomes
  // 2 + 5 + 2 = 9, not the 10 that the client asked for.
  response->TakenItemIds = {{first, 5}, {second, 2}};
  metaSide.answer = response;
  manager.SendItemsToQuest(state.Id, 0, 0, {first, second, third});
  // Read before Step, since the operation reaches MetaSide within the call above.
  const auto* request = engine::As<meta::SendItemsToQuestOperationRequest>(metaSide.operations.back().get());
  ASSERT_TRUE(request);
  EXPECT_EQ(request->ItemIds, (std::vector<core::CountedUniqueId>{{first, 5}, {second, 3}}));
  Step();
  EXPECT_EQ(manager.GetAccountQuests().ActiveQuests[0].Stages[0].Objectives[0].Progress, 9);
}

TEST_F(ClientMetaQuestTest, AStageSpeaksOnceThoughItsQuestIsFetchedAgain) {
  auto& data = const_cast<meta::QuestData&>(meta::TestDesignData::Get().Quests.GetData(Data(0)));
  const auto former = data.Stages[0].ScriptingEvents;
  const auto speech = std::make_shared<meta::StageScriptingEvents>();
  speech->EventsOnActivation = {std::make_shared<meta::MoveItemsToInventoryAfterSessionEventArgs>()};
  // Has to be in place before Accept, because accepting the quest activates its first stage.
  data.Stages[0].ScriptingEvents = speech;
  int heard = 0;
  events.Subscribe<meta::MoveItemsToInventoryAfterSessionEventArgs>([&](const auto&) { ++heard; }, this);
  Accept(Data(0));
  // The stage reaches the client three times, once by accepting and twice by these answers, but
  // its event may be heard just once.
  for (int i = 0; i < 2; ++i) {
    events.Publish(meta::RequestGetQuestInfoEventArgs());
    Step();
    meta::GetQuestInfoResponse response;
    response.AccountQuests = server->GetAccountQuests();
    sender.Answer<meta::GetQuestInfoRequest>(response);
    Step();
  }
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(heard, 1);
  data.Stages[0].ScriptingEvents = former;
}

TEST_F(ClientMetaQuestTest, AsksForTheQuestsWhenTheMetaServicesMissAStep) {
  auto& data = const_cast<meta::QuestData&>(meta::TestDesignData::Get().Quests.GetData(Data(0)));
  const auto former = data.Stages[0].Objectives;
  data.Stages[0].Objectives = {std::make_shared<meta::UiWindowInteractObjective>()};
  Accept(Data(0));
  // MetaSide still records the operation but neither carries it out nor calls back, so the client
  // moves ahead while the meta side's quest stays where it was.
  metaSide.dropsNext = true;
  events.Publish(meta::UiWindowInteractEventArgs(0, meta::UiWindowInteractionType::Open));
  Step();
  EXPECT_TRUE(manager.IsReadyToGiveReward(Data(0)));
  meta::GetQuestInfoResponse response;
  response.AccountQuests = server->GetAccountQuests();
  // The test publishes nothing to ask for this; the manager has sent the request by itself. The
  // answer holds the older state, and the client has to go back to it.
  sender.Answer<meta::GetQuestInfoRequest>(response);
  Step();
  EXPECT_FALSE(manager.IsReadyToGiveReward(Data(0))) << "the player can open the window again";
  data.Stages[0].Objectives = former;
}

TEST_F(ClientMetaQuestTest, AsksForNewQuestsOnceTheirTimeHasCome) {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  manager.GetAccountQuests().ClosestForcedRenewTime = now;
  // At 0 seconds the time only equals the renewal time, which isn't enough. At 1 second one
  // request goes out, and at 2 seconds there is still one, because the first hasn't been answered.
  for (const int seconds : {0, 1, 2}) {
    events.Publish(meta::QuestTimeChangedEventArgs(now + engine::Duration::FromSeconds(seconds)));
    Step();
    EXPECT_EQ(sender.Count(), seconds > 0);
  }
  // The client asks for the player's experience, too: finished daily quests give their rewards when their time is over.
  sender.Answer<meta::GetQuestInfoRequest>();
  Step();
  EXPECT_TRUE(sender.Next<meta::GetAccountInfoRequest>());
  int ticks = 0;
  events.Subscribe<meta::QuestTimeChangedEventArgs>([&](const auto&) { ++ticks; }, this);
  // The four frames add up to 2.2 seconds but bring two time events, so Tick doesn't publish the
  // time on each call.
  for (const double seconds : {0.1, 1.0, 0.5, 0.6}) {
    frames.Step(seconds);
    manager.Tick();
  }
  Step();
  EXPECT_EQ(ticks, 2);
}

TEST_F(ClientMetaQuestTest, SomeQuestsAreFinishedAtOnce) {
  Accept(Data(0), true);
  // Both states have to be reported, although the quest arrives with its progress complete and is
  // never listed as active.
  EXPECT_EQ(states, (std::vector{QuestState::InProgress, QuestState::ReadyToGiveReward}));
  EXPECT_TRUE(manager.GetQuestInfo().ActiveQuests.empty());
  EXPECT_TRUE(manager.IsReadyToGiveReward(Data(0)));
  EXPECT_EQ(manager.GetQuestInfo().ReadyToGiveRewardQuests.at(0).CompletionType, meta::QuestCompletionType::Fully)
      << "the reward depends on it";
}

TEST_F(ClientMetaQuestTest, AnotherDynamicQuestHasToBePaid) {
  ASSERT_TRUE(manager.GetRefreshPrice());
  const size_t before = metaSide.operations.size();
  cashier.error = items::ErrorCodes::NotEnoughZazoruInPlayer;
  // The payment is checked before anything else leaves the client: the call fails and no operation
  // reaches MetaSide, even though the quest id is unknown.
  auto refreshed = manager.RefreshDynamicQuest(UniqueId::New(), 0);
  Step();
  EXPECT_FALSE(refreshed.Result());
  EXPECT_EQ(metaSide.operations.size(), before);

  cashier.error = items::ErrorCodes::None;
  const UniqueId quest = Accept(Data(0));
  const auto response = std::make_shared<meta::RefreshDynamicQuestOperationResponse>();
  response->OldQuestId = quest;
  response->NewQuest =
      meta::QuestFactory::CreateQuestCompressedInInitialState(*meta::TestDesignData::Get().Quests.FindData(Data(3)));
  // Set right before the call, because MetaSide gives it to whichever operation comes next.
  metaSide.answer = response;
  int changes = 0;
  events.Subscribe<meta::QuestInfoChangedEventArgs>([&](const auto&) { ++changes; }, this);
  refreshed = manager.RefreshDynamicQuest(quest, 0);
  Step();
  EXPECT_TRUE(refreshed.Result());
  ASSERT_EQ(manager.GetQuestInfo().ActiveQuests.size(), 1u);
  EXPECT_EQ(manager.GetQuestInfo().ActiveQuests[0]->Id, response->NewQuest.Id);
  EXPECT_EQ(changes, 1);
}

TEST_F(ClientMetaQuestTest, TheMetaSideLearnsOfTheClickThatWipesTheAccount) {
  auto& data = const_cast<meta::QuestData&>(meta::TestDesignData::Get().Quests.GetData(Data(0)));
  // A copy of the whole quest, since both its objectives and its modifiers change below.
  const meta::QuestData former = data;
  data.Stages[0].Objectives = {std::make_shared<meta::UiWindowInteractObjective>()};
  const auto wipe = std::make_shared<meta::RequestPartialWipeOnQuestCompleted>();
  wipe->CompletionTypeToParameter.Set(meta::QuestCompletionType::Fully, {});
  data.Modifiers = {wipe};
  Accept(Data(0));
  const size_t before = metaSide.operations.size();
  events.Publish(meta::UiWindowInteractEventArgs());
  Step();
  EXPECT_TRUE(context->PartialWipeRequested);
  // The click completes the quest and thereby requests the wipe, but it must still reach the meta
  // side, as exactly one operation.
  EXPECT_EQ(metaSide.operations.size(), before + 1);
  data = former;
}

TEST_F(ClientMetaQuestTest, NewBeginningsAndFailedLinksNeedANewLogin) {
  int logins = 0;
  int problems = 0;
  events.Subscribe<meta::RequestReloginEventArgs>([&](const auto&) { ++logins; }, this);
  events.Subscribe<core::CommonNetworkProblemEventArgs>([&](const auto&) { ++problems; }, this);
  auth.isLoggedIn = true;
  meta::RequestPartialWipeEventArgs wipe;
  // Without a message the wipe logs the player out and asks for a new login at once. With a
  // message, as below, the login has to wait until the player confirms the box.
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
  // The order matters because problems keeps counting: the code that isn't reported comes first
  // and leaves 0, then the network error makes it 1.
  for (const auto code : {meta::ErrorInfo::Code::ErrorAlreadyProcessed, meta::ErrorInfo::Code::NetworkError}) {
    events.Publish(meta::FirstLinkToExternalLoginProviderOnClientEventArgs());
    Step();
    sender.Fail<Link>(code);
    Step();
    EXPECT_EQ(problems, code == meta::ErrorInfo::Code::NetworkError);
  }
}

}  // namespace battle
