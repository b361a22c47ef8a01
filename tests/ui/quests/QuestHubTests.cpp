/*
 * Checks the quest hub: which quests it lists, which one it selects, and how selection, alerts and
 * accepting affect each other. The hub reads its quests through a getter that returns the test's
 * own info, so a test changes that info and then calls HandleQuestInfoChanged to have the lists
 * follow. Expected lists are written as numbers in the order in which the quests were added, with
 * the selected one negative. Besides the main list there are two tabs, for mission types 1 and 2.
 */
#include "QuestUiFixture.h"
#include "meta/quests/messages/QuestNotification.h"
#include "ui/quests/QuestHubController.h"
#include "ui/quests/QuestHubTabController.h"
#include "ui/quests/QuestPreviewView.h"

namespace ui {

using meta::QuestNotification;
using meta::QuestNotificationType;
using meta::QuestState;

struct QuestHubTest : QuestUiTest {
  QuestHubTest() {
    hub.InitializeFrom({.QuestInfoGetter = [this]() -> const meta::QuestInfo& { return info; },
                        .Account = &account.Account,
                        .AcceptQuest = [this](const core::UniqueId& id) -> engine::Task<> {
                          // A refusal completes normally but leaves the info as it was, so the hub
                          // can tell it only from the unchanged list.
                          if (refuses) return Done();
                          accepted.push_back(id);
                          // The accepted quest leaves the offers, but no running quest takes its
                          // place. Tests that need one add it themselves.
                          std::erase_if(info.AvailableQuests, [&](const auto& data) { return data->Id == id; });
                          return Done();
                        }});
  }
  // The hub's callbacks read members of this test, so it is shut down while they still exist.
  ~QuestHubTest() override { hub.Shutdown(); }

  meta::QuestPtr AddRunning(int32_t missionType = 0) {
    return info.ActiveQuests.emplace_back(Run(AddQuest({HandOver(meta::Board, 2)}, missionType)));
  }
  void AddAlert(const meta::Quest& quest, QuestNotificationType type) {
    alerts.ActivateAlert(std::make_shared<QuestNotification>(quest.DataId(), quest.Id, type));
  }
  // The numbers of the listed quests, counted among all quests of the test. The selected quest is negative.
  std::vector<int> Listed() const {
    std::vector<int> listed;
    for (const QuestPreviewView* preview : hub.Object().FindAllBelow<QuestPreviewView>(engine::Search::Active)) {
      // The place in the fixture's list plus one is the quest's number: the first quest added is
      // 1. A positive start is needed because the sign marks the selection.
      const auto row = std::ranges::find(quests.all, preview->QuestDataId, [](const auto& data) { return data->Id; });
      const int place = static_cast<int>(row - quests.all.begin()) + 1;
      listed.push_back(preview->IsSelected() ? -place : place);
    }
    return listed;
  }

  QuestHubController& ShowHub() {
    // Places the hub's template next to two tabs and connects them through references to their
    // ids. The tabs start inactive, so a test has to show them before their quests are listed.
    app.Assets().AddFile("Hub", R"({"format": 1, "objects": [{"name": "Hub", "rect": {}, "children": [
        {"id": "hub", "template": "UI/Screens/QuestHubView",
         "set": {"controller._dailyTab": {"ref": "daily"}, "controller._contractTab": {"ref": "contracts"}}},
        {"name": "Daily", "active": false, "rect": {}, "components": [{"type": "BaseView", "id": "dailyView"},
          {"type": "QuestHubTabController", "id": "daily", "_view": {"ref": "dailyView"}, "_missionType": 1}]},
        {"name": "Contracts", "active": false, "rect": {}, "components": [{"type": "BaseView", "id": "contractsView"},
          {"type": "QuestHubTabController", "id": "contracts", "_view": {"ref": "contractsView"}, "_missionType": 2}]}
      ]}]})");
    return ShowWithQuests<QuestHubController>("Hub");
  }

  meta::QuestInfo info;
  std::vector<core::UniqueId> accepted;
  bool refuses = false;
  QuestHubController& hub = ShowHub();
};

TEST_F(QuestHubTest, CompletedQuestsComeTenAtATime) {
  for (int i = 0; i < 25; ++i)
    info.CompletedQuests.push_back({core::UniqueId::New(), AddQuest(), meta::QuestCompletionType::Fully});
  hub.SetVisible(true);
  Pass();
  // The last quest added comes first, so completed quests are listed from newest to oldest.
  EXPECT_EQ(Listed().front(), 25);
  for (const size_t count : {10, 20, 25}) {
    EXPECT_EQ(Listed().size(), count);
    // The button works at 10 and 20 entries and must be gone at 25, when nothing is left to show.
    EXPECT_EQ(Press("ShowMore"), count < 25);
    Pass();
  }
}

TEST_F(QuestHubTest, OpensOnAQuestThatIsNoNews) {
  const meta::QuestPtr news = AddRunning(), other = AddRunning();
  AddAlert(*news, QuestNotificationType::NewQuest);
  hub.SetVisible(true);
  // Quest 1 has an alert, so the hub opens on quest 2 and the alert survives. Opening on quest 1
  // would mark it as seen.
  EXPECT_EQ(Listed(), (std::vector{1, -2}));
  EXPECT_TRUE(alerts.HasAlert<QuestNotification>());

  hub.SetSelectedQuest(news->DataId());
  EXPECT_EQ(Listed(), (std::vector{-1, 2}));
  EXPECT_FALSE(alerts.HasAlert<QuestNotification>());
}

