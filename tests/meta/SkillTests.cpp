/*
 * Covers the skill hub together with the real alert and notification managers, and the skill
 * helpers on their own. The hub test drives account changes through the event manager and answers
 * requests by hand, then reads the alerts back. The helper tests check the skills an offline
 * account starts with, the attribute values a perk gives at a level, and when a perk's
 * requirements are met.
 */
#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/filters/FilterGroups.h"
#include "items/model/Item.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyNotificationManager.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/skills/SkillUtils.h"

namespace meta {

namespace {

// Keeps the request until the test answers it.
class TestSender final : public IMetaServiceSender {
 public:
  void Answer(std::optional<SkillsDto> skills) {
    SkillLevelIncreaseResponse response;
    response.Skills = std::move(skills);
    if (!response.Skills) response.ErrorInfo.emplace();
    // The callback is moved out before it runs, so a request sent from inside it can be stored. A
    // second Answer without a new request would call an empty function, which throws.
    std::exchange(_callback, nullptr)(response);
  }

 protected:
  void Enqueue(HttpCall call) override { _callback = std::move(call.Callback); }

 private:
  std::function<void(BaseHttpResponse&)> _callback;
};

// Gives one entry for each live alert, so comparing with a one-element vector checks both the
// number of alerts and their points.
std::vector<int16_t> PointsOf(const IAlertNotificationManager& alerts) {
  std::vector<int16_t> points;
  for (const auto& alert : alerts.GetAllAlerts<SkillNotification>()) points.push_back(alert->SkillPointsCount);
  return points;
}

}  // namespace

TEST(SkillHubManager, RemindsOfPointsUntilTheyAreSpent) {
  engine::TestFrames frames;
  engine::LogCapture log;
  // A sender remembers one callback and a later request overwrites it. The notifications get a
  // sender of their own so that their requests cannot displace the hub's.
  TestSender sender, notificationSender;
  core::EventManager events;
  LobbyNotificationManager notifications(notificationSender, events);
  AlertNotificationManager alerts(events, notifications);
  const SkillDataRepository skillData;
  Account account;
  account.SetEventPublished(&events);
  const items::AttributeDataRepository attributeData;
  SkillHubManager hub(sender, alerts, events, skillData, attributeData);

  SkillsDto skills = account.GetSkills();
  skills.SkillPointsCount = 3;
  account.UpdateSkills(skills);
  hub.InitializeFrom(account);
  events.ProcessEvents(0);
  EXPECT_EQ(PointsOf(alerts), std::vector<int16_t>{3});
  skills.SkillPointsCount = 4;
  account.UpdateSkills(skills);
  account.UpdateExperience({1, 0, 100});
  events.ProcessEvents(0);
  EXPECT_EQ(PointsOf(alerts), std::vector<int16_t>{4});

  const auto refused = hub.UpdateSkill(1, 4);
  sender.Answer({});
  frames.Step();
  EXPECT_FALSE(refused.Result().Skills);
  // A refused request must leave the account as it was, with its 4 points still to spend.
  EXPECT_EQ(account.GetSkillPointsCount(), 4);

  skills.SkillPointsCount = 0;
  skills.Skills[0].Level = 4;
  const auto raised = hub.UpdateSkill(1, 4);
  sender.Answer(skills);
  frames.Step();
  EXPECT_EQ(raised.Result().Skills, skills);
  EXPECT_EQ(account.GetSkills(), skills);
  EXPECT_FALSE(alerts.HasAlert<SkillNotification>());
}

TEST(SkillUtils, OfflineAccountsMayStartWithRandomSkills) {
  core::ConfigVarManager vars;
  // GetOfflineRandomSkills is given no manager, so a value set through vars can reach it only by
  // way of this registration. It therefore comes before the reset and the load.
  SkillUtils::RegisterConfigVars(vars);
  vars.ResetAllToDefault();
  SkillsDto expected = SkillUtils::GetDefaultSkillsDto();
  // With randomizing off by default, the result is the default skill set with just the points
  // changed to 50.
  expected.SkillPointsCount = 50;
  EXPECT_EQ(SkillUtils::GetOfflineRandomSkills(), expected);

  vars.Load("offline.randomize_skill_points=true");
  const SkillsDto skills = SkillUtils::GetOfflineRandomSkills(7);
  // The same argument must give the same skills again, while the call without one gives others.
  EXPECT_EQ(SkillUtils::GetOfflineRandomSkills(7), skills);
  EXPECT_NE(SkillUtils::GetOfflineRandomSkills(), skills);
  for (const SkillExperienceDto& skill : skills.Skills) EXPECT_TRUE(skill.Level >= 1 && skill.Level <= 9);
}

TEST(SkillUtils, APerkIsShownAsItWorksAtALevel) {
  const auto stronger = std::make_shared<items::AttributeAbsoluteModifier>();
  stronger->AttributeId = items::AttributeId::CarryingWeightLimit;
  stronger->AbsoluteChange = 5;
  const auto growing = std::make_shared<items::AttributeDynamicModificationsSource>();
  growing->AttributeModifiers = {stronger};
  const auto fixed = std::make_shared<items::AttributeModificationsSource>();
  fixed->AttributeModifiers = {stronger};
  PerkData perk;
  // Both sources hold the same +5 modifier, but only the dynamic one scales with the level. At
  // level 4 they add 5 * 4 and 5 to the base of 100, which makes 125; at level 2 they make 115.
  perk.AttributeModifications = {growing, fixed};

  const core::TypeResolver types;
  const core::JsonAbstractionSerializer json(types, core::JsonAbstractionSerializer::Form::DesignData);
  items::AttributeDataRepository attributeData;
  attributeData.InitializeFrom(json);
  ASSERT_TRUE(attributeData.Load(R"([{"Id": 20, "FloatBaseValue": 100}])"));
  items::AttributeHost host(attributeData);
  // The host is reused and the level goes down, so the second pass shows that a calculation
  // replaces the previous one. If they piled up, level 2 would give 140 instead of 115.
  for (const int32_t level : {4, 2}) {
    // The attribute is listed once for each source that changes it, so it appears twice here.
    EXPECT_EQ(SkillUtils::CalculateAttributesForPerk(perk, level, host),
              (std::vector{stronger->AttributeId, stronger->AttributeId}));
    EXPECT_EQ(host.TryGetFloatValue(stronger->AttributeId), 105 + 5 * static_cast<float>(level));
  }
}

TEST(SkillUtils, PerksAskForALevelAndPerhapsForAnItem) {
  PerkRequirements requirements{.SkillLevel = 3};
  EXPECT_FALSE(SkillUtils::IsAchieved(requirements, 2, nullptr));
  EXPECT_TRUE(SkillUtils::IsAchieved(requirements, 3, nullptr));
  requirements.ActiveEquippedItem = std::make_shared<items::TrueFilter>();
  // Once a filter is set, having no item fails the requirement, even with a filter that lets the
  // default item through. Without a filter, a null item is fine, as above.
  EXPECT_FALSE(SkillUtils::IsAchieved(requirements, 3, nullptr));
  EXPECT_TRUE(SkillUtils::IsAchieved(requirements, 3, items::Item::CreateDefault().get()));
}

}  // namespace meta
