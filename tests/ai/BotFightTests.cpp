/*
 * Puts bots into a simulated world and checks what they do there: patrol, look into shots, fight,
 * change weapons, aim past obstacles and run scripts made of single nodes. A test that changes
 * scripts or settings does so before it adds its bot. Then it lets time pass with Run, mostly in a
 * loop that ends when the awaited thing happens or a limit is reached. The limit just keeps a
 * failing test from running on, so the checks after the loop decide. Many of them print the log,
 * which helps to find out why a bot did nothing.
 */
#include "aitest/BotFight.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Transforms.h"
#include "engine/files/Files.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/serial/TypeNames.h"
#include "items/equipment/Equipment.h"

namespace ai {

using engine::Vec3;

// Holds the long fight that two tests share: the guard uses its rifle until it changes to the
// pistol, which marks the end.
class BotWithWeapons : public BotFight {
 protected:
  // Runs until the bot holds the pistol. Returns how often it reloaded the rifle before.
  int FightWithRifle(const AIAgent& bot) {
    // Looks at the weapon in the hand, not at the ammunition. The bot needs an item in its Handgun
    // slot, as the id of that item is compared.
    const auto hasPistol = [&bot] {
      return bot.Controller.ActiveEquipmentId == bot.Equipment.GetItemFromSlot(items::EquipmentSlotType::Handgun)->Id();
    };
    int reloads = 0;
    // Gives up after 1200 rounds of 6 ticks, which is 7200 ticks. The check below then fails.
    for (int i = 0; i < 1200 && !hasPistol(); ++i) {
      const bool wasReloading = bot.WeaponState.IsReloading;
      Run(6);
      // Counts the change from not reloading to reloading, so a reload that lasts for several
      // rounds counts once: the states no, yes, yes, no add 1.
      reloads += !wasReloading && bot.WeaponState.IsReloading;
    }
    EXPECT_TRUE(hasPistol()) << log.Text();
    return reloads;
  }
};

TEST_F(BotWithWeapons, PatrollingGuardTurnsToAnEnemyAndShoots) {
  // The waypoints are at z = 4 and z = 8. The check for z above 2 thus holds for a bot that is
  // still on its way to the first one.
  const Entity route = World().Create(battle::SpawnPointWaypointsList{{{0, 0, 4}}, {{0, 0, 8}}});
  const AIAgent& bot = AddBot(1, {.PatrolWaypointsEntity = route});
  Run(240);
  EXPECT_GT(PositionOf(bot.CharacterEntity).z, 2) << log.Text();
  // Without this check, an enemy that was found before the target exists would go unnoticed.
  EXPECT_FALSE(bot.EnemyInfo);

  const Entity enemy = AddTarget(2, {12, 0, 16});
  const float health = HealthOf(enemy);
  // Ends with the first loss of health, or after 90 rounds of 60 ticks, which is 5400 ticks.
  for (int i = 0; i < 90 && HealthOf(enemy) == health; ++i) Run(60);
  Run(60);  // the bot may hit while it still turns
  ASSERT_TRUE(bot.EnemyInfo) << log.Text();
  EXPECT_EQ(bot.EnemyInfo->CharacterEntity, enemy);
  const Vec3 way = engine::Normalize(PositionOf(enemy) - PositionOf(bot.CharacterEntity));
  // The dot product of two directions of length 1 is the cosine of the angle between them. Above
  // 0.95, the bot faces its enemy to within about 18 degrees.
  EXPECT_GT(engine::Dot(engine::ForwardOf(World().Get<engine::Rotation>(bot.CharacterEntity)->value), way), 0.95f);
  EXPECT_GT(bot.WeaponState.LastFireTick, 0u);
  EXPECT_LT(HealthOf(enemy), health);
}

TEST_F(BotWithWeapons, GuardChecksOutShotsAndReturnsToItsPost) {
  AIAgent& bot = AddBot(1);
  Run(60);
  // The post is where the bot stands after its first 60 ticks, and the last part of the test
  // expects it back there.
  const Vec3 post = PositionOf(bot.CharacterEntity), shooter{-15, 0, -20};  // the shots come from behind the bot
  // Writes four sounds with different handles into the bot's list. No shooter is added to the
  // world, so hearing alone can draw the bot to that place.
  for (int32_t i = 0; i < 4; ++i)
    bot.SoundEventList.push_back({.OwnerId = 7, .Handle = {i, 1}, .SoundId = 10, .Category = 2, .Position = shooter});
  Run(30);
  // The shots end here. From now on, the bot has to act on what it has already taken from them,
  // and can calm down again.
  bot.SoundEventList.clear();
  EXPECT_EQ(bot.CurrentAlertStateId, AiAlertStateId::Alert) << log.Text();
  // Waits for at most 40 rounds of 60 ticks. The distance is measured again at the end, because
  // the loop also ends when the time is up.
  const auto comesNear = [&](Vec3 point, float distance) {
    for (int i = 0; i < 40 && engine::Distance(PositionOf(bot.CharacterEntity), point) > distance; ++i) Run(60);
    return engine::Distance(PositionOf(bot.CharacterEntity), point) <= distance;
  };
  // The order matters: first the place of the shots, then the post. Within 8 units is near enough
  // for a look, but the post has to be reached to within 1.
  EXPECT_TRUE(comesNear(shooter, 8)) << log.Text();
  EXPECT_TRUE(comesNear(post, 1)) << log.Text();
  EXPECT_EQ(bot.CurrentAlertStateId, AiAlertStateId::Calm);
}

TEST_F(BotWithWeapons, AGuardEmptiesItsRifleReloadsItAndThenDrawsItsPistol) {
  const AIAgent& bot = AddBot(1);
  AddTarget(2, {0, 0, 12});
  // FightWithRifle itself checks that the pistol is drawn. The count adds that the guard has
  // reloaded before, and didn't change weapons after the first magazine.
  EXPECT_GE(FightWithRifle(bot), 1);
}

TEST_F(BotWithWeapons, FirstShotOfAGuardMisses) {
  const AIAgent& bot = AddBot(1);
  AddTarget(2, {0, 0, 12});
  bool misses = false;
  for (int i = 0; i < 1200 && bot.WeaponState.LastFireTick == 0; ++i) {
    // Read before the tick runs, so after the loop this is the value that the shot was fired with.
    // If tick 300 fires, it was read after tick 299. Longer runs than one tick would lose this
    // link.
    misses = bot.Aiming.MissingRequired;
    Run(1);
  }
  ASSERT_GT(bot.WeaponState.LastFireTick, 0u) << log.Text();
  EXPECT_TRUE(misses);
}

TEST_F(BotWithWeapons, GuardAmongManyBotsFiresItsBurstsWithoutPause) {
  // The repository hands out constant data, so the cast changes the very record that it holds.
  // This has to happen before the bot is added.
  const auto& handling = weapons.GetAllData()[0]->AiWeaponsHandlingSettings[0];
  const_cast<AiFiringSettingsData&>(handling.FiringSettings).AttackDelayRange = {};
  configVars.Get("ai.script_execution_time_limit")->SetValue("0.000001");  // a single bot thinks in each tick
  // The two other agents compete for the thinking time. The tested bot therefore has to fire,
  // reload and change weapons although it can't think in each tick.
  for (const int32_t other : {7, 8}) AddAgent(other);
  const AIAgent& bot = AddBot(1);
  AddTarget(2, {0, 0, 12});
  EXPECT_GE(FightWithRifle(bot), 1);
}

TEST_F(BotWithWeapons, GuardHitsTheHeadOfAnEnemyBehindACrate) {
  constexpr int32_t kTorso = 0, kHead = 5;
  // The crate is 1.4 high with its middle at y = 0.7, so it reaches from the ground to y = 1.4. It
  // covers the torso, which ends at 1.4, but not the head, which begins at 1.45. With a width of
  // 20, it leaves no short way around it.
  World().Create(engine::Position{{0, 0.7f, 11}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {20, 1.4f, 0.5f}}, {.belongsTo = 1}));
  const AIAgent& bot = AddBot(1);
  const Entity enemy = AddTarget(2, {0, 0, 12}, {{kTorso, 0, 1.4f}, {kHead, 1.45f, 1.8f}});
  // Returns a reference, because the loop below also sets the health back. The part has to exist,
  // as the result of the search is used directly; both ids are in the list above.
  const auto health = [&](int32_t partId) -> float& {
    return std::ranges::find(*World().Get<battle::BodyPartsList>(enemy), partId, &battle::BodyPart::Id)->State.Health;
  };
  const float head = health(kHead);
  int aimed = 0;
  // Bots miss most shots on purpose, so this takes many ticks.
  for (int i = 0; i < 20'000 && health(kHead) == head; ++i) {
    Run(1);
    // Until the first aimed tick, lost health is restored, so a lucky hit can't end the loop. From
    // then on, the first loss of health ends it.
    if (aimed == 0) health(kHead) = head;  // a shot that was meant to miss can hit the head by chance
    // Skips the ticks in which the bot expects no hit or means to miss, since its target point
    // says nothing about its aim then.
    if (!bot.Aiming.HitPredicted || bot.Aiming.MissingRequired) continue;
    ++aimed;
    // The top of the crate is at 1.4. A point at 1.2, for example, would be behind it.
    ASSERT_GT(bot.Inputs.ProjectileTargetPoint.y, 1.4f) << "the bot aims over the crate";
  }
  // Makes sure that the check inside the loop has run at least once.
  EXPECT_GT(aimed, 0) << log.Text();
  EXPECT_LT(health(kHead), head);
}

