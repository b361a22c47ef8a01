/*
 * Stages small fights and checks how bots with different settings behave in them. A test typically
 * adds a bot and an enemy at chosen places, reports damage through Hit, lets the world run in
 * short turns, and then reads the bot's state, its position or the enemy's health. The waiting
 * loops stop as soon as the awaited change happens, and otherwise after a fixed number of turns.
 * The expectation after such a loop therefore tells success from running out of time.
 */
#include "ai/navigation/AreaUtils.h"
#include "aitest/BotFight.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "items/equipment/Equipment.h"

// Tests the kinds of bots on the maps, except the guard.
namespace ai {

using engine::Vec3;

class BotKinds : public BotFight {
 protected:
  // Throws for an unknown alias, so a renamed kind stops the test here and no bot is made from a
  // missing id.
  const UniqueId& SettingsOf(std::string_view alias) {
    for (const auto& data : settings.GetAllData())
      if (data->Alias == alias) return data->Id;
    throw std::runtime_error("No such kind");
  }
  // True if the bot comes within the distance of the point in 40 s.
  bool ComesNear(const AIAgent& bot, Vec3 point, float distance) {
    // The distance is measured before each turn, so a bot that is already near costs no time. The
    // loop also ends after 40 turns, hence the second measurement.
    for (int i = 0; i < 40 && engine::Distance(PositionOf(bot.CharacterEntity), point) > distance; ++i) Run(60);
    return engine::Distance(PositionOf(bot.CharacterEntity), point) <= distance;
  }
  void Hit(const AIAgent& bot, Entity assaulter, float damage) {
    // This only reports the hit to the bot: it names who did it and how much it hurt, and changes
    // no health itself.
    World().Get<AIDamageHitList>(bot.Entity)->Add({.Assaulter = assaulter, .HitDamageApplied = damage});
  }
};

TEST_F(BotKinds, RobberRunsUpToAnEnemyAndStrikes) {
  const AIAgent& bot = AddBot(1, {.AiSettingsId = SettingsOf("Robber with a knife")});
  const Entity enemy = AddTarget(2, {3, 0, 14});
  const float health = HealthOf(enemy);
  EXPECT_TRUE(ComesNear(bot, {3, 0, 14}, 2)) << log.Text();
  // Any change of health ends the wait. The check below then requires that it went down.
  for (int i = 0; i < 10 && HealthOf(enemy) == health; ++i) Run(60);
  EXPECT_LT(HealthOf(enemy), health) << log.Text();
  EXPECT_EQ(bot.Controller.ActiveEquipmentId,
            bot.Equipment.GetItemFromSlot(items::EquipmentSlotType::MeleeWeapon)->Id());
}

TEST_F(BotKinds, DazedRobberStrikesAnEnemyNearby) {
  idleState = AiIdleState::MindStuck;
  const AIAgent& bot = AddBot(1, {.AiSettingsId = SettingsOf("Robber with a knife")});
  Run(60);
  // Without this check the strike below could come from a robber that was never dazed.
  EXPECT_EQ(bot.Controller.CurrentIdleState, AiIdleState::MindStuck);
  const Entity enemy = AddTarget(2, {1, 0, 9});
  const float health = HealthOf(enemy);
  for (int i = 0; i < 15 && HealthOf(enemy) == health; ++i) Run(60);
  EXPECT_LT(HealthOf(enemy), health) << log.Text();
}

TEST_F(BotKinds, WholePatrolFightsWhenAMemberIsShot) {
  std::vector<AIAgent*> patrol;
  // The members stand side by side at x = 3, 6 and 9, so only the first is hit while the others
  // are close by.
  for (const int32_t id : {1, 2, 3})
    patrol.push_back(
        &AddBot(id, {.AiSettingsId = SettingsOf("Member of a patrol")}, {static_cast<float>(id) * 3, 0, 0}));
  const Vec3 place{0, 0, -35};  // behind the patrol
  const Entity enemy = AddTarget(7, place);
  Run(60);
  // Nobody may know of the enemy before the hit. Otherwise the fight below would not prove that a
  // hit on one member alarms them all.
  for (const AIAgent* bot : patrol) ASSERT_FALSE(bot->EnemyInfo);
  Hit(*patrol[0], enemy, 10);
  Run(30);
  for (const AIAgent* bot : patrol) {
    EXPECT_EQ(bot->CurrentAlertStateId, AiAlertStateId::Fight) << bot->PlayerId;
    EXPECT_TRUE(bot->IsSquadMember()) << bot->PlayerId;
  }
  Run(900);
  for (const AIAgent* bot : patrol) {
    ASSERT_TRUE(bot->EnemyInfo) << bot->PlayerId << log.Text();
    EXPECT_EQ(bot->EnemyInfo->CharacterEntity, enemy);
    EXPECT_GT(bot->WeaponState.LastFireTick, 0u) << bot->PlayerId;
  }

  // Taken before the second hit, as the measure for the retreat. The largest distance of the ten
  // turns counts, so a bot that draws back and returns still passes: from 30 it must at some time
  // get beyond 34.
  const float distance = patrol[0]->EnemyInfo->Distance;
  Hit(*patrol[0], enemy, 50);
  float farthest = distance;
  for (int i = 0; i < 10; ++i) {
    Run(30);
    farthest = std::max(farthest, engine::Distance(PositionOf(patrol[0]->CharacterEntity), place));
  }
  EXPECT_GT(farthest, distance + 4) << "the bot draws back from its enemy";
}

TEST_F(BotKinds, PatrolMemberMovesWhileItFights) {
  AIAgent& bot = AddBot(1, {.AiSettingsId = SettingsOf("Member of a patrol")});
  const Entity enemy = AddTarget(2, {0, 0, 14});
  // Bot and enemy share x = 0, while this leftover point lies 20 to the side. A bot that still
  // followed the old path would leave the narrow band checked below.
  bot.InfluenceMapPath.Add({-20, 0, 14});  // from an earlier fight
  Hit(bot, enemy, 1);
  for (int i = 0; i < 10 && bot.Controller.State != AIState::Fight; ++i) Run(60);
  ASSERT_EQ(bot.Controller.State, AIState::Fight) << log.Text();
  const Vec3 start = PositionOf(bot.CharacterEntity);
  float farthest = 0;
  for (int i = 0; i < 8; ++i) {
    Run(60);
    farthest = std::max(farthest, engine::Distance(PositionOf(bot.CharacterEntity), start));
    ASSERT_EQ(bot.Controller.State, AIState::Fight);
    // Checked after each turn, because a single check at the end would miss a bot that went aside
    // and came back.
    ASSERT_NEAR(PositionOf(bot.CharacterEntity).x, 0, 1) << "the bot goes to the place of its earlier fight";
  }
  EXPECT_GT(farthest, 2) << log.Text();
  EXPECT_GT(bot.WeaponState.LastFireTick, 0u);

  // The place from which it wants to shoot next is no cover from a grenade.
  for (const float x : {0.0f, -10.0f, -20.0f}) bot.InfluenceMapPath.Add({x, 0, 0});
  // The object is a new entity without components, and its position is given here. The bot must
  // drop the path, whose points lead up to 20 aside, and stay near x = 0.
  World().Get<AIKnownObjectsList>(bot.Entity)->Add({.Entity = World().Create(), .Position = {0, 0, -8}});
  Run(150);
  EXPECT_FALSE(bot.InfluenceMapPath.IsValid()) << log.Text();
  EXPECT_NEAR(PositionOf(bot.CharacterEntity).x, 0, 1);
  EXPECT_FALSE(bot.Blackboard.CoverBackFromTarget) << "in its next cover, it would turn its back on its enemy";
}

TEST_F(BotKinds, PatrolMemberInAFightGoesToShotsWhenItSeesNobody) {
  AIAgent& bot = AddBot(1, {.AiSettingsId = SettingsOf("Member of a patrol")});
  const Vec3 shooter{-15, 0, -20};  // behind the bot
  // Each sound has a handle of its own, but all come from one place. No target is added in this
  // test, so the bot has only the sounds to go by.
  for (int32_t i = 0; i < 20; ++i)
    bot.SoundEventList.push_back({.OwnerId = 7, .Handle = {i, 1}, .SoundId = 10, .Category = 2, .Position = shooter});
  Run(30);
  bot.SoundEventList.clear();
  ASSERT_EQ(bot.CurrentAlertStateId, AiAlertStateId::Fight) << log.Text();
  for (int i = 0; i < 8 && bot.CurrentAlertStateId == AiAlertStateId::Fight; ++i) Run(60);
  // The shooter's place is 25 from the origin (15 aside, 20 back), so ending within 9 takes a real
  // walk towards it.
  EXPECT_LT(engine::Distance(PositionOf(bot.CharacterEntity), shooter), 9) << log.Text();
}

TEST_F(BotKinds, ForemanAttacksTheEnemyThatHurtsItMost) {
  const AIAgent& bot = AddBot(1, {.AiSettingsId = SettingsOf("Foreman of the refinery")});
  // Seen from the origin, the enemies are about 9.5 and 14.3 away.
  const Entity near = AddTarget(2, {3, 0, 9}), far = AddTarget(3, {-3, 0, 14});
  const auto target = [&] { return bot.EnemyInfo ? bot.EnemyInfo->CharacterEntity : Entity(); };
  // The foreman must first choose the nearer enemy by himself. Only then does a change to the
  // farther one show the effect of the damage.
  for (int i = 0; i < 15 && target() != near; ++i) Run(60);
  ASSERT_EQ(target(), near) << log.Text();
  for (int i = 0; i < 15 && target() != far; ++i) {
    Hit(bot, far, 5);
    Run(60);
  }
  EXPECT_EQ(target(), far) << log.Text();
}

TEST_F(BotKinds, AGuardThatIsShotFromBehindTurnsAtOnce) {
  const AIAgent& bot = AddBot(1);
  Run(60);
  const Entity enemy = AddTarget(2, {0, 0, -12});
  Hit(bot, enemy, 10);
  Run(100);
  // For a forward vector of length 1, z below -0.95 means that the guard faces within about 18
  // degrees of the enemy's direction.
  EXPECT_LT(engine::ForwardOf(World().Get<engine::Rotation>(bot.CharacterEntity)->value).z, -0.95f) << log.Text();
}

TEST_F(BotKinds, GuardMovesOnWhenItSeesItsLostEnemyAgain) {
  const AIAgent& bot = AddBot(1);
  const Entity enemy = AddTarget(2, {0, 0, 14});
  const auto isVisible = [&] { return bot.EnemyInfo && bot.EnemyInfo->IsVisible(); };
  for (int i = 0; i < 10 && bot.CurrentAlertStateId != AiAlertStateId::Fight; ++i) Run(60);
  ASSERT_TRUE(isVisible()) << log.Text();
  World().Create(engine::Position{{0, 2, 12}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {16, 4, 0.5f}}, {.belongsTo = 1}));
  const auto speed = [&] { return engine::Length(bot.Controller.InputVelocity); };
  // Waits for both at once: the enemy is out of sight and the guard has started to walk. The turns
  // are short so that the enemy reappears early on that way.
  for (int i = 0; i < 100 && (isVisible() || speed() == 0); ++i) Run(6);
  ASSERT_FALSE(isVisible());

