/*
 * Checks how nodes turn what a bot wants into look directions, movement and pressed buttons. The
 * tests set the bot's position, route and controller state, update a node and read what it left in
 * Inputs, Buttons or MovementInfo. No simulation moves the bot here: its position changes only
 * when a test writes it, which is also how a bot gets stuck. Inputs keep their values between
 * updates unless a node or a test changes them.
 */
#include <gtest/gtest.h>

#include "NodeFixture.h"
#include "ai/nodes/InputNodes.h"
#include "ai/nodes/MoveAlongRouteNode.h"
#include "ai/nodes/MovementNodes.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "items/attributes/AttributeHost.h"
#include "items/attributes/AttributeId.h"

namespace ai {

using battle::Buttons;
using core::NodeState;
using engine::Vec3;
using MovementState = AIMovementInfo::MovementState;

namespace {

class InputNodes : public NodeTest {
 protected:
  int Presses(Buttons::Keys key) {
    int count = 0;
    for (const AIControllerButton& button : *agent->Buttons) count += button.Key == key;
    return count;
  }
  // Starts a walk on the ground from the origin to a point 10 m ahead.
  std::unique_ptr<MoveAlongRouteNode> Walk(float height = 0) {
    agent->Controller.IsGroundSupport = true;
    agent->Controller.ControlModeType = battle::ControlModeType::ThirdPerson;
    agent->Controller.PoseSettings.SpeedModifier.Normal = 1;
    agent->CharacterInfo.Direction = Vec3::Forward();
    agent->MovementInfo.PointsList = {{}, {0, height, 10}};
    // The last argument is the speed of the walk, which the node passes on as the speed modifier.
    agent->MovementInfo.Start(false, false, 0.5f);
    MoveAlongRouteNodeData data{.MaxSlopeAngle = 30,
                                .StuckFactorThreshold = 0.1f,
                                .JumpOnStuckDestinationDistance = 1,
                                .StuckFactorRepeats = 2};
    // The cliff threshold is given as a fixed value here, not as the id of a blackboard variable.
    data.CliffHeightThresholdParam._data.PropertyValue = std::make_shared<core::FloatProperty>(2.0f);
    return Start(MoveAlongRouteNode::Make(data));
  }
};

}  // namespace

TEST_F(InputNodes, BotLooksAtItsAimOrPointOfInterest) {
  agent->CharacterInfo.EyePosition = {0, 2, 0};
  agent->Aiming.LookPoint = {0, 2, 3};
  agent->Aiming.AimPoint = {4, 2, 0};
  const auto node = Start(std::make_unique<UpdateAimingInputNode>());
  node->Update();
  EXPECT_EQ(agent->Inputs.LookDirection, Vec3::Forward());
  // This flag switches from the look point to the aim point. Both directions come out with length
  // 1, although the points are 3 and 4 m from the eye.
  agent->Aiming.IsActiveFromNode = true;
  node->Update();
  EXPECT_EQ(agent->Inputs.LookDirection, Vec3::Right());
}

TEST_F(InputNodes, StopAimingThenStandUpToSprint) {
  const auto node = Start(std::make_unique<UpdateButtonsInputNode>());
  agent->Inputs.DoSprint = agent->Inputs.DoCrouch = true;
  agent->Controller.Pose = battle::LocomotionPose::Crouch;
  agent->Controller.ControlModeType = battle::ControlModeType::AimDownSight;
  node->Update();
  EXPECT_EQ(Presses(Buttons::AimingState), 1);
  EXPECT_EQ(Presses(Buttons::Crouch), 0);
  // The test plays the part of the controller, which has now left the aiming mode. Only then may
  // the node press Crouch to stand up, and it must not press AimingState a second time.
  agent->Controller.ControlModeType = battle::ControlModeType::ThirdPerson;
  node->Update();
  EXPECT_EQ(Presses(Buttons::Crouch), 1);
  EXPECT_EQ(Presses(Buttons::AimingState), 1);
}

TEST_F(InputNodes, WalkTheirWayToItsEnd) {
  GlobalSettings().DestinationArriveDistance = 0.5f;
  const auto node = Walk();
  // The route's own speed of 0.5 has to replace this value.
  agent->Inputs.MoveSpeedModifier = 1;
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_TRUE(agent->Inputs.DoMove);
  EXPECT_EQ(agent->Inputs.MoveDirection, Vec3::Forward());
  EXPECT_EQ(agent->Inputs.MoveSpeedModifier, 0.5f);
  // The remaining 0.4 m is less than the arrival distance of 0.5.
  agent->Controller.Position = {0, 0, 9.6f};
  // Without this reset DoMove would still be true from the first update, since a finished walk
  // just doesn't set it.
  agent->Inputs.Reset();
  node->Update();
  EXPECT_TRUE(agent->MovementInfo.IsFinished());
  EXPECT_FALSE(agent->Inputs.DoMove);
}

TEST_F(InputNodes, ReturnToTheLineOfTheirWay) {
  const auto node = Walk();
  // The bot is 1 m beside the line and heads for the point on it 1.5 m further on, {0, 0, 3.5},
  // which gives the ratio -1 / 1.5. At z = 9 that point would lie beyond the end at 10, so the bot
  // heads for the end itself: -1 / 1.
  agent->Controller.Position = {1, 0, 2};
  node->Update();
  EXPECT_NEAR(agent->Inputs.MoveDirection.x / agent->Inputs.MoveDirection.z, -1 / 1.5f, 0.01f);
  agent->Controller.Position = {1, 0, 9};  // near its end the bot leaves the line and goes straight to the end
  node->Update();
  EXPECT_NEAR(agent->Inputs.MoveDirection.x / agent->Inputs.MoveDirection.z, -1, 0.01f);
}

TEST_F(InputNodes, StuckBotJumpsOnce) {
  Settings().AllowJumpOnStuck = true;
  agent->AttributeHost->SetAttributeValue(items::AttributeId::Run_MoveSpeed, {.FloatBaseValue = 4});
  agent->DataSource.Context.GameTime.TickDuration = 1.0f / 30;
  const auto node = Walk();
  node->Update();
  node->Update();
  node->Update();
  EXPECT_EQ(agent->MovementInfo.State, MovementState::InProgress) << "a bot that doesn't try to move isn't stuck";
  // From here on the bot tries to run but its position stays the same. It takes two such updates
  // in a row to count as stuck.
  agent->Controller.InputVelocity = {0, 1};
  agent->Controller.LastMovingSpeedModifier = 1;
  node->Update();
  EXPECT_FALSE(agent->Inputs.DoJump);
  node->Update();
  EXPECT_TRUE(agent->Inputs.DoJump);
  EXPECT_TRUE(agent->MovementInfo.IsMoving());
  // Two more updates without progress count as stuck again. The jump has been used up, so the walk
  // ends instead.
  node->Update();
  node->Update();
  EXPECT_TRUE(agent->MovementInfo.IsFinished());
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Ai stuck detected!"), 2);
}

TEST_F(InputNodes, FollowingBotMatchesTheSpeedOfItsTarget) {
  agent->AttributeHost->SetAttributeValue(items::AttributeId::Run_MoveSpeed, {.FloatBaseValue = 4});
  const auto [pointId, point] = Variable<core::Vector3Property>();
  const auto [speedId, speed] = Variable<core::FloatProperty>();
  const auto [distanceId, distance] = Variable<core::FloatProperty>();
  distance->Value = 5;
  KeepDistanceToPointNodeData data;
  data.PointParam._data = {.UseValueFromBlackboard = true, .PropertyId = pointId};
  data.FollowingDistanceParam._data = {.UseValueFromBlackboard = true, .PropertyId = distanceId};
  data.SpeedControlDistanceParam._data = {.UseValueFromBlackboard = true, .PropertyId = distanceId};
  data.OutputVelocityParam._data = {.UseValueFromBlackboard = true, .PropertyId = speedId};
  const auto node = Start(KeepDistanceToPointNode::Make(data));
  // The first update gives the node a position from which to measure the target's speed.
  node->Update();
  for (const uint32_t tick : {103, 106}) {  // the target moves at 2 m/s
    Update(tick);
    // 0.2 m in 3 ticks, or 0.1 s, is 2 m/s, half of the run speed of 4, hence 0.5.
    point->Value.Z += 0.2f;
    node->Update();
    EXPECT_FLOAT_EQ(speed->Value, 0.5f);
  }
}

// There is no ground in this raid.
TEST_F(InputNodes, StopBeforeCliffs) {
  Walk(-0.49f)->Update();  // the steepest slope that a bot walks down
  EXPECT_TRUE(agent->MovementInfo.IsMoving());
  // Walk sets the route anew, so the walk before has no effect on this one.
  Walk(-0.51f)->Update();
  EXPECT_TRUE(agent->MovementInfo.IsFinished());
}

TEST_F(InputNodes, LeaveWalkwaysOverWhoseEdgeTheyLook) {
  // The walkway's top is at height 0. It is 1 m wide and reaches from z = -1 to 11, so it lies
  // under the whole route.
  World().Create(engine::Position{{0, -0.5f, 5}}, engine::Rotation(), engine::InPhysics(),
                 engine::Collider::Box({.size = {1, 1, 12}}, {.belongsTo = 1}));
  // The new box has to be built into the physics world before the node looks for ground.
  World().Physics().Build();
  const auto node = Walk(-0.51f);
  // This has to follow Walk, which turns the bot forward. The bot now looks over the side, where
  // there is no ground, but the ground along its route is what counts. The same drop of 0.51 ended
  // the walk in the test above.
  agent->CharacterInfo.Direction = Vec3::Right();
  node->Update();
  EXPECT_TRUE(agent->MovementInfo.IsMoving());
  EXPECT_EQ(agent->Inputs.MoveDirection, Vec3::Forward());
}

}  // namespace ai