TEST_F(BotWithWeapons, AGuardShootsAtAnEnemyOnARoof) {
  const AIAgent& bot = AddBot(1);
  // The roof is 0.2 thick with its middle at y = 3.9, so its top is at y = 4, where the enemy
  // stands. It measures 2 by 2, and the enemy is above its middle.
  World().Create(engine::Position{{0, 3.9f, 10}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {2, 0.2f, 2}}, {.belongsTo = 1}));
  AddTarget(2, {0, 4, 10});
  for (int i = 0; i < 1200 && bot.WeaponState.LastFireTick == 0; ++i) Run(1);
  // A shot is enough here. Whether it hits isn't tested.
  EXPECT_GT(bot.WeaponState.LastFireTick, 0u) << log.Text();
}

TEST_F(BotWithWeapons, AGuardAimsThroughGlass) {
  const AIAgent& bot = AddBot(1);
  AddTarget(2, {0, 0, 12});
  // The pane is 4 high with its middle at y = 2 and 20 wide, so it stands in front of the enemy
  // from the ground up to y = 4. It has the same collision group as the crate and the roof in the
  // other tests; the surface material is what makes it glass.
  World().Create(engine::Position{{0, 2, 6}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {20, 4, 0.1f}}, {.belongsTo = 1}),
                 battle::SurfaceMaterial{.PiercingResistance = 1, .IsTransparent = true});
  const auto aims = [&bot] { return bot.Aiming.HitPredicted && !bot.Aiming.MissingRequired; };
  // Goes tick by tick, because the bot may aim for a moment only. A longer run could pass over it.
  for (int i = 0; i < 3600 && !aims(); ++i) Run(1);
  EXPECT_TRUE(aims()) << log.Text();
}

