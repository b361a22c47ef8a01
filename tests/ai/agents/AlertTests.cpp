/*
 * Feeds sight, sound and impact data with tick numbers into one AiAlertState and checks how the
 * alert level moves the state between Calm, Alert and Fight. The level rises through the
 * IncreaseAlertLevel calls and falls through Update once nothing has disturbed the bot for a
 * while. The last test walks an AIMovementInfo along its list of points until it runs out.
 */
#include <gtest/gtest.h>

#include "ai/agents/AiRecords.h"

namespace ai {

using enum AiAlertStateId;

namespace {

class AlertTest : public testing::Test {
 protected:
  static constexpr float kInterval = 1.0f / 30;

  AlertTest() {
    // With speeds of 1 the power of an event is what it adds to the level. The timeout of 2
    // seconds equals 60 ticks of kInterval.
    for (AiStateSettingsData* data : {&_calm, &_alert, &_fight, &_idle}) {
      data->ImpactSettings.AlertLevelIncreaseSpeed = 1;
      data->VisionSettings.AlertLevelIncreaseSpeed = 1;
      data->HearingSettings.AlertLevelIncreaseSpeed = 1;
      data->AlertLevelDecreaseMultiplier = 1;
      data->AlertLevelDecreaseTimeout = 2;
    }
    _idle.VisionSettings.AlertLevelIncreaseSpeed = 0.5f;
    // Each pair is an entry level and a lower exit level: Alert begins at 20 and ends at 10, Fight
    // begins at 60 and ends at 50. The gap keeps a bot from flickering between two states.
    _settings.InitializeFrom({20, 10}, {60, 50});
  }
  void See(float power, uint32_t tick = 100, bool isIdle = false) {
    state.IncreaseAlertLevel(AiAlertState::AiVisionData{power, tick, isIdle});
  }
  bool Hear(int32_t source, float power, uint32_t tick = 100) {
    return state.IncreaseAlertLevel(AiAlertState::AiHearingData{{source, 1}, 1, power, tick});
  }

 private:
  AiStateSettingsData _calm, _alert, _fight, _idle;
  // Members are built in the order of their declaration, so the four settings must stand before
  // _settings, and _settings before state.
  AiStateSettings _settings{_calm, _alert, _fight, _idle};

 protected:
  AiAlertState state{_settings, 100, 300};
};

}  // namespace

TEST_F(AlertTest, RisesOneStateAtATimeAndFightsAtFullAlarm) {
  // Idle vision has a speed of 0.5, so 20 adds 10. The next sighting brings the level to 20, which
  // is enough for Alert.
  See(20, 100, true);
  EXPECT_EQ(state.AlertLevel(), 10);  // idle bots notice less
  EXPECT_EQ(state.CurrentAlertStateId(), Calm);
  See(10);
  EXPECT_EQ(state.CurrentAlertStateId(), Alert);
  // 20 + 41 = 61 passes the Fight level of 60, and entering Fight lifts the level to 100.
  state.IncreaseAlertLevel(AiAlertState::AiImpactData{41, 101});
  EXPECT_EQ(state.CurrentAlertStateId(), Fight);
  EXPECT_EQ(state.PastAlertStateId(), Alert);
  EXPECT_EQ(state.AlertLevel(), 100);
  EXPECT_EQ(state.LastEnterFightTick(), 101u);
  See(10, 102);
  EXPECT_EQ(state.LastEnterFightTick(), 101u);
}

TEST_F(AlertTest, AShockFromCalmStillPassesThroughAlert) {
  // 90 is above the Fight level too, but one event moves the state by one step at most and leaves
  // the level at 90.
  See(90);
  EXPECT_EQ(state.CurrentAlertStateId(), Alert);
  EXPECT_EQ(state.AlertLevel(), 90);
}

TEST_F(AlertTest, FallsAfterAWhileOfQuietAndLeavesEachStateInTurn) {
  See(30);
  See(70);
  ASSERT_EQ(state.CurrentAlertStateId(), Fight);
  // The last sighting was at tick 100, so tick 159 is 59 ticks later, just short of the 2 second
  // timeout.
  for (uint32_t tick = 101; tick < 160; ++tick) state.Update(tick, kInterval);
  EXPECT_EQ(state.AlertLevel(), 100);
  uint32_t tick = 160;
  for (; state.CurrentAlertStateId() == Fight; ++tick) state.Update(tick, kInterval);
  EXPECT_NEAR(state.AlertLevel(), 50, 0.01f);
  EXPECT_EQ(state.CurrentAlertStateId(), Alert);
  for (; state.CurrentAlertStateId() == Alert; ++tick) state.Update(tick, kInterval);
  EXPECT_NEAR(state.AlertLevel(), 10, 0.01f);
}

TEST_F(AlertTest, EachSoundCountsOnceButKeepsTheAlarmUp) {
  EXPECT_FALSE(Hear(1, 0));
  EXPECT_TRUE(Hear(1, 5));
  // The repeated sound adds nothing, yet it renews the time of the last disturbance. Without that,
  // tick 165 would be 65 ticks after the first sounds and the level would already fall.
  EXPECT_FALSE(Hear(1, 5, 120));
  EXPECT_TRUE(Hear(2, 5));
  EXPECT_EQ(state.AlertLevel(), 10);
  EXPECT_FALSE(Hear(1, 5, 120));
  state.Update(165, kInterval);  // 1.5 s after the sound was last heard
  EXPECT_EQ(state.AlertLevel(), 10);
  EXPECT_TRUE(Hear(1, 5, 166));  // the first sound has ended: this is a new sound
}

TEST(MovementInfo, WalksFromPointToPoint) {
  AIMovementInfo movement;
  EXPECT_TRUE(movement.IsMoving());
  movement.PointsList = {{0, 0, 0}, {3, 5, 4}, {3, 5, 10}};
  // Walking starts towards point 1, as point 0 is where the path begins.
  movement.Start(true, false, 1);
  EXPECT_EQ(movement.NavmeshPointIndex, 1);
  EXPECT_TRUE(movement.IsDestinationReached({3, 0, 3.5f}, 1));  // the height doesn't count
  EXPECT_TRUE(movement.NextPoint());
  EXPECT_TRUE(movement.DoSprint);
  EXPECT_FALSE(movement.NextPoint());
  EXPECT_TRUE(movement.IsFinished());
  EXPECT_FALSE(movement.DoSprint);
  EXPECT_EQ(movement.NavmeshPointIndex, -1);

  // A path of one point has nowhere to go, so it is finished as soon as it starts.
  movement.PointsList.resize(1);
  movement.Start(false, false, 1);
  EXPECT_TRUE(movement.IsFinished());
}

}  // namespace ai