TEST_F(QuestHubTest, AnAcceptedQuestMakesWayForTheNextOfItsKind) {
  // Elements of a braced list are evaluated in order, so the contract is quest 1 and the other two
  // are 2 and 3.
  info.AvailableQuests = {AddQuest({}, QuestHubController::kContractMissionTypeId), AddQuest(), AddQuest()};
  hub.SetVisible(true);
  hub.SetSelectedQuest(quests.all[2]->Id);
  Pass(1);
  const auto accept = [&] {
    const bool isOffered = Press("Confirm");
    Pass(1);
    // The callback changes the info without telling the hub, so the refresh is triggered by hand.
    hub.HandleQuestInfoChanged();
    return isOffered;
  };
  refuses = true;
  EXPECT_TRUE(accept());
  // After the refusal quest 3 is still offered and selected. The contract is missing from this
  // list.
  EXPECT_EQ(Listed(), (std::vector{2, -3}));
  refuses = false;
  EXPECT_TRUE(accept());
  // Quest 3 is gone, and the selection moves to quest 2, the remaining offer of the same kind.
  EXPECT_EQ(Listed(), std::vector{-2});
  EXPECT_TRUE(accept());
  EXPECT_FALSE(accept()) << "contracts are accepted in their own tab";
  // The refused attempt is not recorded, and the order is that of the presses: quest 3, then quest
  // 2.
  EXPECT_EQ(accepted, (std::vector{quests.all[2]->Id, quests.all[1]->Id}));
}

TEST_F(QuestHubTest, FollowsAQuestThatWasAccepted) {
  const auto data = AddQuest({HandOver(meta::Board, 2)});
  info.AvailableQuests = {data};
  AddRunning();
  hub.SetVisible(true);
  hub.SetSelectedQuest(data->Id);
  info.AvailableQuests.clear();
  // The running quest has an id of its own. The selection can follow it only through the id of the
  // data, which stays the same.
  info.ActiveQuests.push_back(Run(data));
  hub.HandleQuestInfoChanged();
  EXPECT_EQ(Listed(), (std::vector{2, -1}));
}

TEST_F(QuestHubTest, StaysAtAnAcceptedQuestWhenNoOtherIsOffered) {
  const auto data = AddQuest({HandOver(meta::Board, 2)});
  info.AvailableQuests = {data};
  // Replaces the fixture's setup with a callback that updates the info and refreshes the hub
  // before its task is done, so the lists change in the middle of accepting.
  hub.InitializeFrom({.QuestInfoGetter = [this]() -> const meta::QuestInfo& { return info; },
                      .Account = &account.Account,
                      .AcceptQuest = [&](const core::UniqueId&) -> engine::Task<> {
                        info.AvailableQuests.clear();
                        info.ActiveQuests.push_back(Run(data));
                        // The alert makes the quest news, which the hub passes over when it opens.
                        // Here it must stay selected all the same.
                        AddAlert(*info.ActiveQuests[0], QuestNotificationType::CanGiveItem);
                        hub.HandleQuestInfoChanged();
                        return Done();
                      }});
  hub.SetVisible(true);
  Pass(1);
  EXPECT_TRUE(Press("Confirm"));
  EXPECT_EQ(Listed(), std::vector{-1});
}

TEST_F(QuestHubTest, TabsShowTheirKindOfQuests) {
  AddRunning(0), AddRunning(1), AddRunning(2);
  hub.SetVisible(true);
  EXPECT_EQ(Listed(), std::vector{-1});
  // Listed counts active rows, so the main view is hidden before a tab is shown.
  hub.SetVisible(false);
  hub.DailyTab().SetVisible(true);
  EXPECT_EQ(Listed(), std::vector{-2});

  // A quest that has ended is no longer listed.
  info.ActiveQuests[1] = Run(AddQuest({HandOver(meta::Board, 2)}, 1));
  hub.HandleQuestInfoChanged();
  // Two entries would mean that the row of the replaced quest was left behind.
  EXPECT_EQ(Listed().size(), 1);
  hub.DailyTab().SetVisible(false);
  hub.ContractTab().SetVisible(true);
  EXPECT_EQ(Listed(), std::vector{-3});
}

TEST_F(QuestHubTest, DoneDailyQuestsAreMarkedUntilTheyAreChosen) {
  AddRunning(1);
  const meta::QuestPtr done = AddRunning(1);
  AddAlert(*done, QuestNotificationType::Completed);
  hub.DailyTab().SetVisible(true);
  Pass();
  EXPECT_TRUE(hub.HasNotification(1));
  EXPECT_FALSE(hub.HasNotification()) << "the tab of the other quests";
  // Chosen by the id of the running quest, while other tests pass the id of its data. The hub has
  // to accept both.
  hub.SetSelectedQuest(done->Id);
  EXPECT_FALSE(hub.HasNotification(1));
}

TEST_F(QuestHubTest, AlertsOfQuestsThatAreGoneEnd) {
  // These ids belong to no quest, so showing the hub has to drop the alert.
  alerts.ActivateAlert(std::make_shared<QuestNotification>(core::UniqueId::New(), core::UniqueId::New(),
                                                           QuestNotificationType::ObjectiveCompleted));
  const meta::QuestPtr quest = AddRunning();
  // Gives the hub a quest without an alert to open on. Otherwise it might select the first one and
  // end the alert that should remain.
  AddRunning();
  AddAlert(*quest, QuestNotificationType::CanGiveItem);
  hub.SetVisible(true);
  Pass();
  ASSERT_EQ(alerts.GetAllAlerts<QuestNotification>().size(), 1);
  EXPECT_EQ(alerts.GetAllAlerts<QuestNotification>().front()->QuestId, quest->Id);
}

}  // namespace ui