  // The enemy appears beside the way that the guard has begun.
  const Vec3 place = PositionOf(bot.CharacterEntity);
  World().Get<engine::Position>(enemy)->value = {place.x - 12, 0, place.z - 3};
  float farthest = 0;
  for (int i = 0; i < 60; ++i) {
    Run(6);
    farthest = std::max(farthest, engine::Distance(PositionOf(bot.CharacterEntity), place));
  }
  EXPECT_TRUE(isVisible()) << log.Text();
  EXPECT_GT(farthest, 1) << "the guard moves on when it sees its enemy";
}

TEST_F(BotKinds, AGuardRepairsUntilItIsAlarmedAndThenFights) {
  using Action = battle::CharacterBase::Action;
  idleState = AiIdleState::Repair;
  const AIAgent& bot = AddBot(1);
  // A reference into the world, so the checks before and after the alarm read the current state
  // each time.
  const auto& character = *World().Get<battle::CharacterState>(bot.CharacterEntity);
  Run(600);
  EXPECT_EQ(character.Action, Action::PerformingContinuousOperation);
  EXPECT_EQ(character.InteractionAnimationType, 3);
  EXPECT_EQ(bot.Controller.State, AIState::Idle);

  const Entity enemy = AddTarget(2, {0, 0, 12});
  const float health = HealthOf(enemy);
  Hit(bot, enemy, 5);
  for (int i = 0; i < 90 && HealthOf(enemy) == health; ++i) Run(60);
  EXPECT_LT(HealthOf(enemy), health) << log.Text();
  EXPECT_EQ(character.Action, Action::None);
}

