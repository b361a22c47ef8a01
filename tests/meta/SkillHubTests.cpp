/*
 * Plays a skill hub against a fake sender and a fake alert list to check that unspent skill points
 * are announced, announced anew when their count changes, and withdrawn once they are gone. The
 * sender holds back the callback of a request, so an answer arrives just when the test gives it.
 * Account changes reach the hub through the event manager and answers through a frame step, so
 * each check waits for the one it depends on.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/skills/SkillHubManager.h"

namespace meta {

namespace {

// Answers when the test says so.
class TestSender final : public IMetaServiceSender {
 public:
  void Answer(std::optional<SkillsDto> skills) {
    SkillLevelIncreaseResponse response;
    response.Skills = std::move(skills);
    // No skills means a refusal: Answer({}) passes an empty optional, and the response then
    // carries error info instead.
    if (!response.Skills) response.ErrorInfo.emplace();
    // The member is emptied before the call, so a callback that sends a new request at once does
    // not lose its own callback.
    std::exchange(_callback, nullptr)(response);
  }

 protected:
  void Enqueue(HttpCall call) override { _callback = std::move(call.Callback); }

 private:
  std::function<void(BaseHttpResponse&)> _callback;
};

class TestAlerts final : public IAlertNotificationManager {
 public:
  std::vector<int16_t> Points;  // one for each alert

  void PublishNotification(std::shared_ptr<const core::INotificationData> data) override {
    Points.push_back(engine::As<SkillNotification>(data.get())->SkillPointsCount);
  }

 protected:
  // Tells whether there was anything to withdraw and empties the list in the same step.
  bool DeactivateAlert(const engine::TypeInfo&) override { return !std::exchange(Points, {}).empty(); }
};

}  // namespace

TEST(SkillHubManager, RemindsOfPointsUntilTheyAreSpent) {
  engine::TestFrames frames;
  engine::LogCapture log;
  TestSender sender;
  TestAlerts alerts;
  core::EventManager events;
  const SkillDataRepository skillData;
  Account account;
  account.SetEventPublished(&events);
  SkillHubManager hub(sender, alerts, events, skillData);

  SkillsDto skills = account.GetSkills();
  skills.SkillPointsCount = 3;
  account.UpdateSkills(skills);
  hub.InitializeFrom(account);
  EXPECT_EQ(alerts.Points, std::vector<int16_t>{3});
  skills.SkillPointsCount = 4;
  account.UpdateSkills(skills);
  account.UpdateExperience({1, 0, 100});
  events.ProcessEvents(0);
  // A single 4, not {3, 4}: the old alert must go before the new one is published, and the
  // experience update in the same batch must not add another.
  EXPECT_EQ(alerts.Points, std::vector<int16_t>{4});

  const auto refused = hub.UpdateSkill(1, 4);
  sender.Answer({});
  frames.Step();
  EXPECT_FALSE(refused.Result().Skills);
  EXPECT_EQ(account.GetSkillPointsCount(), 4);

  skills.SkillPointsCount = 0;
  skills.Skills[0].Level = 4;
  const auto raised = hub.UpdateSkill(1, 4);
  sender.Answer(skills);
  frames.Step();
  EXPECT_EQ(raised.Result().Skills, skills);
  EXPECT_EQ(account.GetSkills(), skills);
  EXPECT_TRUE(alerts.Points.empty());
}

}  // namespace meta
