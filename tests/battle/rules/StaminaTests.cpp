/*
 * Runs the stamina rules for legs and arms tick by tick against round numbers, without a scene or
 * a character. Two helpers advance a shared clock while they update one state, so a test reads as
 * a series of efforts and rests. The stamina and the clock carry over from one helper call to the
 * next, which is what makes the recovery delays measurable.
 */
#include <gtest/gtest.h>

#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "core/config/ConfigVarManager.h"

namespace battle {
namespace {

class StaminaTest : public testing::Test {
 protected:
  // With ticks of 0.1 seconds, a burn rate of 10 costs 1 stamina per tick and a restore rate of 5
  // returns 0.5. A full amount of 10 therefore lasts ten ticks.
  StaminaTest() {
    StaminaUtils::RegisterConfigVars(vars);
    attributes.LegsStaminaMaxAmount = attributes.ArmsStaminaMaxAmount = 10;
    attributes.LegsStaminaLowLevelAmount = attributes.ArmsStaminaLowLevelAmount = 2;
    attributes.SprintStaminaBurnRate = attributes.ArmsStaminaAdsBurnRate = 10;
    attributes.LegsStaminaStandRestoreRate = attributes.ArmsStaminaIdleRestoreRate = 5;
    time.SetTickRate(10);
    time.TickDuration = 0.1f;
    time.Tick = 100;
  }

  void Legs(int ticks, LocomotionMode mode, bool isServer = true) {
    input.DesiredMode = mode;
    // The tick has to advance with each update, because the delay before recovery is measured on
    // this clock.
    for (int i = 0; i < ticks; ++i, ++time.Tick)
      StaminaUtils::UpdateLegsStamina(legs, {attributes, settings, locomotion, input}, isServer, false, 1, time);
  }
  void Arms(int ticks, bool isAiming) {
    for (int i = 0; i < ticks; ++i, ++time.Tick)
      StaminaUtils::UpdateArmsStamina(arms, attributes, isAiming, true, false, 1, time);
  }

  core::ConfigVarManager vars;
  CharacterAttributesState attributes;
  items::CharacterSettingsData settings;
  LocomotionState locomotion;
  LocomotionInput input;
  LegsStaminaState legs;
  ArmsStaminaState arms;
  net::GameTime time;
};

TEST_F(StaminaTest, LegsRestWhenTheyCanDoNoMore) {
  Legs(3, LocomotionMode::None, false);
  EXPECT_EQ(legs.Stamina, -1) << "the server hasn't sent the stamina yet";
  // Ten ticks at 1 each use up exactly the 10 that the server starts with.
  Legs(10, LocomotionMode::Sprint);
  EXPECT_TRUE(legs.IsDepleted());
  EXPECT_EQ(legs.Stamina, 0);
  Legs(8, LocomotionMode::None);
  EXPECT_EQ(legs.Stamina, 0) << "exhausted legs need a second before they recover";
  // Eleven ticks of rest are just past the one-second delay, so only a little has returned.
  Legs(3, LocomotionMode::None);
  EXPECT_GT(legs.Stamina, 0);
  EXPECT_FALSE(legs.CanMove(true, 10)) << "legs need more than a little stamina to go on";
  Legs(3, LocomotionMode::None);
  EXPECT_TRUE(legs.CanMove(true, 10));
  EXPECT_FALSE(legs.CanJump(1, 10));
  locomotion.Phase = LocomotionPhase::InAir;
  const float before = legs.Stamina;
  Legs(5, LocomotionMode::None);
  EXPECT_EQ(legs.Stamina, before) << "legs don't recover in the air";
}

TEST_F(StaminaTest, ArmsRestOnlyWhenTheyAreLeftAlone) {
  Arms(12, true);
  EXPECT_TRUE(arms.IsDepleted());
  // Aiming on with empty arms restarts the delay, so the eight ticks that follow are too few,
  // while ten more are enough.
  Arms(20, true);
  Arms(8, false);
  EXPECT_EQ(arms.Stamina, 0) << "each try to aim delays the recovery anew";
  Arms(10, false);
  EXPECT_FALSE(arms.IsDepleted());
  // A maximum of 0 counts as depleted and not as full.
  attributes.ArmsStaminaMaxAmount = 0;
  Arms(1, false);
  EXPECT_TRUE(arms.IsDepleted());
  vars.Get("character.infinite_stamina")->SetValue("true");
  attributes.ArmsStaminaMaxAmount = 10;
  // With the setting on, a single tick fills empty arms even while they aim.
  Arms(1, true);
  EXPECT_TRUE(arms.IsFull());
}

}  // namespace
}  // namespace battle
