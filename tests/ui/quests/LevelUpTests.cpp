/*
 * Fills the level-up screen and the quest timer with known data, then reads back what a player
 * would see. The level-up tests set the account first, pass experience results and a reward to the
 * screen that the fixture owns, and compare the active parts by name. The timer test publishes
 * quest lists as events and steps the app before it looks at the timer.
 */
#include "QuestUiFixture.h"
#include "engine/ui/Label.h"
#include "items/data/RewardData.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/quests/QuestTimerController.h"
#include "ui/rewards/LevelExperienceController.h"
#include "ui/screens/UiEvents.h"

namespace ui {

struct LevelUpTest : QuestUiTest {
  void SetAccount(int32_t level, int32_t points, int32_t goal) {
    account.Account.InitializeFrom({.Level = level, .ExperiencePoints = points, .NextLevelExperienceGoal = goal},
                                   {.SkillPointsCount = 2}, account.ItemsProvider, nullptr);
  }
  // Shows the results, and returns the visible parts from top to bottom.
  std::string Show(const std::vector<meta::UpdateExperienceResult>& results, const meta::QuestReward* reward) {
    // The reward is passed as a pointer: null means that no order was finished, while an empty
    // reward still counts as an order.
    levelUp->InitializeFrom({.Account = account.Account, .UpdateExperienceResults = results, .Reward = reward});
    // Parts counts what is active through all parents, so the screen has to be visible before it
    // is asked.
    levelUp->SetVisible(true);
    return Parts();
  }
  std::string Parts() const {
    std::string parts;
    // This list fixes the order of the names in the result. Each name is followed by a space, so
    // the expected strings end in one.
    for (const char* part : {"Order", "Experience", "LevelUp", "Rewards", "Continue", "Close"})
      if (levelUp->Object().FindChild(part)->IsActiveInHierarchy()) parts += std::string(part) + " ";
    return parts;
  }
  std::string Text(std::string_view object) const {
    return levelUp->Object().FindChild(object)->Find<engine::Label>()->Text();
  }
};

TEST_F(LevelUpTest, ShowsTheRewardsOfAnOrder) {
  const auto items = std::make_shared<items::ItemsRewardData>();
  items->ItemRewards = {{.Count = 1, .ItemTemplateId = meta::IdOf(meta::Board)}};
  const meta::QuestReward reward = {.Rewards = {items}}, nothing;
  const meta::UpdateExperienceResult earned = {.ExperiencePointsActualIncreased = 25};
  const meta::UpdateExperienceResult newLevel = {.IsLevelIncreased = true, .ExperiencePointsActualIncreased = 25};
  SetAccount(3, 50, 100);
  EXPECT_EQ(Show({}, &reward), "Order Rewards Close ");
  EXPECT_EQ(Show({earned}, &nothing), "Order Experience Close ");
  EXPECT_EQ(Show({newLevel}, nullptr), "Experience LevelUp Close ");
  EXPECT_TRUE(levelUp->InitializeOnlyLevelUp(account.Account, std::vector{newLevel}, true));
  EXPECT_EQ(Parts(), "LevelUp Continue ");
  SetAccount(1, 90, 100);
  // The result carries just a flag that the level rose. Both numbers in the text come from the
  // account, which moves from 1 to 3 here.
  account.Account.UpdateExperience({.Level = 3, .ExperiencePoints = 5, .NextLevelExperienceGoal = 100});
  Show({newLevel}, nullptr);
  EXPECT_EQ(std::ranges::count(Texts(levelUp->Object()), "New level: 1 → 3"), 1);
  SetAccount(20, 100, 100);  // the last level
  EXPECT_EQ(Show({newLevel}, nullptr), "Experience Close ");
}

TEST_F(LevelUpTest, PointsCountUp) {
  SetAccount(3, 50, 100);
  Show({{.ExperiencePointsActualIncreased = 25}}, nullptr);
  const engine::Transform& bar = levelUp->Object().FindChild("EarnedBar")->GetTransform();
  // The 25 earned points are already part of the account's 50, so the count ends at 50 and not at
  // 75. Before the first step nothing is written yet.
  EXPECT_EQ(Text("Points"), "");
  EXPECT_FLOAT_EQ(bar.LocalScale().x, 0.5f);  // half of the experience is reached
  EXPECT_EQ(Text("EarnedPoints"), "+25");
  Pass(4);
  EXPECT_EQ(Text("Points"), "50");
  EXPECT_FLOAT_EQ(bar.LocalScale().x, 0);
}

struct QuestTimerTest : QuestUiTest {
  // The person is an index into the people that the fixture loads.
  std::shared_ptr<meta::QuestData> AddTimedQuest(size_t person) {
    const auto time = std::make_shared<meta::RelativeTimeObjective>();
    meta::QuestObjective::ReadonlyData twoHours;
    // Progress of a time objective is measured in ticks, so the target is the two hours as a tick
    // count.
    twoHours.TargetProgress = engine::Duration::FromHours(2).Ticks();
    time->Data = std::make_shared<meta::QuestObjective::ReadonlyData>(twoHours);
    const auto data = AddQuest({time}, 1);
    const auto sender = std::make_shared<items::NpcReferenceRewardText>();
    sender->NpcBioId = people.GetAllData()[person]->Id;
    data->LetterSender = sender;
    return data;
  }
};

TEST_F(QuestTimerTest, ShowsTheWaitingQuestGiver) {
  auto& timer = ShowWithQuests<QuestTimerController>("UI/Quests/QuestTimer");
  const auto change = [&](std::vector<meta::QuestPtr> active) {
    auto info = std::make_shared<meta::QuestInfo>();
    info->ActiveQuests = std::move(active);
    events.Publish(meta::QuestInfoChangedEventArgs(info));
    Pass();
  };
  // Index 1 is the person loaded with ShowOnMainScreen, index 0 lacks it. The timer has to ignore
  // a quest sent by the latter.
  const meta::QuestPtr others = Run(AddTimedQuest(0)), own = Run(AddTimedQuest(1));
  own->GetObjective(0, 0)->Initialize();
  timer.InitializeFrom({});
  change({others});
  EXPECT_FALSE(timer.IsVisible());
  change({others, own});
  EXPECT_TRUE(timer.IsVisible());
  const std::string time = timer.Object().FindChild("TimeLeft")->Find<engine::Label>()->Text();
  // Real time may pass between the start of the objective and the reading of the label, so one
  // second less is accepted too.
  EXPECT_TRUE(time == "01:59:59" || time == "02:00:00") << time;

  core::UniqueId clicked;
  events.Subscribe<QuestNotificationClickedEvent>([&](const auto& e) { clicked = e.QuestId; }, this);
  timer.Object().FindBelow<ButtonController>()->Click();
  Pass();
  EXPECT_EQ(clicked, own->Id);
  change({others});
  EXPECT_FALSE(timer.IsVisible());
  timer.Shutdown();
  // The handler writes to a local variable, so it has to be gone before the test returns.
  events.UnsubscribeByKey(this);
}

}  // namespace ui
