/*
 * Drives the quest rules through the same calls the game uses: a refresh of the account, the
 * acceptance of a quest, and item operations run with authority. QuestManagerUtils works on the
 * context, the operations run on an ItemsOperationContext made from it, and both change the one
 * set of quests, items, mailbox and notifications that the fixture inherits from TestAccount.
 * Progress that depends on events needs a QuestEventHandler subscribed beforehand and a call of
 * ProcessEvents afterwards. Some tests edit the shared design data and have to put it back before
 * they end.
 */
#include <gtest/gtest.h>

#include "engine/serial/Json.h"
#include "engine/serial/TypeNames.h"
#include "items/account/AccountCounters.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/QuestEventHandler.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/QuestModifiers.h"
#include "meta/quests/QuestOperations.h"
#include "meta/quests/QuestUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/ItemPlaceObjectives.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// Uses the quests of TestAccount: the first asks for rubbish, the second gives rubbish, the third needs played raids.
class QuestRulesTest : public testing::Test, public TestAccount {
 protected:
  // The member initializers further down run before this body, so context and operations already
  // exist when the account gets its level.
  QuestRulesTest() { Account.InitializeFrom({.Level = 2, .NextLevelExperienceGoal = 100}, {}, ItemsProvider, nullptr); }
  // Quests are addressed by their position in the design data, so reordering the test quests
  // changes what the tests below mean.
  static core::UniqueId Data(size_t index) { return TestDesignData::Get().Quests.GetAllData()[index]->Id; }
  // The numbers of available, active, ready and completed quests, each as a digit.
  std::string Lists() const {
    // The counts are simply strung together, so the text can be read by position only while each
    // list holds fewer than ten quests. "0101" means one active and one completed quest.
    std::string text;
    for (const size_t count : {Quests.AvailableQuestsDataId.size(), Quests.ActiveQuests.size(),
                               Quests.ReadyToGiveRewardQuests.size(), Quests.CompletedQuests.size()})
      text += std::to_string(count);
    return text;
  }
  // Empties the list as it reads it, so a call returns only what was announced since the previous
  // one.
  std::vector<QuestNotificationType> TakeNotifications() {
    std::vector<QuestNotificationType> types;
    for (const Notification& notification : Notifications.Notifications)
      types.push_back(engine::As<QuestNotification>(notification.Data.get())->Type);
    Notifications.Notifications.clear();
    return types;
  }
  // Creates the item and lays it in the stash, where an operation can find it by the returned id.
  // A stash without room fails the test but still returns an id.
  core::UniqueId Put(TestTemplate itemTemplate) {
    const items::ItemPtr item = Items.Create(IdOf(itemTemplate));
    EXPECT_TRUE(StashItem->Container()->AddItem(*item));
    return item->Id();
  }
  // A refused request still returns an operation. Callers tell the two apart with IsRefusal, or
  // cast the result to the response type they expect.
  template <class Request>
  items::ItemOperationPtr Execute(Request request) {
    return request.ExecuteAuthoritative(*operations, nullptr);
  }

  // Must stay above operations: members are initialized in the order of declaration, and the next
  // initializer dereferences this pointer.
  std::shared_ptr<AccountContext> context = MakeContext();
  std::shared_ptr<items::ItemsOperationContext> operations =
      ItemsOperationContextFactory::Create(*context, TestDesignData::Get());
};

}  // namespace

