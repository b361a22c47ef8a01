/*
 * Checks the screen at the end of a raid: the wait for results, a death with and without a killer,
 * and the bar that climbs through levels. Each test sets the account's experience first if it
 * needs any, initialises the screen and then steps time by hand to catch the animation at its
 * start, on its way and at its end. The screen is read as one string of its texts, which ties
 * labels to their values without knowing the object tree. The callback for going home only counts,
 * so a press that skips the animation can be told from one that leaves.
 */
#include "engine/ui/Label.h"
#include "tests/ui/quests/QuestUiFixture.h"
#include "ui/hud/EndGame.h"

namespace ui {

struct EndGameTest : QuestUiTest {
  // The goal is 100 at each level, which keeps sums over several levels simple.
  void SetExperience(int32_t level, int32_t points) {
    account.Account.UpdateExperience({.Level = level, .ExperiencePoints = points, .NextLevelExperienceGoal = 100});
  }
  ButtonController& Button() const { return *screen.Object().FindBelow<ButtonController>(); }
  void Press() const { Button().Click(); }
  // The | after each text lets a search such as "Total|30 XP|" match a label with its whole value,
  // so 130 XP would not pass.
  std::string Read() const {
    std::string all;
    for (const std::string& text : Texts(screen.Object())) all += text + "|";
    return all;
  }
  bool Tells(std::string_view text) const { return Read().find(text) != std::string::npos; }

  EndGameEarnedExperienceController& screen = ShowWithQuests<EndGameEarnedExperienceController>("UI/Hud/EndGame");
  int timesGoneHome = 0;
  std::function<void()> goHome = [this] { ++timesGoneHome; };
};

TEST_F(EndGameTest, PlayersWaitForTheResultsButNotForEver) {
  screen.InitializeFrom(account.Account);
  screen.ShowRetrievingInformation(goHome);
  Pass(1);
  EXPECT_TRUE(Tells("Adding up the raid")) << Read();
  EXPECT_FALSE(Button().Object().IsActiveInHierarchy());
  // The exact delay isn't fixed here: the button has to be hidden after 1 and present after 15
  // more.
  Pass(15);
  EXPECT_TRUE(Button().Object().IsActiveInHierarchy());
  Press();
  EXPECT_EQ(timesGoneHome, 1);
}

TEST_F(EndGameTest, ResultScreenShowsTheKillerAndExperience) {
  SetExperience(1, 90);
  // From 90 in level 1 to 20 in level 2 is 10 + 20 = 30 points, the same 30 that the results below
  // report as earned.
  SetExperience(2, 20);
  battle::BattleResults results{.Result = meta::FinishedBattleResult::Died,
                                .Statistics = meta::BattlePlayerStatistics(),
                                .EarnedExperience = {.BattleResult = meta::BattleResultType::Died},
                                .UpdateExperienceResult = meta::UpdateExperienceResult(),
                                .ResultDataExists = true};
  results.Statistics->InitializeFrom({.LootCollected = 3, .LootPriceCollected = 4500});
  results.EarnedExperience.BattleExperience = results.EarnedExperience.TotalEarnedExperience = 30;
  // The distance shows the rounding: 41.7 must become 42 m, while cutting off the fraction would
  // give 41.
  results.KillerInfo = {.KillerNickname = "<b>Mole</b>",
                        .AssaultingItemTemplateId = IdOf(meta::RepairKit),
                        .Distance = 41.7f,
                        .BodyPart = 3};
  screen.InitializeFrom(account.Account);
  screen.DisplayNewExperienceReceived(account.Account, results, goHome);
  // One short step, so that the bar is read before it has visibly left its starting point.
  app.Step(0.05);
  EXPECT_TRUE(Tells("Level 1|90 / 100 XP")) << Read();
  Pass(1);
  Press();
  EXPECT_EQ(timesGoneHome, 0) << "the first press only ends the counting animation";
  Pass(1.5);
  const std::string text = Read();
  // The loot figures come from the statistics: 3 is LootCollected, and 4500 gets a thousands
  // separator.
  for (const char* part : {"You are dead|", "Level 2|20 / 100 XP|", "Mole", "Weapon|", "Hit|Left leg|",
                           "Distance|42 m|", "Fighting|30 XP|", "Total|30 XP|", "Things|3|", "4,500|", "Go home|"})
    EXPECT_NE(text.find(part), std::string::npos) << part << " in " << text;
  EXPECT_LT(text.find("Who killed you"), text.find("Mole"));
  EXPECT_TRUE(Tells("Only the safe pocket has come home"));
  Press();
  EXPECT_EQ(timesGoneHome, 1);

  // The same screen is filled a second time, so texts of the first display, such as the level and
  // the safe pocket, have to disappear. The emptied KillerInfo stands for a death without a
  // killer.
  results.IsKept = false;
  results.KillerInfo = {};
  screen.DisplayNewExperienceReceived(account.Account, results, goHome);
  Pass(10);
  EXPECT_TRUE(Tells("Total|30 XP|")) << Read();
  EXPECT_TRUE(Tells("Nobody: gas")) << Read();
  EXPECT_TRUE(Tells("As a guest you keep none of this")) << Read();
  EXPECT_FALSE(Tells("Level 2") || Tells("Only the safe pocket has come home") || Tells("Brought home")) << Read();
}

TEST_F(EndGameTest, TheBarPassesEachNewLevel) {
  SetExperience(1, 90);
  SetExperience(3, 60);
  battle::BattleResults results{.Result = meta::FinishedBattleResult::Escaped,
                                .EarnedExperience = {.BattleResult = meta::BattleResultType::EscapedSuccessfully},
                                .UpdateExperienceResult = meta::UpdateExperienceResult(),
                                .ResultDataExists = true};
  // 50 + 120 = 170 points lead from 90 in level 1 to 60 in level 3: 10 finish level 1, 100 fill
  // level 2 and 60 remain.
  results.EarnedExperience.BattleExperience = 50;
  results.EarnedExperience.LootingExperience = 120;
  screen.InitializeFrom(account.Account);
  screen.DisplayNewExperienceReceived(account.Account, results, goHome);
  std::string levels;
  // Steps of 0.02 are short enough to see level 2 go by. A level is appended only if it isn't the
  // last one noted, so staying on it adds nothing, while a skipped level or a step back would
  // change the string.
  for (int i = 0; i < 200; ++i) {
    app.Step(0.02);
    for (const char* level : {"Level 1|", "Level 2|", "Level 3|"})
      if (Tells(level) && !levels.ends_with(level)) levels += level;
  }
  EXPECT_EQ(levels, "Level 1|Level 2|Level 3|");
  EXPECT_TRUE(Tells("Level 3|60 / 100 XP|")) << Read();
}

}  // namespace ui
