/*
 * Runs single behaviour-tree nodes and a few scripting helpers against one prepared bot. A test
 * seeds the bot, its settings, enemies or scripts, starts a node through the fixture, and checks
 * the returned NodeState together with what the node left on the agent or in blackboard variables.
 * Several tests update the same node more than once, because its answer depends on what an earlier
 * update chose or stored. Times are given in ticks, 30 to a second, so settings in seconds have to
 * be converted before they are compared with the tick numbers.
 */
#include <gtest/gtest.h>

#include "NodeFixture.h"
#include "ai/nodes/AgentStateNodes.h"
#include "ai/nodes/AiScriptingUtils.h"
#include "ai/nodes/AiSubTreeNode.h"
#include "ai/nodes/ImpactNodes.h"
#include "ai/nodes/InitializeBlackboardNode.h"
#include "ai/nodes/UpdateEnemiesInfoNode.h"
#include "engine/serial/TypeNames.h"

namespace ai {

using core::NodeState;

namespace {
class StateNodes : public NodeTest {};
}  // namespace

TEST_F(StateNodes, SubTreesAreChosenOnce) {
  // The dummy results -1 and 1 come back as Failure and Success, so the returned state tells which
  // script ran. The script ending in 13 lacks ForSubtree, and the one ending in 14 names itself as
  // its own subtree.
  ASSERT_TRUE(scripts.Load(engine::WithTypeIds(R"([
    {"$type": "@BehaviorTreeScriptData", "Id": "00000000-0000-0000-0000-000000000011", "ForSubtree": true,
     "RootNode": {"$type": "@DummyNode", "_data": {"Result": -1}}},
    {"$type": "@BehaviorTreeScriptData", "Id": "00000000-0000-0000-0000-000000000012", "ForSubtree": true,
     "RootNode": {"$type": "@DummyNode", "_data": {"Result": 1}}},
    {"$type": "@BehaviorTreeScriptData", "Id": "00000000-0000-0000-0000-000000000013",
     "RootNode": {"$type": "@DummyNode", "_data": {"Result": 1}}},
    {"$type": "@BehaviorTreeScriptData", "Id": "00000000-0000-0000-0000-000000000014", "ForSubtree": true,
     "RootNode": {"$type": "@AiSubTreeNode", "_data": {"ScriptId": "00000000-0000-0000-0000-000000000014"}}}])")));
  const auto id = [](const char* text) { return *UniqueId::Parse(text); };
  const UniqueId failing = id("00000000-0000-0000-0000-000000000011");
  const UniqueId succeeding = id("00000000-0000-0000-0000-000000000012");
  const UniqueId other = id("00000000-0000-0000-0000-000000000013");
  EXPECT_EQ(Start(AiSubTreeNode::Make({.ScriptId = succeeding}))->Update(), NodeState::Success);
  // The script isn't meant for this bot.
  EXPECT_EQ(Start(AiSubTreeNode::Make({.ScriptId = other}))->Update(), NodeState::Error);
  // A script that contains itself would nest without end, so the node has to answer with Error
  // instead of building it.
  const UniqueId endless = id("00000000-0000-0000-0000-000000000014");
  EXPECT_EQ(Start(AiSubTreeNode::Make({.ScriptId = endless}))->Update(), NodeState::Error);

  // Variable yields the id under which a property is registered and the property itself, so the
  // test can change the value behind the node's back.
  const auto [variable, chosen] = Variable<core::UniqueIdProperty>();
  const auto node = Start(AiSubTreeNode::Make({.FromBlackboardProperty = true, .PropertyId = variable}));
  // No script is chosen yet, which is an Error. It doesn't settle the choice: the same node still
  // picks up the id set next.
  EXPECT_EQ(node->Update(), NodeState::Error);
  chosen->Value = failing;
  EXPECT_EQ(node->Update(), NodeState::Failure);
  // The first valid choice sticks. The succeeding script would return Success, so Failure shows
  // that the node still runs the one it took before.
  chosen->Value = succeeding;
  EXPECT_EQ(node->Update(), NodeState::Failure);
}

TEST_F(StateNodes, AlertStatesFollowTheOlderAnxietyStepByStep) {
  // The first pair governs the step between states 0 and 1, the second the step between 1 and 2.
  // Leaving lies 10 below entering, so a level that wavers around one limit doesn't flip the
  // state.
  agent->StateSettings.InitializeFrom({.EnterStateLevel = 20, .LeaveStateLevel = 10},
                                      {.EnterStateLevel = 60, .LeaveStateLevel = 50});
  const auto [currentId, current] = Variable<core::IntegerProperty>();
  const auto [previousId, previous] = Variable<core::IntegerProperty>();
  const auto [powerId, power] = Variable<core::FloatProperty>();
  const auto node = Start(UpdateAlertStateNode::Make({currentId, previousId, powerId}));
  // The rows build on each other, so their order matters. 19.9 is just short of 20; 20 enters
  // state 1 and 100 enters state 2. 50 still holds state 2, since leaving needs a level below 50,
  // and 49.9 drops to 1. In the row for 50 the state doesn't change, so the previous state stays 1
  // instead of becoming 2.
  const struct {
    float level;
    int32_t state, previous;
  } cases[] = {{19.9f, 0, 0}, {20, 1, 0}, {100, 2, 1}, {50, 2, 1}, {49.9f, 1, 2}, {0, 0, 1}};
  uint32_t tick = 0;
  for (const auto& expected : cases) {
    agent->AnxietyInfoObsolete.SetPowerLevel(expected.level, ++tick);
    EXPECT_EQ(node->Update(), NodeState::Running);
    EXPECT_EQ(current->Value, expected.state) << expected.level;
    EXPECT_EQ(previous->Value, expected.previous) << expected.level;
    EXPECT_EQ(static_cast<int32_t>(agent->CurrentAlertStateId), expected.state);
    // The variable holds the level as a share of 100, so 50 is written as 0.5.
    EXPECT_FLOAT_EQ(power->Value, expected.level / 100);
  }
  // Bots without the old anxiety level keep their state.
  Settings().DontUseOldAnxietyLevelMode = true;
  // A level of 100 raised the state in the table above, so the state left at 0 here is due to the
  // setting.
  agent->AnxietyInfoObsolete.SetPowerLevel(100, ++tick);
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_EQ(current->Value, 0);
}

TEST_F(StateNodes, EnemiesAreRatedByTheirRecentDamage) {
  Settings().AllowChangeEnemyTarget = true;
  Settings().DamageRatingCounterSettings = {.UpdateDamageRatingTimeout = 2,
                                            .HitDamageRatingMultiplier = 3,
                                            .ArmorDamageRatingMultiplier = 1,
                                            .LeakageEffectRating = 5,
                                            .JammedEffectRating = 7};
  // Both enemies stand equally far away and take part with the same hit damage, so BehindObstacle
  // is what sets their ratings apart.
  AIEnemyInfo& seen = AddEnemy(5);
  AIEnemyInfo& hidden = AddEnemy(5);
  hidden.BehindObstacle = true;
  agent->ImpactList = {{.Assaulter = seen.CharacterEntity,
                        .HitDamageApplied = 10,
                        .ArmorDamageApplied = 4,
                        .StatusApplied = items::BodyPartStatus::Leaking},
                       {.Assaulter = hidden.CharacterEntity, .HitDamageApplied = 10}};
  agent->Blackboard.LastUpdateDamageRatingTick = 70;
  const auto node = Start(std::make_unique<UpdateDamageRatingNode>());
  // Too early to rate, but this update already takes the hits over into the enemy infos. The list
  // is cleared afterwards, so the later rating can only come from those stored sums.
  node->Update();  // 1 s after the last rating
  EXPECT_EQ(seen.DamageRating, 0);
  agent->ImpactList.clear();
  // Tick 130 is 60 ticks after 70, which is 2 s and so reaches UpdateDamageRatingTimeout.
  Update(130);
  node->Update();
  // 10 hit damage times 3 plus 4 armor damage times 1 is 34, spread over 2 s gives 17, and the
  // leak adds a flat 5 that isn't divided by the time: 22 in total.
  EXPECT_FLOAT_EQ(seen.DamageRating, (10 * 3 + 4) / 2.0f + 5);
  // Without the obstacle the hit would have rated 10 * 3 / 2 = 15.
  EXPECT_EQ(hidden.DamageRating, 0);
  // The sums start again from zero after a rating, so damage isn't counted in two periods.
  EXPECT_EQ(seen.HitDamageApplied, 0);
}

TEST_F(StateNodes, EnemiesAreForgottenWhenTheyAreDeadOrHiddenForLong) {
  // 2 s are 60 ticks. At tick 100 an enemy last seen at 60 has been gone for 40 ticks and is kept,
  // while one last seen at 30 has been gone for 70 and is due to be forgotten.
  Settings().EnemyOutOfSightTrackingDuration = 2;
  const auto add = [this](uint32_t lastVisibleTick, bool isDead) {
    AIEnemyInfo& enemy = AddEnemy(50);
    auto& character = *World().Get<AICharacterInfo>(enemy.CharacterEntity);
    character.Position = {0, 0, 50};  // out of the bot's sight
    character.IsDead = isDead;
    enemy.LastVisibleTick = lastVisibleTick;
    return enemy.CharacterEntity;
  };
  const Entity hidden = add(60, false), lost = add(30, false), dead = add(100, true);
  const auto update = [this](bool onlyDead) {
    const auto property = std::make_shared<core::BooleanProperty>();
    property->Value = onlyDead;
    EXPECT_EQ(Start(UpdateEnemiesInfoNode::Make({{{.PropertyValue = property}}}))->Update(), NodeState::Running);
  };
  agent->CurrentAlertStateId = AiAlertStateId::Alert;
  // With the flag set, time out of sight is ignored: the dead enemy goes, the lost one stays until
  // the next call clears the flag.
  update(true);
  EXPECT_FALSE(agent->EnemiesList.Has(dead));
  EXPECT_TRUE(agent->EnemiesList.Has(lost));
  update(false);
  EXPECT_FALSE(agent->EnemiesList.Has(lost));
  EXPECT_TRUE(agent->EnemiesList.Has(hidden));

  // This enemy is alive and within its 60 ticks, so neither reason above would remove it. In the
  // Calm state the list is emptied anyway, and the target goes with it.
  agent->SetEnemyTarget(agent->EnemiesList[hidden]);
  agent->CurrentAlertStateId = AiAlertStateId::Calm;
  update(true);
  EXPECT_TRUE(agent->EnemiesList.IsEmpty());
  EXPECT_FALSE(agent->EnemyInfo);
}

TEST_F(StateNodes, HitsByUnseenEnemiesMakeSuspectAreas) {
  AiImpactSettingsData& impacts = Settings().CalmStateSettings.ImpactSettings;
  impacts.InstantEnemyDetectionDisabled = true;
  // The first entry that fits a hit decides, so the stricter one for damage from 10 up stands
  // before the one that takes any damage up to 100.
  impacts.ImpactSourceInvestigationPriority = {
      {.ImpactSourceSettings = {.DamageRange = {10, 100}, .DistanceRange = {0, 50}, .SourceLifetime = 5},
       .ThreatLevel = 2,
       .SourceAreaRadiusRange = {2, 12}},
      {.ImpactSourceSettings = {.DamageRange = {0, 100}, .DistanceRange = {0, 50}, .SourceLifetime = 5},
       .ThreatLevel = 1,
       .SourceAreaRadiusRange = {4, 4}}};
  const Entity known = AddEnemy(25).CharacterEntity;
  // The first hit fits the first entry. 9.9 falls just below its damage range and lands in the
  // second. Distance 50 is already outside both ranges, and the known enemy needs no area to
  // search. That leaves two areas.
  agent->ImpactList = {
      {.Assaulter = World().Create(), .AssaulterPosition = {0, 0, 25}, .Distance = 25, .HitDamageApplied = 10},
      {.Assaulter = World().Create(), .Distance = 25, .HitDamageApplied = 9.9f},
      {.Assaulter = World().Create(), .Distance = 50, .HitDamageApplied = 10},
      {.Assaulter = known, .Distance = 25, .HitDamageApplied = 10}};
  EXPECT_EQ(Start(std::make_unique<GatherEnemyInfoFromImpactNode>())->Update(), NodeState::Failure);
  EXPECT_EQ(Start(std::make_unique<GatherSuspectAreaFromImpactNode>())->Update(), NodeState::Success);
  const SuspectAreasList& areas = agent->SuspectAreasList;
  ASSERT_EQ(areas.size(), 2u);
  EXPECT_EQ(areas[0]->Position, (engine::Vec3{0, 0, 25}));
  // The radius grows with distance: 25 is halfway through 0 to 50, and halfway from 2 to 12 is 7.
  EXPECT_FLOAT_EQ(areas[0]->AreaRadius(), 7);
  EXPECT_FLOAT_EQ(areas[1]->ThreatLevel(), 1);
}

TEST_F(StateNodes, DangersAreNoticedAfterAWhileAndForgottenWhenTheyAreGone) {
  const Entity harmless = World().Create(), grenade = World().Create();
  AIKnownObjectsList& objects = *agent->KnownObjects;
  // Old enough to be noticed at 99 ticks, but just under the threat of 15 that the grenade has.
  objects.Add({.Entity = harmless, .ThreatLevel = 14.99f, .TickCreated = 1, .TickUpdated = 100});
  // The reaction delay is measured from TickCreated to TickUpdated: 99 - 90 = 9 ticks is one short
  // of 10, and the update to 100 below completes it.
  AIKnownObject& threat = objects.Add(
      {.Entity = grenade, .ThreatLevel = 15, .ReactionDelayInTicks = 10, .TickCreated = 90, .TickUpdated = 99});
  const auto node = Start(std::make_unique<UpdateDangerObjectThreatNode>());
  node->Update();
  EXPECT_FALSE(agent->Blackboard.DangerObjectEntity);
  threat.TickUpdated = 100;
  threat.Position = {1, 2, 3};
  node->Update();
  EXPECT_EQ(agent->Blackboard.DangerObjectEntity, grenade);
  EXPECT_EQ(agent->Blackboard.DangerObjectPosition, (engine::Vec3{1, 2, 3}));
  // Index 1 is the grenade. The reference to it must not be used from here on.
  objects.RemoveAt(1);
  node->Update();
  EXPECT_FALSE(agent->Blackboard.DangerObjectEntity);
}

TEST_F(StateNodes, BlackboardIsFilledCompletelyOrNotAtAll) {
  Settings().KnockBackSettings.AttackDistance = 3;
  // A different value from the 3 above, so a mix-up of the two distances would show in the check.
  Settings().MeleeFightSettings.AttackMaxDistance = 9;
  agent->GuardAreaEntity = {5, 2};
  const auto [vector, position] = Variable<core::Vector3Property>();
  const auto [flag, allowed] = Variable<core::BooleanProperty>();
  const auto [script, intro] = Variable<core::UniqueIdProperty>();
  const auto [number, distance] = Variable<core::FloatProperty>();
  const auto [rest, unused] = Variable<core::FloatProperty>();
  const auto [entity, area] = Variable<core::EntityProperty>();
  // The ids are given by position. The thirteenth, the only one with its own float variable,
  // receives the knock-back distance; the last is the guard area and is left empty for now.
  InitializeBlackboardNodeData ids{vector, vector, flag, flag, flag,   script, script, script,
                                   script, flag,   rest, rest, number, rest,   rest,   {}};
  // One missing id is enough for an Error, and distance staying at 0 shows that nothing was
  // written before it was found.
  EXPECT_EQ(Start(InitializeBlackboardNode::Make(ids))->Update(), NodeState::Error);
  EXPECT_EQ(distance->Value, 0);
  ids.GuardAreaEntityPropertyId = entity;
  EXPECT_EQ(Start(InitializeBlackboardNode::Make(ids))->Update(), NodeState::Success);
  EXPECT_EQ(distance->Value, 3);
  EXPECT_EQ(area->Value, (core::EntityData{5, 2}));
}

TEST_F(StateNodes, FightsAreStartedWhereTheyCanBeFought) {
  agent->EnemyInfo = std::make_shared<AIEnemyInfo>(World().Create());
  EXPECT_TRUE(AiScriptingUtils::CanStartRangeFight(*agent));
  agent->EnemyInfo->BehindObstacle = true;  // the enemy is too far away to know of an obstacle
  EXPECT_TRUE(AiScriptingUtils::CanStartRangeFight(*agent));
  // An obstacle rules out the fight only once the enemy is at fire distance.
  agent->EnemyInfo->AtFireDistance = true;
  EXPECT_FALSE(AiScriptingUtils::CanStartRangeFight(*agent));

  // The nearest enemy stands behind an obstacle. Passing true skips it, and of the two at distance
  // 5 the one added first wins; passing false lets the one at 3 win.
  AddEnemy(3).BehindObstacle = true;
  const Entity first = AddEnemy(5).CharacterEntity;
  AddEnemy(5);
  EXPECT_EQ(AiScriptingUtils::GetNearestEnemyEntity(*agent, true), first);
  EXPECT_NE(AiScriptingUtils::GetNearestEnemyEntity(*agent, false), first);
}

}  // namespace ai