// One long walk in which each part starts from the state the part before left, so its steps can't
// be reordered.
TEST_F(QuestRulesTest, LeadsFromOneQuestToTheNext) {
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_EQ(Lists(), "1000");
  EXPECT_EQ(Quests.SpoilerQuestDataId, Data(2));
  EXPECT_EQ(TakeNotifications(), std::vector{QuestNotificationType::NewQuest});
  // Acceptance works only for a quest that is on offer. The second quest isn't yet, so the result
  // is empty and the lists stay as they were.
  EXPECT_FALSE(QuestManagerUtils::AcceptQuest(Data(1), *context));
  const std::optional<AcceptQuestResult> accepted = QuestManagerUtils::AcceptQuest(Data(0), *context);
  ASSERT_TRUE(accepted);
  EXPECT_EQ(Lists(), "0100");
  const core::UniqueId quest = accepted->AcceptedQuest.Id;

  // The quest takes five pieces of rubbish: it refuses the backpack and the sixth piece.
  std::vector<core::CountedUniqueId> offer = {{Put(Backpack), 1}};
  // The refused backpack stays in the stash and at index 0 of the offer, which puts the six pieces
  // of rubbish at indices 1 to 6.
  EXPECT_TRUE(items::IsRefusal(Execute(SendItemsToQuestOperationRequest(quest, offer)).get()));
  for (int i = 0; i < 6; ++i) offer.push_back({Put(Rubbish), 1});
  // Names the first piece a second time, at index 7. A repeated id must not be counted or taken
  // twice.
  offer.push_back({offer[1].Value, 1});
  const auto sent =
      engine::As<SendItemsToQuestOperationResponse>(Execute(SendItemsToQuestOperationRequest(quest, offer)));
  ASSERT_TRUE(sent);
  // Indices 1 to 5 are taken: the offer is used in its order until the target of five is reached.
  EXPECT_EQ(sent->TakenItemIds, std::vector(offer.begin() + 1, offer.begin() + 6));
  // Seven items were put in and five were taken, which leaves the backpack and the sixth piece.
  EXPECT_EQ(StashItem->Container()->ItemsCount(), 2);
  // An item that a quest has taken can't be put back into the stash.
  StashItem->Container()->SetInspected(true);
  EXPECT_TRUE(items::IsRefusal(Execute(items::AddItemOperation(offer[1].Value, StashItem->Id())).get()));
  // The quest has left the active list but isn't completed yet: it waits here until its reward is
  // taken.
  EXPECT_EQ(Lists(), "0010");
  EXPECT_EQ(TakeNotifications(), std::vector{QuestNotificationType::Completed});

  // The reward comes once. It unlocks the next quest, which is accepted automatically.
  const auto paid = engine::As<TakeQuestRewardOperationResponse>(Execute(TakeQuestRewardOperationRequest(quest)));
  ASSERT_TRUE(paid);
  EXPECT_EQ(paid->UpdateExperienceResults.size(), 1);
  EXPECT_TRUE(items::IsRefusal(Execute(TakeQuestRewardOperationRequest(quest)).get()));
  // The paid quest is now completed, and the second is active without a call of AcceptQuest.
  EXPECT_EQ(Lists(), "0101");
  // The reward arrives as a letter whose origin names the quest's design data, not the id of the
  // accepted quest.
  ASSERT_EQ(Mailbox.Count(), 1);
  EXPECT_TRUE(
      items::MailboxUtils::LetterHasRewardFromOrigin<items::QuestCompleteRewardOrigin>(*Mailbox.begin(), Data(0)));

  // Items from the quest giver come once, and only in their own stage.
  const core::UniqueId next = Quests.ActiveQuests[0].Id;
  // Taking items only publishes an event; the handler is what turns it into progress. It gets a
  // function rather than a checker, so that a checker can be made when one is needed.
  const auto handler = std::make_shared<const QuestEventHandler>(
      *context, [this] { return QuestManagerUtils::CreateStageProgressChecker(*context); });
  QuestEventHandler::SubscribeToEvents(
      handler, Events, Events, [](const auto&) {}, this);
  // The second argument is the stage. Stage 1 is refused while stage 0 is still open.
  EXPECT_TRUE(items::IsRefusal(Execute(TakeQuestItemsOperationRequest(next, 1, 0)).get()));
  EXPECT_FALSE(items::IsRefusal(Execute(TakeQuestItemsOperationRequest(next, 0, 0)).get()));
  Events.ProcessEvents();
  // One letter holds the reward of the first quest, the other the items just given. The refused
  // repeat below must leave the count at two.
  EXPECT_EQ(Mailbox.Count(), 2);
  EXPECT_TRUE(Quests.ActiveQuests[0].Stages[0].IsCompleted);
  EXPECT_TRUE(items::IsRefusal(Execute(TakeQuestItemsOperationRequest(next, 0, 0)).get()));
  EXPECT_EQ(Mailbox.Count(), 2);
}

TEST_F(QuestRulesTest, LeavesFullBagsToTheirOwners) {
  // Puts the quest straight into the active list, without an offer or an acceptance.
  Quests.ActiveQuests = {
      QuestFactory::CreateQuestCompressedInInitialState(*TestDesignData::Get().Quests.FindData(Data(3)))};
  items::Item& worn = Equip(Backpack, items::EquipmentSlotType::Backpack);
  const items::ItemPtr inside = Items.Create(IdOf(Rubbish));
  ASSERT_TRUE(worn.Container()->AddItem(*inside));
  const SendItemsToQuestOperationRequest offer(Quests.ActiveQuests[0].Id, {{worn.Id(), 1}});
  // A bag with something in it is refused, because taking it would take its contents too. The same
  // offer passes once the bag is empty.
  EXPECT_TRUE(items::IsRefusal(Execute(offer).get()));
  EXPECT_TRUE(Loadout.ContainsItem(inside->Id()));
  worn.Container()->RemoveItem(*inside);
  EXPECT_FALSE(items::IsRefusal(Execute(offer).get()));
  // The magazine in a rifle is a part of it.
  items::Item& rifle = Equip(Rifle, items::EquipmentSlotType::PrimaryWeapon);
  const items::ItemPtr magazine = Items.Create(IdOf(Magazine));
  ASSERT_TRUE(rifle.Container()->AddItem(*magazine));
  std::vector<items::Item*> offered;
  // Contents alone don't rule an item out: the loaded rifle is still found, unlike the filled
  // backpack above.
  ASSERT_TRUE(QuestUtils::HasItemFor(ItemsProvider, GiveItemObjective(), offered));
  EXPECT_EQ(offered[0], &rifle);
}