TEST_F(BotKinds, AGuardOfAnAreaDoesNotFollowBeyondItAndGoesBack) {
  AreaBoxesList boxes;
  // Extents are half sizes: a centre of y = 1 with 1.5 gives -0.5 to 2.5, the same box as the
  // bounds of the entity below.
  boxes.Add({.Center = {0, 1, 0}, .Extents = {6, 1.5f, 6}});
  const Entity area = World().Create(AreaBounds{{{-6, -0.5f, -6}, {6, 2.5f, 6}}});
  World().Add(area, std::move(boxes));
  const AIAgent& bot = AddBot(1, {.GuardAreaEntity = area});
  const auto isInside = [&] {
    const Vec3 position = PositionOf(bot.CharacterEntity);
    // The area reaches 6 from its centre, so this allows a step of 1 beyond the edge. Height is
    // ignored.
    return std::max(std::abs(position.x), std::abs(position.z)) < 7;
  };
  Vec3 least, most;
  for (int i = 0; i < 40; ++i) {
    Run(60);
    least = engine::Min(least, PositionOf(bot.CharacterEntity));
    most = engine::Max(most, PositionOf(bot.CharacterEntity));
    ASSERT_TRUE(isInside());
  }
  // The distance between the two corners is the diagonal of the space walked through. A stretch of
  // 3 by 3 gives 4.2 and is enough.
  EXPECT_GT(engine::Distance(least, most), 4) << "the guard patrols its area";

  // The guard sees an enemy, which then goes behind a wall.
  const Entity enemy = AddTarget(2, PositionOf(bot.CharacterEntity) + Vec3{0, 0, 14});
  Hit(bot, enemy, 1);
  Run(300);
  ASSERT_TRUE(bot.EnemyInfo) << log.Text();
  World().Create(engine::Position{{0, 2, 24}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {60, 4, 0.5f}}, {.belongsTo = 1}));
  // The enemy is now behind the wall at z = 24, far outside the area, so following it would show
  // at once in isInside.
  World().Get<engine::Position>(enemy)->value = {0, 0, 27};
  for (int i = 0; i < 15; ++i) {
    Run(60);
    EXPECT_TRUE(isInside()) << PositionOf(bot.CharacterEntity).z;
  }

  World().Get<engine::Position>(bot.CharacterEntity)->value = {0, 0, -20};
  // A corner of the area is 6 times the root of 2, about 8.49, from the centre, so 8.5 accepts a
  // return to any part of it.
  EXPECT_TRUE(ComesNear(bot, {}, 8.5f)) << log.Text();
}

}  // namespace ai
