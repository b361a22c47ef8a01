/*
 * Checks how health falls when characters stand in damage zones and when a tool hurts the one who
 * uses it. Each test lets players join, notes their health on the server, creates zones or a tool
 * as entities and runs the raid for a number of ticks. Later health is compared with the noted
 * value, so the tests don't depend on how much a character starts with.
 */
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/SelfInflictedDamage.h"
#include "battle/rules/zones/DamageZones.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battletest/RunningRaid.h"
#include "net/time/GameTime.h"

namespace battle {

class HurtingThings : public RunningRaidTest {
 protected:
  static constexpr float kDamage = 5;
  const items::DamageData damage{.IgnoreArmor = true, .Damage = kDamage, .MinDamage = kDamage};

  float HealthOf(const Player& player) { return World().Get<HealthState>(CharacterOf(player))->Health; }
};

// Gas, which hurts people every 2 s, over a trap that hurts bots as they enter.
TEST_F(HurtingThings, DamageZonesHurtOnlyTheirTargets) {
  const Player& player = Join();
  const Player& bot = Join();
  World().Add(CharacterOf(bot), CharacterBotOwner());
  Run(10);
  const float health = HealthOf(player);
  const auto addZone = [&](items::DamageZoneSettingsData settings) {
    settings.DamageData = damage;
    DamageZoneUtils::CreateDamageZone(World(), World().Create(), -1, CollisionCategory::kZones,
                                      CollisionCategory::kCharacters, {{-90, -90, -90}, {90, 90, 90}}, settings);
  };
  // With a timeout of 1000 the trap can't strike twice within the test, so the bot loses 5 once.
  addZone({.TriggerTimeout = 1000, .TriggerOnEnter = true, .TriggerForBots = true});
  addZone({.TriggerTimeout = 2, .TriggerForHumans = true});
  // At 60 ticks per second the gas needs 120 ticks per hit: none has come after 100, one after
  // 140, two after 260.
  Run(100);
  EXPECT_EQ(HealthOf(player), health);
  EXPECT_NEAR(HealthOf(bot), health - kDamage, 0.1f);
  Run(40);
  EXPECT_NEAR(HealthOf(player), health - kDamage, 0.1f);
  Run(120);
  EXPECT_NEAR(HealthOf(player), health - 2 * kDamage, 0.1f);
  EXPECT_NEAR(HealthOf(bot), health - kDamage, 0.1f);
}

TEST_F(HurtingThings, SomeToolsHurtTheirUserWithEachUse) {
  const Player& player = Join();
  Run(10);
  const float health = HealthOf(player);
  // The shot lies 3 ticks ahead, so the 20 ticks below include it. Each of the two body parts
  // takes 5, hence a loss of 10.
  const engine::Entity tool =
      World().Create(UsableItem{.Owner = CharacterOf(player), .IsActive = true},
                     WeaponInterpolatedState{.FireTick = World().Single<net::GlobalGameTime>()->Time.Tick + 3},
                     SelfInflictDamage{.DamageData = damage, .BodyPartIds = {1, 2}});
  Run(20);
  EXPECT_NEAR(HealthOf(player), health - 2 * kDamage, 0.1f);
  World().Destroy(tool);
}

}  // namespace battle