// A stage can be completed by an operation or by the refresh at login. In both cases the stage
// after it has to be started properly, with its starting time recorded.
TEST_F(QuestRulesTest, WaitingTimesBeginWhenTheirStageDoes) {
  const QuestDataRepository& quests = TestDesignData::Get().Quests;
  // The design data is shared by the tests in this process, so the stage and the modifier added
  // here are removed again at the end.
  auto& data = const_cast<QuestData&>(quests.GetData(Data(0)));
  data.Stages.push_back(quests.GetData(Data(5)).Stages[0]);
  const auto completes = std::make_shared<ChangeStageProgressModifier>();
  completes->OnLogin = true;
  completes->ProgressChange = ChangeStageProgressModifier::ProgressChangeType::Complete;
  data.Stages[0].Modifiers = {completes};
  for (const bool isAtLogin : {false, true}) {
    QuestStateCompressed quest = QuestFactory::CreateQuestCompressedInInitialState(data);
    // One short of the five required. A single piece of rubbish finishes the stage in the first
    // pass; in the second the login modifier completes it regardless of the missing piece.
    quest.Stages[0].Objectives[0].Progress = 4;
    Quests.ActiveQuests = {quest};
    if (isAtLogin) {
      // Asks the next refresh to look at the active quests again, which is when the OnLogin
      // modifier takes effect.
      context->RefreshActiveQuestsProgress = true;
      QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
    } else {
      EXPECT_FALSE(items::IsRefusal(Execute(SendItemsToQuestOperationRequest(quest.Id, {{Put(Rubbish), 1}})).get()));
    }
    EXPECT_TRUE(Quests.ActiveQuests.at(0).Stages[0].IsCompleted);
    EXPECT_TRUE(Quests.ActiveQuests[0].Stages[1].Objectives[0].AdditionalData) << "the time of its beginning";
  }
  data.Stages[0].Modifiers = {};
  data.Stages.pop_back();
}

// Asks the checker directly, without a quest or an event. The same checker sees the backpack
// equipped after it was made, so it looks at the current equipment on each call.
TEST_F(QuestRulesTest, WhatIsWornAtTheBeginningOfAStageCounts) {
  EquipmentSlotItemObjective objective;
  objective.SlotType = items::EquipmentSlotType::Backpack;
  objective.GoalType = EquipmentSlotItemObjective::ObjectiveType::ItemInSlot;
  const auto checker = QuestManagerUtils::CreateStageProgressChecker(*context);
  // Tests for an empty optional, which means that nothing fulfils the objective yet.
  EXPECT_FALSE(checker->GetProgress(objective));
  Equip(Backpack, items::EquipmentSlotType::Backpack);
  EXPECT_EQ(checker->GetProgress(objective), 1);
}

TEST_F(QuestRulesTest, WhatIsPackedAtTheBeginningOfAStageCounts) {
  ItemsInContainerObjective objective;
  // WithTypeIds replaces the name after the @ with the id of that type, which the reader needs to
  // create the filter.
  objective.RequiredItems = engine::FromJson<items::ItemsFilterPtr>(
      engine::WithTypeIds(R"({"$type": @ItemComponentFilter, "_componentTypeNames": ["FirearmComponent"]})"),
      engine::JsonOptions::Design());
  const auto checker = QuestManagerUtils::CreateStageProgressChecker(*context);
  const items::Item& worn = Equip(Backpack, items::EquipmentSlotType::Backpack);
  // Wearing an empty backpack gives no progress; the firearm inside it is what counts.
  EXPECT_FALSE(checker->GetProgress(objective));
  ASSERT_TRUE(worn.Container()->AddItem(*Items.Create(IdOf(Rifle))));
  EXPECT_EQ(checker->GetProgress(objective), 1);
}

