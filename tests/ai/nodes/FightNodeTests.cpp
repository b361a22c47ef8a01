#include <gtest/gtest.h>

#include "NodeFixture.h"
#include "ai/actions/CanNotHitTargetConsideration.h"
#include "ai/nodes/AnxietyNodes.h"

namespace ai {

using core::NodeState;

namespace {
class FightNodes : public NodeTest {};
}  // namespace

TEST_F(FightNodes, NoticeEveryOtherSecondThatTheyMissTooOften) {
  const auto consideration = Start(std::make_unique<CanNotHitTargetConsideration>());
  const struct {
    uint32_t tick;
    int32_t requested, detected;
    bool cannotHit;
  } cases[] = {{100, 4, 2, false}, {159, 4, 0, false}, {160, 4, 1, true}, {220, 0, 0, false}};
  for (const auto& expected : cases) {
    Update(expected.tick);
    agent->WeaponState.LastFireTick = 90;
    agent->Controller.HitsRequested = expected.requested;
    agent->Controller.HitsDetected = expected.detected;
    EXPECT_EQ(static_cast<AbstractAction&>(*consideration).Update(*agent), expected.cannotHit) << expected.tick;
    EXPECT_EQ(agent->Controller.HitsRequested, expected.tick == 159 ? 4 : 0) << expected.tick;
  }
}

TEST_F(FightNodes, AreAlarmedByWhatTheySeeForLongEnough) {
  AiVisionSettingsData& vision = Settings().CalmStateSettings.VisionSettings;
  vision = {.Distance = 40, .EnemyDetectingTimeoutRange = {1, 3}, .AnxietyIncreasePerSecondRange = {10, 30}};
  const auto [id, multiplier] = Variable<core::FloatProperty>();
  multiplier->Value = 2;
  const auto node = Start(IncreaseAnxietyFromSightNode::Make({id}));
  EXPECT_EQ(node->Update(), NodeState::Failure);
  SuspiciousEntityInfo& seen = agent->Blackboard.SuspiciousEntity;
  seen.Entity = World().Create();
  seen.Position = {0, 0, 20};
  seen.Distance = 20;
  seen.Duration = 1.9f;
  EXPECT_EQ(node->Update(), NodeState::Failure);
  EXPECT_EQ(agent->AnxietyInfoObsolete.PowerLevel(), 0);
  seen.Duration = 2;
  agent->DataSource.Context.GameTime.TickDuration = 0.1f;
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_FLOAT_EQ(agent->AnxietyInfoObsolete.PowerLevel(), 2 * 20 * 0.1f);
}

}  // namespace ai