TEST_F(BotWithWeapons, BotKeepsSittingOrWorkingUntilItsNextAction) {
  using Action = battle::CharacterBase::Action;
  const AIAgent& bot = AddBot(1);
  Run(60);
  auto& state = *World().Get<battle::CharacterState>(bot.CharacterEntity);
  // The test sets the action itself, as a script would. The bot has no enemy, and its own thinking
  // must not end the action during the next 60 ticks.
  state.SetAction(Action::PerformingContinuousOperation, World().Tick(), 0);
  Run(60);
  EXPECT_EQ(state.Action, Action::PerformingContinuousOperation);
  // This action is the way out of the former one, so here the opposite is expected: within 60
  // ticks, it has to give way to None.
  state.SetAction(Action::AfterContinuousOperation, World().Tick(), 0);
  Run(60);
  EXPECT_EQ(state.Action, Action::None);
}

// Runs fight nodes that no bot of the game uses yet. Each step of the script has to succeed.
TEST_F(BotWithWeapons, BotRunsEveryFightNodeWithAnyWeapon) {
  // The root runs its children side by side, and its abort flags end it with the first child that
  // succeeds or fails. The update nodes therefore have to keep running, while the Sequencer goes
  // through its steps and ends the script. After taking an item, a step waits for 2 seconds, and
  // the next one checks the slot. Where AlwaysSucceed hides the result of an action, that check is
  // what shows whether the item was taken.
  Load(scripts, engine::WithTypeIds(R"([{"$type": "@BehaviorTreeScriptData",
    "Id": "00000000-0000-0000-0000-000000000006",
    "Properties": [
      {"$type": "@BlackboardPropertyData", "Id": "00000000-0000-0000-0000-000000000007", "Value": {"$type": "@IntegerProperty"}},
      {"$type": "@BlackboardPropertyData", "Id": "00000000-0000-0000-0000-000000000008", "Value": {"$type": "@FloatProperty"}},
      {"$type": "@BlackboardPropertyData", "Id": "00000000-0000-0000-0000-000000000009", "Value": {"$type": "@Vector3Property"}}],
    "RootNode": {"$type": "@Parallel", "_abortOnSuccess": true, "_abortOnFailure": true, "_children": [
      {"$type": "@UpdateEnemiesInfoNode", "_data": {"CleanupEnemyWhenItsDeadOnlyParam":
        {"_data": {"PropertyValue": {"$type": "@BooleanProperty"}}}}},
      {"$type": "@UpdateAlertStateNode", "_data": {
        "CurrentAlertLevelPropertyId": "00000000-0000-0000-0000-000000000007",
        "PreviousAlertLevelPropertyId": "00000000-0000-0000-0000-000000000007",
        "AnxietyPowerPropertyId": "00000000-0000-0000-0000-000000000008"}},
      {"$type": "@UpdateDamageRatingNode"},
      {"$type": "@UpdateMeleeFightRatingNode"},
      {"$type": "@LeaveSquadNode"},
      {"$type": "@Sequencer", "_children": [
        {"$type": "@SetAnxietyPowerLevelNode", "_data": {"ChangeType": 2}},
        {"$type": "@AiAfterInitializationNode", "_data": {"EquipmentSlotsCache": [7]}},
        {"$type": "@TakeWeaponFromSlotNode", "_data": {"SlotType": 1}},
        {"$type": "@WaitNode", "_data": {"Property": {"$type": "@FloatProperty", "Value": 2}}},
        {"$type": "@HasItemInEquipmentNode", "_data": {"SlotsType": [1], "CheckType": 2}},
        {"$type": "@HasEnemyNode"},
        {"$type": "@SelectDangerousTargetNode"},
        {"$type": "@KnockBackEnemyNode", "_data":
          {"KnockBackDirectionPropertyId": "00000000-0000-0000-0000-000000000009"}},
        {"$type": "@TakeUsableItemFromSlot", "_data": {"SlotType": 3}},
        {"$type": "@WaitNode", "_data": {"Property": {"$type": "@FloatProperty", "Value": 2}}},
        {"$type": "@HasItemInEquipmentNode", "_data": {"SlotsType": [3], "CheckType": 2}},
        {"$type": "@SetFightModeNode", "_data": {"FightMode": 1}},
        {"$type": "@AlwaysSucceed", "_child": {"$type": "@TakePreferredWeaponAction"}},
        {"$type": "@WaitNode", "_data": {"Property": {"$type": "@FloatProperty", "Value": 2}}},
        {"$type": "@HasItemInEquipmentNode", "_data": {"SlotsType": [4], "CheckType": 2}},
        {"$type": "@SelectMeleeTargetNode"},
        {"$type": "@MakeStrikeNode"},
        {"$type": "@WaitNode", "_data": {"Property": {"$type": "@FloatProperty", "Value": 2}}},
        {"$type": "@AlwaysSucceed", "_child": {"$type": "@TakeRangeWeaponAction"}},
        {"$type": "@WaitNode", "_data": {"Property": {"$type": "@FloatProperty", "Value": 2}}},
        {"$type": "@HasItemInEquipmentNode", "_data": {"SlotsType": [1], "CheckType": 2}},
        {"$type": "@LostEnemyTargetNode"},
        {"$type": "@GatherSuspectAreaFromImpactNode"}]},
      {"$type": "@UpdateButtonsInputNode"}]}}])"));
  // Changes the record in the repository before AddBot, so that the bot starts with the script
  // that was loaded above. The id ending in 6 has to be the same in both places.
  auto& own = const_cast<AISettingsData&>(*settings.GetAllData()[0]);
  own.BehaviorSettings.UpdateBehaviorScriptId = *UniqueId::Parse("00000000-0000-0000-0000-000000000006");
  own.DontUseOldAnxietyLevelMode = false;
  own.AllowMeleeFight = true;
  // The target is placed at z = 1.3, within the largest attack distance of 2. At 3, for example,
  // the strike would be out of reach.
  own.MeleeFightSettings = {.AttackMaxDistance = 2, .AttackMaxHeightDifference = 1};
  own.MeleeRatingCounterSettings = {
      .RatingCapacity = 10, .RatingIncreaseDistanceRange = {0, 5}, .RatingIncreaseByDistancePerSecondRange = {1, 1}};
  own.KnockBackSettings.TargetBodyPartIds = {0};
  // Set for both states, as the alert state can change during the script. The impact below is
  // meant to end up as a suspect area, not as an enemy that is known at once.
  for (AiStateSettingsData* state : {&own.AlertStateSettings, &own.FightStateSettings})
    state->ImpactSettings.InstantEnemyDetectionDisabled = true;

  AIAgent& bot = AddBot(1);
  const Entity enemy = AddTarget(2, {0, 0, 1.3f});
  const float health = HealthOf(enemy);
  // The assaulter is an entity without components, so its place and distance are given here by
  // hand. The last node of the Sequencer needs this impact.
  bot.ImpactList = {{.Assaulter = World().Create(), .AssaulterPosition = {0, 0, 30}, .Distance = 30}};
  const auto state = [&bot] { return bot.Behavior->RootNode()->State(); };
  for (int i = 0; i < 1200 && state() != core::NodeState::Success; ++i) {
    // After each single tick, the state is checked, so a failed step stops the test at once, with
    // the log ending near its cause.
    Run(1);
    ASSERT_NE(state(), core::NodeState::Failure) << log.Text();
    ASSERT_NE(state(), core::NodeState::Error) << log.Text();
  }
  EXPECT_EQ(state(), core::NodeState::Success) << log.Text();
  EXPECT_LT(HealthOf(enemy), health) << "the bot hurts its enemy";
  // One impact must give exactly one area.
  EXPECT_EQ(bot.SuspectAreasList.size(), 1u);
}