TEST_F(QuestRulesTest, QuestsWithoutARewardEndAtOnce) {
  // Three sessions are the condition under which the third quest is offered.
  Account.Counters().SetValue(items::CounterType::SessionNumber, 3);
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  const auto accepted = QuestManagerUtils::AcceptQuest(Data(2), *context);
  ASSERT_TRUE(accepted);
  EXPECT_FALSE(accepted->ReadyToGiveReward);
  // The accepted quest goes straight to the completed list and never waits for a reward. The
  // available one is the first quest, which was not accepted.
  EXPECT_EQ(Lists(), "1001");
}

TEST_F(QuestRulesTest, StagesSideBySideGiveTheirItemsInAnyOrder) {
  Quests.ActiveQuests = {
      QuestFactory::CreateQuestCompressedInInitialState(*TestDesignData::Get().Quests.FindData(Data(6)))};
  const core::UniqueId quest = Quests.ActiveQuests[0].Id;
  const auto handler = std::make_shared<const QuestEventHandler>(
      *context, [this] { return QuestManagerUtils::CreateStageProgressChecker(*context); });
  QuestEventHandler::SubscribeToEvents(
      handler, Events, Events, [](const auto&) {}, this);
  // Stage 3 is refused until stages 1 and 2 have both given their items, and those two may come in
  // either order. The repeated 2 shows that a stage gives only once. The first row spells out
  // std::pair because the type of the others is deduced from it.
  for (const auto& [stageIndex, isGiven] : {std::pair(3, false), {2, true}, {2, false}, {1, true}, {3, true}}) {
    const auto answer = Execute(TakeQuestItemsOperationRequest(quest, stageIndex, 0));
    // Must run before the next row, since the completion of a stage reaches the quest through the
    // handler.
    Events.ProcessEvents();
    EXPECT_EQ(items::IsRefusal(answer.get()), !isGiven) << stageIndex;
  }
}

TEST_F(QuestRulesTest, OffersByConditions) {
  for (const int64_t raids : {2, 3, 4}) {
    // Clears the offer of the previous pass, which would otherwise still be there when four raids
    // are checked.
    Quests = {};
    Account.Counters().SetValue(items::CounterType::SessionNumber, raids);
    QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
    // The condition is an exact count: two raids are too few and four are too many.
    EXPECT_EQ(QuestManagerUtils::AccountQuestsContain(Quests, Data(2)), raids == 3) << raids;
  }
}

TEST_F(QuestRulesTest, AnnouncesAnotherQuestWhenOneIsRemovedFromTheGame) {
  // A fresh id that no quest in the design data has, like that of a removed quest.
  Quests.SpoilerQuestDataId = core::UniqueId::New();
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_EQ(Quests.SpoilerQuestDataId, Data(2));
}

TEST_F(QuestRulesTest, BeginsQuestsAnewThatDontFitTheirData) {
  const QuestDataRepository& quests = TestDesignData::Get().Quests;
  auto& data = const_cast<QuestData&>(quests.GetData(Data(0)));
  // Kept to restore the shared design data at the end of the test.
  const auto former = data.Stages;
  data.Stages = quests.GetData(Data(5)).Stages;
  // This state has no stages while its data has one, so the two don't fit and the refresh has to
  // build the quest again.
  Quests.ActiveQuests.push_back({core::UniqueId::New(), Data(0)});
  const core::UniqueId id = Quests.ActiveQuests[0].Id;
  context->RefreshActiveQuestsProgress = true;
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_FALSE(context->RefreshActiveQuestsProgress);
  // The quest keeps its id when it begins anew, so references to it stay valid.
  EXPECT_EQ(Quests.ActiveQuests[0].Id, id);
  ASSERT_EQ(Quests.ActiveQuests[0].Stages.size(), 1);
  EXPECT_TRUE(Quests.ActiveQuests[0].Stages[0].Objectives[0].AdditionalData) << "the time of its beginning";
  data.Stages = former;
}

TEST_F(QuestRulesTest, FinishesQuestsThatAreDoneAtTheLogin) {
  Quests.ActiveQuests = {
      QuestFactory::CreateQuestCompressedInInitialState(*TestDesignData::Get().Quests.FindData(Data(0)))};
  // Five is the full target, yet the stage isn't marked as completed. The refresh has to notice
  // this without any event, and moves the quest on to wait for its reward.
  Quests.ActiveQuests[0].Stages[0].Objectives[0].Progress = 5;
  context->RefreshActiveQuestsProgress = true;
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_EQ(Lists(), "0010");
}

}  // namespace meta
