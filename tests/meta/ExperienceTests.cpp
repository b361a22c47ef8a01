/*
 * Checks how experience points turn into levels, levels into skill points and skill points into
 * skill levels. The fixture loads small design data from JSON, and its calculator works from those
 * settings, so a test changes the rules by loading settings again. AccountManagerUtils applies the
 * results to an account, or builds one from stored data that lags behind the design data.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/model/BaseComponent.h"
#include "meta/account/AccountManagerUtils.h"
#include "meta/experience/OfflineExperienceCalculator.h"
#include "meta/skills/SkillUtils.h"

namespace meta {

namespace {

class ExperienceTest : public testing::Test {
 protected:
  ExperienceTest() {
    engine::TypeRegistry::Shared().Add<items::Item, items::BaseComponent, items::AuthenticatorChipComponent>();
    Load(settings,
         R"({"MaxLevel": 3, "NextLevelMultiplyCoefficient": 100, "SkillPointsCountEarning": {"2": 1, "3": 2}})");
    // Skill 99 is here although accounts lack it, and skill 3 is left out; two refusals in
    // SkillsAreRaisedTogetherOrNotAtAll need these gaps.
    Load(skills, R"([{"Id": 1, "MaxVersion": 5}, {"Id": 2}, {"Id": 99}])");
    account.UpdateExperience({1, 0, 100});
  }
  void Load(core::ILoadableRepository& repository, std::string_view text) {
    repository.InitializeFrom(json);
    // A failed ASSERT returns from Load alone, so the test goes on and may fail again further
    // down.
    ASSERT_TRUE(repository.Load(text)) << log.Text();
  }

  engine::LogCapture log;
  const core::TypeResolver typeResolver;
  const core::JsonAbstractionSerializer json{typeResolver, core::JsonAbstractionSerializer::Form::DesignData};
  LevelProgressSettingsDataRepository settings;
  SkillDataRepository skills;
  // Declared after the settings it is built from; it has to follow when a test loads them again.
  const OfflineExperienceCalculator calculator{settings};
  Account account;
};

}  // namespace

TEST_F(ExperienceTest, PointsBecomeLevels) {
  struct Case {
    ExperienceDto before;
    int32_t increment;
    ExperienceDto after;
    int32_t increased;
  };
  // The goal of a level is 100 times the level. From level 1, 1000 points use up 100 and then 200,
  // so 300 count, and level 3 as the last one shows the full goal of level 2. With 50 points
  // already there, 50 and 200 are left to gain, so even INT32_MAX adds 250 and mustn't overflow.
  const Case cases[] = {{{1, 0, 100}, 99, {1, 99, 100}, 99},        {{1, 50, 100}, 60, {2, 10, 200}, 60},
                        {{1, 0, 100}, 1000, {3, 200, 200}, 300},  // points beyond the last level are lost
                        {{2, 0, 7}, 100, {2, 100, 200}, 100},     // the stored goal differs from the design data
                        {{3, 200, 200}, 10, {3, 200, 200}, 0},      {{1, 50, 100}, INT32_MAX, {3, 200, 200}, 250},
                        {{INT32_MIN, 0, 100}, 50, {1, 50, 100}, 50}};  // takes no two thousand million steps
  for (const auto& [before, increment, after, increased] : cases) {
    const CalculateNewExperienceResult result = calculator.CalculateNewExperience(before, increment);
    EXPECT_EQ(result.NewExperience, after) << after.ToLogText();
    EXPECT_EQ(result.ExperiencePointsActualIncreased, increased);
    EXPECT_EQ(result.IsLevelIncreased, after.Level > before.Level);
  }
}

TEST_F(ExperienceTest, FirstMatchingRangeSetsTheGoalOfALevel) {
  Load(settings, R"({"MaxLevel": 9, "NextLevelSumCoefficient": 0.5, "NextLevelMultiplyCoefficient": 10,
                     "NextLevelMultiplyCoefficients": [{"MinLevel": 2, "MaxLevel": 3, "Coefficient": 20},
                                                       {"MinLevel": 3, "MaxLevel": 4, "Coefficient": 30}]})");
  // The goals fit coefficient times level plus 0.5, rounded up. Level 3 lies in both ranges and
  // takes 20 from the first, so 60.5 gives 61. Level 5 lies in neither and uses 10, so 50.5 gives
  // 51.
  for (const auto& [level, goal] : {std::pair{1, 11}, {2, 41}, {3, 61}, {4, 121}, {5, 51}})
    EXPECT_EQ(calculator.CalculateNewExperience({level, 0, 0}, 0).NewExperience.NextLevelExperienceGoal, goal);
}

TEST_F(ExperienceTest, LevelsBringSkillPoints) {
  const UpdateExperienceResult result = AccountManagerUtils::UpdateExperience(1000, account, calculator, {});
  EXPECT_TRUE(result.IsLevelIncreased);
  EXPECT_EQ(account.GetLevel(), 3);
  EXPECT_EQ(account.GetOldExperience().Level, 1);
  EXPECT_EQ(account.GetSkillPointsCount(), 3);
  EXPECT_EQ(result.NewSkills, account.GetSkills());
  EXPECT_EQ(AccountManagerUtils::UpdateExperience(5, account, calculator, {}).ExperiencePointsActualIncreased, 0);
  EXPECT_EQ(account.GetSkillPointsCount(), 3);
}

TEST_F(ExperienceTest, SkillsAreRaisedTogetherOrNotAtAll) {
  struct Case {
    std::vector<SkillLevelIncreaseDto> increases;
    int16_t pointsLeft;  // -1 for a refusal
  };
  // There are ten points to spend, and a level costs one. Raising skill 1 to 2 and then to 4 costs
  // 4, not 6, and leaves 6. Going to 3 and back to 1 costs 1 and leaves 9.
  const Case cases[] = {{{{1, 2}, {1, 4}}, 6},                           // shared levels are paid once
                        {{{1, 5}, {2, 5}}, 0},  {{{1, 5}, {2, 6}}, -1},  // too expensive
                        {{{1, 1}, {1, 6}}, -1},                          // higher than the skill's last level
                        {{{1, 3}, {1, 1}}, 9},                           // lowering a skill gives points back
                        {{{1, -5}}, -1},                                 // levels can't become negative
                        {{{3, 1}}, -1},                                  // no design data has this skill
                        {{{99, 1}}, -1}};                                // accounts don't have this skill
  for (const auto& [increases, pointsLeft] : cases) {
    SkillsDto before = SkillUtils::GetDefaultSkillsDto();
    before.SkillPointsCount = 10;
    account.MetaForceUpdateSkills(before);
    const auto after = AccountManagerUtils::SkillLevelIncrease(increases, account, skills);
    EXPECT_EQ(after ? after->SkillPointsCount : -1, pointsLeft) << log.Text();
    // After a refusal the account must hold the same skills as before, even if part of the list
    // could have been paid.
    EXPECT_EQ(account.GetSkills(), after.value_or(before));
    log.Clear();
  }
}

TEST_F(ExperienceTest, StoredAccountsKeepUpWithTheDesignData) {
  items::ItemTemplatesRepository templates;
  // Stored experience has the points first and the level second, the other way round from
  // ExperienceDto.
  AccountManagerUtils::StoredAccount stored{
      .Nickname = "Ann", .Experience = {150, 1}, .Skills = {1, {{1, 4}, {2, 0}, {3, 1}}}};
  stored.Counters.SetValue(items::CounterType::SessionNumber, 7);
  Load(templates, "[]");
  EXPECT_FALSE(AccountManagerUtils::InitializeAccount(stored, calculator, templates, account.GetItemsProvider()));
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);

  Load(templates, R"([{"$type": 48351, "_id": "1c380fe3-77e4-41d2-840e-b34c49455bde",
                       "_components": [{"$type": 4373}, {"$type": 45377}]}])");
  const auto made = AccountManagerUtils::InitializeAccount(stored, calculator, templates, account.GetItemsProvider());
  ASSERT_TRUE(made) << log.Text();
  EXPECT_EQ(made->GetNickname(), "Ann");
  EXPECT_EQ(made->GetCounters().GetValue(items::CounterType::SessionNumber), 7);
  // Of the 150 stored points, 100 complete level 1 and 50 remain for level 2.
  EXPECT_EQ(made->GetExperience(), (ExperienceDto{2, 50, 200}));
  EXPECT_EQ(made->GetSkillPointsCount(), 2);  // a skill point for the new level
  // Skills missing from the stored three are added. Index 14 holds id 17, so an index can't be
  // turned into an id.
  ASSERT_EQ(made->GetSkills().Skills.size(), 15u);
  EXPECT_EQ(made->GetSkills().Skills[0], stored.Skills.Skills[0]);
  EXPECT_EQ(made->GetSkills().Skills[3].Id, static_cast<int32_t>(SkillId::ShotgunHandling));
  EXPECT_EQ(made->GetSkills().Skills[14].Id, 17);
}

// The cases have unspent points, skill levels, the account's level, and the expected unspent points.
TEST_F(ExperienceTest, SkillPointsNeverBecomeFewer) {
  Load(settings, R"({"MaxLevel": 9, "SkillPointsCountEarning": {"2": 3, "3": 2}})");
  // The larger number wins: the stored unspent points, or the earned points less the skill levels.
  // Level 3 has earned 3 + 2 = 5, and less two levels that is 3, more than the stored 2. Level 2
  // has earned 3, which leaves 1, so the stored 2 stay.
  for (const auto& [unspent, levels, accountLevel, expected] :
       {std::tuple{2, std::vector{1, 1}, 3, 3}, {2, {1, 1}, 2, 2}, {2, {}, 3, 5}}) {
    AccountSkillsData stored{static_cast<int16_t>(unspent), {}};
    for (const int level : levels) stored.Skills.push_back({.Level = static_cast<int16_t>(level)});
    SkillsDto current;
    EXPECT_TRUE(calculator.CalculateCurrentSkillsLevel(stored, {0, accountLevel}, current));
    EXPECT_EQ(current.SkillPointsCount, expected);
  }
}

}  // namespace meta
