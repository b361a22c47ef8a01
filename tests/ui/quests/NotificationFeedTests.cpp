/*
 * Runs notes through simulated time and checks when they appear, end and give way to others. The
 * tests cover a single slot with its finish callback, the saved list of notes that were already
 * told, and the feed that fills a slot from running quests and published news. Time moves through
 * Seconds, which advances the app and the events together, so the waits between checks are part of
 * what is tested.
 */
#include "QuestUiFixture.h"
#include "core/time/DateTimeUtils.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/notifications/HudNotificationsController.h"
#include "ui/notifications/ListNotificationController.h"
#include "ui/notifications/PinnedNotificationController.h"
#include "ui/notifications/ToldNews.h"
#include "ui/screens/UiEvents.h"

namespace ui {

using Data = NotificationController::Data;
using State = NotificationController::State;

class NotificationFeedTest : public QuestUiTest {
 protected:
  void Seconds(float seconds) {
    // Twenty steps make a second. Adding 0.5 rounds to the nearest step, so 3.9 seconds give 78
    // steps even if the product falls slightly below 78.
    for (int i = 0; i < static_cast<int>(seconds * 20 + 0.5f); ++i) {
      app.Step(0.05);
      events.ProcessEvents(0.05f);
    }
  }
  // Adds a running quest whose objective has this text and priority.
  meta::QuestPtr AddRunningQuest(int64_t description, int32_t priority) {
    const auto objective = HandOver(meta::Board, 3);
    // The objective holds read-only data, so a copy is changed and put in its place. The target of
    // 3 from HandOver is the one that later reads "0/3".
    meta::QuestObjective::ReadonlyData data = *objective->Data;
    data.LocalizedDescription = {"Quests", description};
    objective->Data = std::make_shared<meta::QuestObjective::ReadonlyData>(data);
    const auto quest = AddQuest({objective});
    quest->DisplayInfo.DisplayPriority = priority;
    return Run(quest);
  }
};

TEST_F(NotificationFeedTest, NotesMakeWay) {
  auto& slot = ShowWithQuests<PinnedNotificationController>("UI/Hud/PinnedNotification");
  std::string finished;
  const auto note = [](std::string text) { return Data{.Description = std::move(text), .IsToggle = true}; };
  const auto finish = [&](const Data& data) { finished += data.Description; };
  slot.ShowNotification(note("one"), {}, finish);
  // The note must still be there after 3.9 seconds and be gone after 4.6, which brackets its
  // lifetime without fixing the exact moment.
  Seconds(3.9f);
  EXPECT_EQ(finished, "");
  Seconds(0.7f);
  EXPECT_EQ(finished, "one");
  EXPECT_EQ(Texts(slot.Object()), std::vector<std::string>());

  slot.ShowNotification(note("two"), {.IsPinned = true}, finish);
  // Ten seconds are well beyond the life of an unpinned note, so the text can remain only because
  // the note is pinned.
  Seconds(10);
  EXPECT_EQ(Texts(slot.Object()), std::vector<std::string>{"two"});
  slot.ShowNotification(note("two"), {}, finish);
  EXPECT_EQ(finished, "onetwotwo") << "a note that is already visible ends at once";
  slot.ShowNotification(note("three"), {.IsPinned = true, .PauseTime = 0}, finish);
  // Time must not count for a note while its slot is inactive: five seconds change nothing, and it
  // ends within two seconds once the slot is back.
  slot.Object().SetActive(false);
  Seconds(5);
  EXPECT_EQ(finished, "onetwotwo");
  slot.Object().SetActive(true);
  Seconds(2);
  EXPECT_EQ(finished, "onetwotwothree");
  // The pinned note has reported its end but still shows its text, until it is hidden explicitly.
  slot.HideNotification();
  Seconds(1);
  EXPECT_EQ(Texts(slot.Object()), std::vector<std::string>());
}

TEST_F(NotificationFeedTest, ToldNewsOutliveTheProgram) {
  const auto built = std::make_shared<meta::BuildShelterModuleNotification>();
  built->ShelterModuleFoundationId = core::UniqueId::New();
  built->DeliveryTimeUtc = core::DateTimeUtils::UtcNow();
  ToldNews news;
  news.Notes = {{built, "Built: Workbench"}, {std::make_shared<meta::SkillNotification>(9), "Skill points: 9"}};
  news.Save();
  const ToldNews known = ToldNews::Load();
  // Saving an empty list clears what this test stored. It has to come after Load, or there would
  // be nothing left to compare.
  ToldNews().Save();
  ASSERT_EQ(known.Notes.size(), news.Notes.size());
  for (size_t i = 0; i < news.Notes.size(); ++i) {
    // Loading creates new objects, so the reasons are compared by content and not by pointer.
    EXPECT_TRUE(known.Notes[i].Reason->Equals(*news.Notes[i].Reason)) << i;
    EXPECT_EQ(known.Notes[i].Description, news.Notes[i].Description);
  }
}

TEST_F(NotificationFeedTest, RaidsTellOfQuests) {
  auto& feed = ShowWithQuests<HudNotificationsController>("UI/Hud/NotificationFeed");
  auto& slot = *feed.Object().FindBelow<PinnedNotificationController>();
  meta::QuestInfo info;
  // The second quest has the higher priority, so a feed that simply took the first in the list
  // would fail below.
  info.ActiveQuests = {AddRunningQuest(5028, 1), AddRunningQuest(5029, 2)};
  const meta::Quest& first = *info.ActiveQuests[0];
  core::UniqueId opened;
  events.Subscribe<QuestNotificationClickedEvent>([&](const auto& e) { opened = e.QuestId; }, this);

  feed.InitializeFrom(info, true, nullptr);
  Seconds(1);
  ASSERT_TRUE(slot.GetCurrentData());
  EXPECT_TRUE(slot.GetCurrentData()->Description.ends_with("0/3")) << slot.GetCurrentData()->Description;
  EXPECT_EQ(engine::As<meta::QuestNotification>(slot.GetCurrentData()->NotificationData.get())->QuestDataId,
            info.ActiveQuests[1]->DataId())
      << "the quest with the higher priority is shown";

  // If several objectives are completed at once, the player sees a single note.
  using enum meta::QuestNotificationType;
  std::vector<meta::Notification> news;
  for (int i = 0; i < 3; ++i)
    news.push_back(meta::Notification::Create(
        std::make_shared<meta::QuestNotification>(first.DataId(), first.Id, ObjectiveCompleted), false));
  // With the flag set, the same news must not interrupt the pinned objective. Published again
  // without it, the first of the three becomes a passing note.
  events.Publish(meta::NewNotificationsEventArgs(news, true));
  Seconds(4.5f);
  EXPECT_EQ(slot.GetCurrentData()->IsToggle, false) << "the player was told of them in the raid before";
  events.Publish(meta::NewNotificationsEventArgs(news));
  Seconds(4.5f);
  EXPECT_EQ(slot.GetCurrentData()->NotificationData, news[0].Data);
  EXPECT_EQ(slot.GetCurrentData()->IsToggle, true);
  EXPECT_TRUE(Press("Content"));
  Seconds(0.1f);
  // The click carries the id of the quest's data, not that of the running quest.
  EXPECT_EQ(opened, first.DataId());
  Seconds(4);
  // About 8.6 seconds have passed since the news. Three separate notes of some four seconds each
  // would still be taking turns.
  EXPECT_EQ(slot.GetCurrentData()->IsToggle, false) << "the quest's next objective follows";
  Seconds(6);
  EXPECT_TRUE(Press("OpenQuests"));
  Seconds(0.1f);
  // The variable held the first quest's id until now, so an empty id proves that this button sent
  // an event of its own, one that names no quest.
  EXPECT_TRUE(opened.IsEmpty());
  feed.Shutdown();
  events.UnsubscribeByKey(this);
}

}  // namespace ui