// Runs nodes that move a bot and turn its head. The only enemy stands still, in sight.
TEST_F(BotWithWeapons, ABotGoesAndLooksWhereItsScriptSays) {
  // Ids are written short here and completed below: "#7" is an id, "#var7" a parameter that reads
  // the property with this id. The points #7 and #8 are (0, 0, 6) and (5, 0, 6), and the bot has
  // to end at the second. AlwaysRunning keeps its child from ending the Parallel around it, so in
  // the inner one the arrival decides. Inverse turns a failure into the success that the Sequencer
  // needs: the enemy, for example, doesn't move, so that check has to fail.
  std::string text = R"([{"$type": "@BehaviorTreeScriptData", "Id": "#6",
    "Properties": [
      {"$type": "@BlackboardPropertyData", "Id": "#7", "Value": {"$type": "@Vector3Property", "Value": {"X": 0, "Y": 0, "Z": 6}}},
      {"$type": "@BlackboardPropertyData", "Id": "#8", "Value": {"$type": "@Vector3Property", "Value": {"X": 5, "Y": 0, "Z": 6}}},
      {"$type": "@BlackboardPropertyData", "Id": "#9", "Value": {"$type": "@Vector3Property"}},
      {"$type": "@BlackboardPropertyData", "Id": "#a", "Value": {"$type": "@FloatProperty"}},
      {"$type": "@BlackboardPropertyData", "Id": "#b", "Value": {"$type": "@IntegerProperty", "Value": -1}}],
    "RootNode": {"$type": "@Parallel", "_abortOnSuccess": true, "_abortOnFailure": true, "_children": [
      {"$type": "@UpdateEnemiesInfoNode", "_data": {"CleanupEnemyWhenItsDeadOnlyParam":
        {"_data": {"PropertyValue": {"$type": "@BooleanProperty"}}}}},
      {"$type": "@UpdateFireBlockedNode"},
      {"$type": "@KeepDistanceToPointNode", "_data": {"PointParam": #var7, "FollowingDistanceParam": #vara,
        "SpeedControlDistanceParam": #vara, "OutputVelocityParam": #vara}},
      {"$type": "@AlwaysRunning", "_restartOnSuccess": true, "_restartOnFailure": true, "_child":
        {"$type": "@MoveAlongRouteNode", "_data": {"CliffHeightThresholdParam":
          {"_data": {"PropertyValue": {"$type": "@FloatProperty", "Value": 3}}}}}},
      {"$type": "@Sequencer", "_children": [
        {"$type": "@AlwaysSucceed", "_child": {"$type": "@Timeout", "_duration": 1, "_child":
          {"$type": "@KeepShootingDistanceAction"}}},
        {"$type": "@SetPathDestinationPoint", "_data": {"DestinationPointParam": #var7}},
        {"$type": "@AddNavmeshPathPointNode", "_data": {"PointParam": #var7}},
        {"$type": "@SetNavmeshPathPointNode", "_data": {"PointParam": #var8, "PointType": 1}},
        {"$type": "@Parallel", "_abortOnSuccess": true, "_abortOnFailure": true, "_children": [
          {"$type": "@MoveToPositionNode"},
          {"$type": "@AlwaysRunning", "_restartOnSuccess": true, "_restartOnFailure": true, "_child":
            {"$type": "@LookAtMovementDirectionNode"}}]},
        {"$type": "@CheckMovingStateNode", "_data": {"State": 1}},
        {"$type": "@CalculateNavmeshPathNode", "_data": {"SourcePointPropertyId": "#8", "TargetPointPropertyId": "#7"}},
        {"$type": "@GetPointFromNavmeshPathNode", "_data": {"PointPropertyId": "#9", "PointType": 1}},
        {"$type": "@GetRandomIndexFromPathNode", "_data": {"ResultPropertyId": "#b"}},
        {"$type": "@AddSuspectAreaNode", "_data": {"PositionPropertyId": "#9", "LifetimeDuration": 60,
          "Settings": {"ThreatLevel": 5, "AreaRadius": 2}}},
        {"$type": "@CastALookAtPointNode", "_data": {"PointPropertyId": "#9"}},
        {"$type": "@UpdateInfluenceMapEnemiesInformationNode", "_data": {"LifetimeDuration": 9}},
        {"$type": "@GetPointFromInfluenceMarkerNode", "_data": {"PointPropertyId": "#9"}},
        {"$type": "@Inverse", "_child": {"$type": "@CheckPositionIsCoverNode", "_data":
          {"PositionParam": #var8, "CoverHeightParam": #vara}}},
        {"$type": "@Inverse", "_child": {"$type": "@CheckEnemyTargetIsMovingNode"}},
        {"$type": "@Inverse", "_child": {"$type": "@CanNotHitTargetConsideration"}},
        {"$type": "@Inverse", "_child": {"$type": "@KnockBackEnemyAction"}},
        {"$type": "@Inverse", "_child": {"$type": "@TakeCoverAction"}},
        {"$type": "@ClearEnemiesListNode"},
        {"$type": "@MakeJumpNode"}]},
      {"$type": "@UpdateAimingInputNode"},
      {"$type": "@UpdateButtonsInputNode"}]}}])";
  const auto replace = [&text](std::string_view from, const std::function<std::string(char)>& to) {
    // Replaces the prefix together with the one character after it, which is the id. The search
    // goes on at the start of the inserted text, so that text must not contain the same prefix, or
    // the loop wouldn't end.
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos;)
      text.replace(at, from.size() + 1, to(text[at + from.size()]));
  };
  // Has to run before the plain "#", which would otherwise take the "v" of "#var7" for an id. This
  // step leaves "#7" inside the parameter, and the next one completes it.
  replace("#var", [](char id) {
    return std::string(R"({"_data": {"UseValueFromBlackboard": true, "PropertyId": "#)") + id + "\"}}";
  });
  // Adds the id as the last digit: "#a" becomes 00000000-0000-0000-0000-00000000000a.
  replace("#", [](char id) { return std::string("00000000-0000-0000-0000-00000000000") + id; });
  Load(scripts, engine::WithTypeIds(text));
  auto& own = const_cast<AISettingsData&>(*settings.GetAllData()[0]);
  own.BehaviorSettings.UpdateBehaviorScriptId = *UniqueId::Parse("00000000-0000-0000-0000-000000000006");
  own.DontUseOldAnxietyLevelMode = false;  // the bot stays alarmed

  AIAgent& bot = AddBot(1);
  const Entity enemy = AddTarget(2, {0, 0, 14});
  // The enemy is entered by hand, in the list and as the target, with one shared record for both.
  // Together with the Fight state, this lets the nodes that need an enemy work without waiting
  // until the bot has noticed it.
  const auto known = std::make_shared<AIEnemyInfo>(enemy);
  bot.EnemiesList[enemy] = known;
  bot.SetEnemyTarget(known);
  bot.CurrentAlertStateId = AiAlertStateId::Fight;
  const auto state = [&bot] { return bot.Behavior->RootNode()->State(); };
  for (int i = 0; i < 1200 && state() != core::NodeState::Success; ++i) {
    Run(1);
    ASSERT_NE(state(), core::NodeState::Failure) << log.Text();
    ASSERT_NE(state(), core::NodeState::Error) << log.Text();
  }
  EXPECT_EQ(state(), core::NodeState::Success) << log.Text();
  // This is the point #8 of the script.
  EXPECT_LT(engine::Distance(PositionOf(bot.CharacterEntity), {5, 0, 6}), 1);
  EXPECT_TRUE(bot.EnemiesList.IsEmpty());
  // The script adds one area, with a lifetime of 60, so it must still be there at the end.
  EXPECT_EQ(bot.SuspectAreasList.size(), 1u);
}

TEST_F(BotWithWeapons, ABotInARangeFightShootsUntilItHasToReload) {
  const UniqueId scriptId = *UniqueId::Parse("00000000-0000-0000-0000-000000000005");
  // Starts from the game's own scripts, because the bot still runs them for all but the fight.
  std::string text = engine::ReadText(engine::PackagedFolder(), "Repositories/ai_behavior_scripts.json").value();
  // The last bracket closes the list of scripts. It is replaced by a comma, the new script and a
  // closing bracket, so [a] becomes [a, b]. The list must not be empty, or it would begin with a
  // comma.
  text.replace(text.rfind(']'), 1, engine::WithTypeIds(R"(, {"$type": "@BehaviorTreeScriptData",
      "Id": "00000000-0000-0000-0000-000000000005", "ForSubtree": true, "RootNode":
      {"$type": "@RangeFightBehaviorState", "_interruptActions": [{"$type": "@TakeRangeWeaponAction"}]}}])"));
  Load(scripts, text);
  auto& own = const_cast<AISettingsData&>(*settings.GetAllData()[0]);
  // Replaces just the subtree for fights, which is why the new script is marked with ForSubtree.
  own.BehaviorSettings.FightBehaviorScriptId = scriptId;
  own.AllowMovement = false;  // otherwise the bot draws back too far to hit
  const AIAgent& bot = AddBot(1);
  const Entity enemy = AddTarget(2, {0, 0, 12});
  const float health = HealthOf(enemy);
  bool wasFighting = false;
  for (int i = 0; i < 600 && !bot.WeaponState.IsOutOfAmmo(); ++i) {
    Run(6);
    // Collects the state over all rounds, because the bot may already have left the fight when the
    // loop ends.
    wasFighting |= bot.Controller.State == AIState::Fight;
  }
  EXPECT_TRUE(wasFighting);
  EXPECT_LT(HealthOf(enemy), health);
  EXPECT_TRUE(bot.WeaponState.IsOutOfAmmo()) << log.Text();
  // The state ends when the bot next updates its behaviour, so it gets a few more ticks. The
  // ammunition is checked before them, since a reload could begin in this time.
  Run(6);
  EXPECT_EQ(bot.Controller.State, AIState::None);
}

}  // namespace ai
